#pragma once

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Shows how fast a line is read: one friend crosses this rectangle's width in that time, another
// one if it is read fast.
class ReadingPace final : public Component {
 public:
  void Describe(Fields& fields) override { fields("Slow", Slow)("Fast", Fast); }

  Ref<SceneObject> Slow, Fast;

  void Cross(bool slowly, float seconds, float size) {
    SceneObject* runner = slowly ? Slow : Fast;
    (slowly ? Fast : Slow)->SetActive(false);
    runner->SetActive(true);
    Tween::KillAll(runner);
    runner->SetLocalScale(size);
    const Rect track = object->LocalRect();
    runner->SetLocalPosition({track.min.x, track.min.y, 0});
    Tween::MoveLocal(runner, {track.max.x, track.min.y, 0}, seconds).With(Ease::Linear);
  }
};

}  // namespace nimbra
