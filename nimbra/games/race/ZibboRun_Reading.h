#pragma once

#include "nimbra/games/race/ZibboRunGameModule.h"

namespace nimbra {

// The child reads the word, and taps its picture.
class ZibboRun_Reading final : public ZibboRunGameModule {
 public:
  ZibboRun_Reading()
      : ZibboRunGameModule({.IsOnly_V = true,
                            .leadKey = "ZiboRunGame_Only",
                            .introSound = "ZiboRun_GameSound/BGM_zibboKP_ydb",
                            .introAnimation = "jieshao_01"}) {}
};

}  // namespace nimbra
