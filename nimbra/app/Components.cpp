#include "nimbra/Components.h"

namespace nimbra {

void AddAppComponents(ComponentTypes& types) { types.Add<>(); }

}  // namespace nimbra
