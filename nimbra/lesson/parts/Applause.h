#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// While the teacher closes a module, the mascot dances: in the middle, or if there is still
// something to see, in the freer corner, or where `feet` says, in shares of the area. If he has
// stood by until now, he leaves that place.
void Applaud(SceneObject* module, Vec2 feet = Vec2(0));

}  // namespace nimbra
