#include "engine/screen/ComponentTypes.h"

namespace engine {

void AddMotionComponents(ComponentTypes& types) { types.Add<>(); }

}  // namespace engine
