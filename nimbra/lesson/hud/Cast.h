#pragma once

#include <vector>

#include "nimbra/lesson/hud/Garland.h"

namespace nimbra {

class Performer;

// What was learnt comes onto a stage, one after the other, and bows. Pictures that are cut out
// leave their paper; others come as cards.
class Cast final : public Component {
 public:
  // In front of all else in a module, on a floor so far above its middle.
  static Cast& Of(SceneObject* module, float floor);

  void Describe(Fields& fields) override;
  void Enter(const std::vector<Garland::Item>& items);

  float Width = 1240;     // of the stage
  float delay = 0;        // seconds before the first comes
  Ref<SceneObject> From;  // what they hop out of, if not from behind the middle

 private:
  Routine Play(Refs<Performer> all);
};

}  // namespace nimbra
