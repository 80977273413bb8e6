#include "nimbra/Components.h"

namespace nimbra {

void AddWidgetComponents(ComponentTypes& types) { types.Add<>(); }

}  // namespace nimbra
