#include "nimbra/Components.h"

namespace nimbra {

void AddDeveloperComponents(ComponentTypes& types) { types.Add<>(); }

}  // namespace nimbra
