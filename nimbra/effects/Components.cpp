/*
 * Adds four effect component types to the list the caller passes in, in a single call.
 */
#include "nimbra/Components.h"

#include "nimbra/effects/EffectManager.h"
#include "nimbra/effects/EventManager.h"
#include "nimbra/effects/ObjectPoolManager.h"
#include "nimbra/effects/ScaleLimit.h"

namespace nimbra {

void AddEffectComponents(ComponentTypes& types) {
  types.Add<EffectManager, ObjectPoolManager, EventManager, ScaleLimit>();
}

}  // namespace nimbra
