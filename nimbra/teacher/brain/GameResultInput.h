#pragma once

#include <string>

#include "nimbra/framework/XSingleton.h"
#include "nimbra/teacher/brain/BrainConst.h"
#include "nimbra/teacher/brain/IBrain.h"

namespace nimbra {

// The child's last move, until the brain is next triggered.
class GameResultInput final : public XSingleton<GameResultInput>, public IBrainInput {
 public:
  void RightMove() { boolGameResult_ = BrainConst::RIGHT_MOVE; }
  void WrongMove() { boolGameResult_ = BrainConst::WRONG_MOVE; }

  FeatureMap GetFeatureMap() override { return Take(FeatureName::BoolGameResult, boolGameResult_); }

 private:
  std::string boolGameResult_;
};

}  // namespace nimbra
