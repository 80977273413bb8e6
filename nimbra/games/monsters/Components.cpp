/*
 * Adds the one component type that the monster games need registered.
 */
#include "nimbra/Components.h"

#include "nimbra/games/monsters/WhoIsTrue_Click.h"

namespace nimbra {

void AddMonsterComponents(ComponentTypes& types) { types.Add<WhoIsTrue_Click>(); }

}  // namespace nimbra
