#pragma once

#include "nimbra/games/beach/SandBeachGame.h"

namespace nimbra {

class SandBeachGameModule final : public SandBeachGame {
 public:
  SandBeachGameModule()
      : SandBeachGame(
            {.SpaceWigth = 100, .LineSpace = 30, .slideSeconds = 0.5f, .levelOne = false}) {}
};

}  // namespace nimbra
