#include "engine/screen/ComponentTypes.h"

namespace engine {

void AddMediaComponents(ComponentTypes& types) { types.Add<>(); }

}  // namespace engine
