#pragma once

#include "nimbra/games/cards/FlipCardGame_LV.h"

namespace nimbra {

// The same game; it counts its plays with the guide hand apart.
class FlipCardGameModule_L1 final : public FlipCardGame_LV {
 public:
  FlipCardGameModule_L1() { LeadKey += "1"; }
};

}  // namespace nimbra
