#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// While the teacher closes a module, the mascot dances: the one who has played along, or else one
// who comes to the middle of the empty scenery, or beside the content that is still there.
void Applaud(SceneObject* module, bool besideContent);

}  // namespace nimbra
