#pragma once

#include "nimbra/Engine.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

class BrushStrokes;

// On a bird that sits on its perch, to the right of a drawing: it sweeps the colours across with
// its brush and comes home behind the card. Nobody waits for it. Its skeleton can `fly` without the
// perch, and show the bare perch as `away`.
class PaintingBird final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<SkeletonView> Flying;  // the same bird, at the top of the module; hidden until it flies
  Ref<SceneObject> Feet;     // on the perch
  Ref<SceneObject> Tip;      // of its brush
  Ref<BrushStrokes> Strokes;

  void Paint(float seconds) { StartRoutine(Fly(seconds)); }  // as long as the colours take

 private:
  Routine Fly(float seconds);
};

}  // namespace nimbra
