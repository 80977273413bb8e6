#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// While the teacher closes a module, the mascot dances: in the middle of the empty scenery, or
// beside the content that is still there, or where `feet` says, in shares of the area. If he has
// stood by until now, he leaves that place.
void Applaud(SceneObject* module, bool besideContent, Vec2 feet = Vec2(0));

}  // namespace nimbra
