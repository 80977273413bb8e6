#pragma once

#include "nimbra/video/older/VideoInteractionBase.h"

namespace nimbra {

// The child is asked to say "yes", and whatever she says is right.
class RightOrWrongInteraction : public VideoInteractionBase {
 public:
  RightOrWrongInteraction() : VideoInteractionBase("RightOrWrongSubject") {}

 private:
  bool Init() override { return true; }

  Routine HintFinish() override {
    RunCountDown(4);
    BeginRecord("yes", [this](float) {
      HideMicrophone();
      FlyStar(3);
      FinishAfter(1);
    });
    co_return;
  }
};

}  // namespace nimbra
