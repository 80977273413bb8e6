#include "nimbra/Components.h"

namespace nimbra {

void AddReadingComponents(ComponentTypes& types) { types.Add<>(); }

}  // namespace nimbra
