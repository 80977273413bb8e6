#pragma once

#include <optional>

#include "nimbra/Engine.h"

namespace nimbra {

// On a thing that stands on the floor: it shrinks away while a word's figure takes its place.
class GivesWay final : public Component {
 public:
  void To(SceneObject& guest);  // until that is destroyed

 private:
  Routine Wait(Ref<SceneObject> guest);

  std::optional<Vec3> scale_;  // its own
  RoutineHandle waiting_;
};

}  // namespace nimbra
