#include "nimbra/Components.h"

#include "nimbra/games/choice/OptionCard.h"

namespace nimbra {

void AddGameComponents(ComponentTypes& types) { types.Add<OptionCard>(); }

}  // namespace nimbra
