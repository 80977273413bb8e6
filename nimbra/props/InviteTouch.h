#pragma once

#include <functional>

#include "nimbra/Engine.h"

namespace nimbra {

// What a waiting child could touch, and where it belongs.
struct Invitation {
  Ref<SceneObject> item;  // none: nothing waits
  Ref<SceneObject> goal;  // none: it is only tapped
  float way = 0.8f;       // how far towards the goal it hops
};

// Lets a thing that waits to be touched look like it: after six seconds without a touch its
// likeness hops towards its goal, or swells, and again every eight. A touch ends that. The thing
// itself stays where it is, and nothing else notices. `next` is asked every frame; `shown` counts,
// so that things can take turns.
//
//   Tell(InviteTouch(object, [this](int) -> Invitation {
//     if (!TakesMoves()) return {};
//     return {tile->object, slot->object};
//   }));
Routine InviteTouch(Ref<SceneObject> stage, std::function<Invitation(int shown)> next);

}  // namespace nimbra
