/*
 * Passes requests for a mascot state on to the current manager, and drops them when there is none.
 */
#include "nimbra/lesson/mascot/Mascot.h"

#include "nimbra/lesson/mascot/LittleMonsterManager.h"

namespace nimbra {

LittleMonsterManager* Mascot() { return LittleMonsterManager::TryGet(); }

LittleMonsterState* SetMonsterState(MonsterStateType state) {
  return Mascot() ? Mascot()->SetMonsterState(state) : nullptr;
}

void SetMonsterInterruptState(MonsterStateType state, bool ui) {
  if (Mascot()) Mascot()->SetMonsterInterruptState(state, ui);
}

}  // namespace nimbra
