/*
 * Adds three component classes, for the choice games and the lesson, to the given types.
 */
#include "nimbra/Components.h"

#include "nimbra/games/choice/RopeLift.h"
#include "nimbra/games/choice/SelectPicItem.h"
#include "nimbra/lesson/parts/OptionCard.h"

namespace nimbra {

void AddGameComponents(ComponentTypes& types) { types.Add<OptionCard, RopeLift, SelectPicItem>(); }

}  // namespace nimbra
