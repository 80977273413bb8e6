#pragma once

#include "nimbra/Engine.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

// On a bird that sits on its perch: it flies across a drawing that is getting its colours, and
// back. Nobody waits for it. Its skeleton can `fly` without the perch, and show the bare perch as
// `away`.
class PaintingBird final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<SkeletonView> Flying;  // the same bird, at the top of the module; hidden until it flies
  Ref<SceneObject> Feet;     // on the perch

  void Paint(SceneObject& drawing) { StartRoutine(Fly(drawing)); }

 private:
  Routine Fly(SceneObject& drawing);
};

}  // namespace nimbra
