/*
 * Registers the two component types of the race in the table it is given.
 */
#include "nimbra/Components.h"

#include "nimbra/games/race/ZiboRunGame.h"
#include "nimbra/games/race/ZiboRunMonster.h"

namespace nimbra {

void AddRaceComponents(ComponentTypes& types) { types.Add<ZiboRunGame, ZiboRunMonster>(); }

}  // namespace nimbra
