#pragma once

#include <vector>

#include "nimbra/Engine.h"
#include "nimbra/sound/SoundHandle.h"

namespace engine {
class SkeletonView;
}  // namespace engine

namespace nimbra {

// The mascot on his fire engine, which faces left. Screens use it as the part
// `Props.Fire.FireEngine`. Its sounds stop when it is hidden.
class FireEngine final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<SkeletonView> ZibboSpine;
  Ref<SkeletonView> WaterSpine;    // hidden between two sprays; its parent is the hose
  Ref<SceneObject> ZibboWordRect;  // the board on its side

  SoundHandle Play(const std::string& sound, float volume);  // below "Sound/FireFighting/"
  void MoveTo(Vec3 place);                                   // in its parent; the wheels roll
  Routine Load(Ref<SceneObject> card, float seconds);        // which becomes a child of the board
  Routine Aim(float degrees, float seconds);                 // 0 is straight ahead; below 0 is up
  Completion StartWater();                                   // complete when the jet stands
  Completion StartWaterTo(Vec3 place);                       // in the world, near its aim
  Routine SweepWater(float seconds);                         // on to what lies behind its first aim
  Routine StopWater();

 private:
  void OnDisable() override;
  void Reach(float lengths);

  Refs<SceneObject> Wheels;
  std::vector<SoundHandle> sounds_;
};

}  // namespace nimbra
