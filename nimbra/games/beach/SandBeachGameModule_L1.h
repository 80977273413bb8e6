#pragma once

#include "nimbra/games/beach/SandBeachGame.h"

namespace nimbra {

class SandBeachGameModule_L1 final : public SandBeachGame {
 public:
  SandBeachGameModule_L1()
      : SandBeachGame({.SpaceWigth = 40, .LineSpace = 50, .slideSeconds = 0.3f, .levelOne = true}) {
  }
};

}  // namespace nimbra
