#pragma once

#include <array>
#include <vector>

#include "engine/core/Decoration.h"
#include "nimbra/props/beach/SandBeachPoint_LV.h"

namespace nimbra {

// Three layers of water that rise and fall, and what floats on them. It lies still until `Start`.
class Surf final : public Component {
 public:
  void Describe(Fields& fields) override;

  float LoopMoveDis = 150;       // how far the lower water goes
  float LoopMoveDis_Small = 50;  // and the upper
  Refs<SandBeachPoint_LV> PointList;

  void Start();
  // Begins when the water next passes its rest, and ends when it has reached the beach. The sea
  // calms down by itself.
  Routine BigWave();
  void Calm() { swell_ = 1; }
  float Swell() const { return swell_; }  // 1, but during the big wave

 private:
  void OnUpdate() override;

  Ref<SceneObject> WaterUp, WaterMiddle, WaterDown, PointParent;
  Decoration<SceneObject> Swimmer;
  Vec2 UpAlpha{0.392f, 0.784f}, DownAlpha{0.196f, 0.784f};  // at its highest and its lowest
  float BigScale = 3;
  float SweepPhase = 0.5f;
  float SwimmerCalm = 2.5f;  // he moves so many times less than the lower water
  float Phase = 1;

  bool moves_ = false;
  bool passedRest_ = false;  // in this frame
  float swell_ = 1;
  std::array<Vec2, 4> rest_{};
};

}  // namespace nimbra
