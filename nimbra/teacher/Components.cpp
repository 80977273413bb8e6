#include "nimbra/Components.h"

namespace nimbra {

void AddTeacherComponents(ComponentTypes& types) { types.Add<>(); }

}  // namespace nimbra
