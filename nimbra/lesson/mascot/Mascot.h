#pragma once

#include "nimbra/lesson/mascot/MonsterStateType.h"

namespace nimbra {

class LittleMonsterManager;
class LittleMonsterState;

// The mascot of the running lesson. Outside a lesson it is null, and the other two do nothing.
LittleMonsterManager* Mascot();
LittleMonsterState* SetMonsterState(MonsterStateType state);
void SetMonsterInterruptState(MonsterStateType state, bool ui);

}  // namespace nimbra
