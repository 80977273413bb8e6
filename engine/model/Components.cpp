#include "engine/screen/ComponentTypes.h"

namespace engine {

void AddModelComponents(ComponentTypes& types) { types.Add<>(); }

}  // namespace engine
