#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// Water in three layers. The upper two sink and rise for ever, each at a pace of its own.
class WaveAnim : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<SceneObject> WaveTop, WaveMiddle;
  Ref<SceneObject> WaveDown;  // stands still
  float TopPercent = 0;       // how far a layer sinks, as a share of its height
  float MiddlePercent = 0;

 private:
  void OnStart() override;
  void TopWaveForward() { Leg(WaveTop, _topTargetPos, 1, &WaveAnim::TopWaveBack); }
  void TopWaveBack() { Leg(WaveTop, _topPos, 1.5f, &WaveAnim::TopWaveForward); }
  void MiddleWaveBack() { Leg(WaveMiddle, _middleTargetPos, 2, &WaveAnim::MiddleWaveForward); }
  void MiddleWaveForward() { Leg(WaveMiddle, _middlePos, 1, &WaveAnim::MiddleWaveBack); }
  void Leg(SceneObject* layer, Vec3 to, float seconds, void (WaveAnim::*next)());

  Vec3 _topPos{0}, _topTargetPos{0};
  Vec3 _middlePos{0}, _middleTargetPos{0};
};

}  // namespace nimbra
