#pragma once

#include <vector>

#include "nimbra/Engine.h"
#include "nimbra/lesson/show/Learnt.h"

namespace nimbra {

class Performer;

// What was learnt comes onto a stage, one after the other, and bows, in front of all else there.
// The object's place is the middle of that floor. Pictures that are cut out leave their paper;
// others come as cards.
class Cast final : public Component {
 public:
  void Describe(Fields& fields) override;
  void Enter(const std::vector<Learnt>& learnt);

  float Width = 1240;     // of the stage
  float delay = 0;        // seconds before the first comes
  Ref<SceneObject> From;  // what they hop out of, if not from behind the middle

 private:
  Routine Play(Refs<Performer> all);
};

}  // namespace nimbra
