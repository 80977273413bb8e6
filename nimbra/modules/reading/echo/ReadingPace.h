#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

class UISubtitle;

// Shows how fast a line is read: a slow friend crosses this rectangle's width, or a fast one, who
// leaps.
class ReadingPace final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<SceneObject> Slow, Fast;

  void Cross(bool slowly, float seconds, float size);
  void Follow(UISubtitle* line);  // from the start again, as far as the child has read it

 private:
  void OnUpdate() override;

  Ref<SceneObject> runner_;
  Ref<UISubtitle> line_;  // none: all the way
  float share_ = 0, speed_ = 0;
};

}  // namespace nimbra
