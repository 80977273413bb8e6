#include "nimbra/Components.h"

namespace nimbra {

void AddDeliveryComponents(ComponentTypes& types) { types.Add<>(); }

}  // namespace nimbra
