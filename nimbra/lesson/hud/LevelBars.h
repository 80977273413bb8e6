#pragma once

#include <algorithm>
#include <array>

#include "nimbra/Engine.h"

namespace nimbra {

// Three bars that follow a voice, the first twice as far as the others. Its object is shown while
// that voice has the floor.
class LevelBars : public Component {
 public:
  void Describe(Fields& fields) override;

  RefArray<SceneObject, 3> bars;
  float quiet = 15;  // the host's level for a silent room
  float loud = 35;   // so much more makes the first bar three times as high
  float wobble = 0;

  void Show(bool show);
  // Takes the host's report and gives how far it is above `quiet`.
  float Hear(const std::string& level);
  float Hear(float level) { return target_ = std::max(level - quiet, 0.0f); }

 private:
  void OnUpdate() override;

  float shown_ = 0;
  float target_ = 0;
};

}  // namespace nimbra
