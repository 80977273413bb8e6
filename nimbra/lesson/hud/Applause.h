#pragma once

#include <vector>

#include "nimbra/Engine.h"
#include "nimbra/lesson/hud/Garland.h"

namespace nimbra {

// While the teacher closes a module, the mascot dances: in the middle, or if there is still
// something to see, in the freer corner, or where the module's `PlaysIn` says. If he has stood by
// until now, he leaves that place. Where the wall is bare, what the child has learnt hangs above
// him; elsewhere only if `PlaysIn` says where. What is `leaving` just now doesn't count as seen.
void Applaud(SceneObject* module, const std::vector<Garland::Item>& learnt,
             const SceneObject* leaving = nullptr);

}  // namespace nimbra
