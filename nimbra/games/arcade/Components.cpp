#include "nimbra/Components.h"

#include "nimbra/games/arcade/Bubble.h"
#include "nimbra/games/arcade/BubbleCounter.h"

namespace nimbra {

void AddArcadeComponents(ComponentTypes& types) { types.Add<Bubble, BubbleCounter>(); }

}  // namespace nimbra
