#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// Sets the app's frame rate when its scene is made.
class FrameRateManager : public Component {
 public:
  void Describe(Fields& fields) override;

  int frameRate = kFramesPerSecond;

 private:
  void OnCreate() override;
};

}  // namespace nimbra
