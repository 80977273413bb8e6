#include "nimbra/Components.h"

#include "nimbra/games/cards/FlipCardCA.h"

namespace nimbra {

void AddCardComponents(ComponentTypes& types) { types.Add<FlipCardCA>(); }

}  // namespace nimbra
