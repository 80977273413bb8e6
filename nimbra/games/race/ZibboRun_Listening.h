#pragma once

#include "nimbra/games/race/ZibboRunGameModule.h"

namespace nimbra {

// The child hears the word, and taps it.
class ZibboRun_Listening final : public ZibboRunGameModule {
 public:
  ZibboRun_Listening()
      : ZibboRunGameModule({.IsOnly_V = false,
                            .leadKey = "ZiboRunGame_All",
                            .introSound = "ZiboRun_GameSound/BGM_zibboKP_stb",
                            .introAnimation = "jieshao_02"}) {}
};

}  // namespace nimbra
