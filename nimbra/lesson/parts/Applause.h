#pragma once

#include "engine/screen/Screen.h"
#include "nimbra/Engine.h"

namespace nimbra {

// For the end sentence of a module that has put its content away: the mascot dances in its place.
inline void Applaud(SceneObject* module) { Instantiate("LessonModule/Parts/Applause", module); }

}  // namespace nimbra
