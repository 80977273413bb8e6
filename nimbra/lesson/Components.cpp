#include "nimbra/Components.h"

namespace nimbra {

void AddLessonComponents(ComponentTypes& types) { types.Add<>(); }

}  // namespace nimbra
