#include "nimbra/Components.h"

namespace nimbra {

void AddGameComponents(ComponentTypes& types) { types.Add<>(); }

}  // namespace nimbra
