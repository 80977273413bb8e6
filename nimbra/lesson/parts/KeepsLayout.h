#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// For the top of a module's screen whose things find their places when it starts. Once the screen
// has changed its shape, they keep their places and are all scaled, so that the room they were
// given still fits; what fills the module's area goes on filling it.
//
//   <KeepsLayout/>
class KeepsLayout final : public Component {
 private:
  void OnEnable() override;
  void Fit();

  Vec2 room_{0};
};

}  // namespace nimbra
