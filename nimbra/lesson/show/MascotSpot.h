#pragma once

#include "engine/core/Fields.h"
#include "nimbra/Engine.h"

namespace nimbra {

// For an object of a module's screen: at the module's end the mascot dances there, in its scale,
// and not where he finds room.
class MascotSpot final : public Component {
 public:
  void Describe(Fields& fields) override { fields("Front", Optional(Front)); }

  Ref<SceneObject> Front;  // hidden until he dances behind it
};

}  // namespace nimbra
