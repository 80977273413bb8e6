#include "nimbra/Components.h"

namespace nimbra {

void AddFrameworkComponents(ComponentTypes& types) { types.Add<>(); }

}  // namespace nimbra
