#include "engine/screen/ComponentTypes.h"

namespace engine {

void AddUiComponents(ComponentTypes& types) { types.Add<>(); }

}  // namespace engine
