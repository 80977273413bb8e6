#pragma once

#include "nimbra/modules/vocabulary/picturebook/PicBookVocabModule.h"

namespace nimbra {

// For the youngest: the child only listens, and gets no stars.
class PicBookVocabModule_L0 final : public PicBookVocabModule {
 private:
  Routine ReadWord() override {
    co_await SayCard();
    co_await Seconds(1);
    LightPage();
  }
};

}  // namespace nimbra
