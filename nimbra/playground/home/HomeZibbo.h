#pragma once

#include <string>
#include <string_view>

#include "engine/core/Random.h"
#include "nimbra/Engine.h"

namespace engine {
class ModelAnimation;
}

namespace nimbra {

// One model of the mascot in his house. Its states are the clips of the model below it, whatever
// their case; a reaction goes back to "Idle" when it is over.
class HomeZibbo final : public Component {
 public:
  void PlayZibboState(std::string_view state);
  const std::string& State() const { return state_; }  // as its clip is named

  void WearWhat(const HomeZibbo& other);  // wears, in place of its own model

  void SetIdle();
  void SetClassIdle() { PlayZibboState("Idle"); }
  void StartTouch() { PlayZibboState("BeginTouch"); }
  void StopTouch() { PlayZibboState("EndTouch"); }
  void PlayTouchHead() { React(RandomInt(0, 2) ? "TouchHead" : "TouchHead2"); }
  void PlayTouchBody() { React("TouchBody"); }
  void PlayTouchRLeg() { PlayZibboState("TouchRight"); }
  void PlayTouchLLeg() { PlayZibboState("TouchLeft"); }
  void PlayChangeCostume() { React("ChangeCostume"); }
  void PlayOpenMouth() { PlayZibboState("OpenMouth"); }
  void PlayCloseMouth() { React("CloseMouth"); }
  void PlayEatCandy() { React("EatCandy"); }
  void PlaySpecialIdleAnimation();

  // Each walk takes the place of the one before.
  void GotoRightDoor() { Walk(ToDoor(-1)); }
  void GotoLeftDoor() { Walk(ToDoor(1)); }
  void GotoClassPostion() { Walk(ToSpot({-0.33f, 0, 0.15f}, -30, 10)); }
  void GotoDefaultPostion() { Walk(ToSpot({0.17f, 0, -0.02f}, 150, 0)); }

 private:
  void OnCreate() override;
  void OnEnable() override { PlayZibboState("Idle"); }
  void OnLateUpdate() override;
  void React(std::string_view state);  // and begins the wait for a special idle anew
  void Walk(Routine way);
  Routine ToDoor(float side);
  Routine ToSpot(Vec3 spot, float heading, float facing);

  Ref<ModelAnimation> _zibboAnimator;
  float _animTime = 0;
  std::string state_;
  Completion round_;
  RoutineHandle walk_;
};

}  // namespace nimbra
