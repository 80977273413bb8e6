#include "engine/screen/ComponentTypes.h"

namespace engine {

void AddDrawComponents(ComponentTypes& types) { types.Add<>(); }

}  // namespace engine
