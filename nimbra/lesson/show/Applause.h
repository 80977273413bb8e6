#pragma once

#include <vector>

#include "nimbra/Engine.h"
#include "nimbra/lesson/show/Learnt.h"

namespace nimbra {

// While the teacher closes a module, the mascot dances on its `MascotSpot`. Without one he takes
// the middle, or if there is still something to see, the freer corner. If he has stood by until
// now, he leaves that place. What the child has learnt is shown, too, or if the module has no place
// for it, hangs above him on a bare wall. What is `leaving` just now doesn't count as seen.
void Applaud(SceneObject* module, const std::vector<Learnt>& learnt,
             const SceneObject* leaving = nullptr);

// What was learnt comes onto the module's stage (`Cast`), or hangs from its strings (`Garland`),
// which share it out; with neither, nothing is shown.
void ShowLearnt(SceneObject& module, const std::vector<Learnt>& learnt);

}  // namespace nimbra
