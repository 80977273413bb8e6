#pragma once

#include <vector>

#include "nimbra/Engine.h"
#include "nimbra/lesson/hud/Garland.h"

namespace nimbra {

// While the teacher closes a module, the mascot dances: in the middle, or if there is still
// something to see, in the freer corner, or where `feet` says, in shares of the area. If he has
// stood by until now, he leaves that place. Where the wall is bare, what the child has learnt hangs
// above him; elsewhere only if `string` says how high, as a share, too. `width` keeps its cards off
// what is on the wall beside them. What is `leaving` just now doesn't count as seen.
void Applaud(SceneObject* module, const std::vector<Garland::Item>& learnt, Vec2 feet = Vec2(0),
             float string = 0, float width = 0, const SceneObject* leaving = nullptr);

}  // namespace nimbra
