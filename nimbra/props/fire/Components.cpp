/*
 * Adds the three component types of the fire scene to the given registry.
 */
#include "nimbra/Components.h"

#include "nimbra/props/fire/AnswerButtons.h"
#include "nimbra/props/fire/FireEngine.h"
#include "nimbra/props/fire/FireFightingUI.h"

namespace nimbra {

void AddFireComponents(ComponentTypes& types) {
  types.Add<AnswerButtons, FireEngine, FireFightingUI>();
}

}  // namespace nimbra
