#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// A card that turns about its upright axis. Only the side towards the child is shown, and neither
// is ever seen mirrored. Both sides are made the right way round.
//
//   <TurningCard name="Card" Face="Picture" Back="Pattern">…</TurningCard>
class TurningCard : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<SceneObject> Face;  // either may be left out
  Ref<SceneObject> Back;
  bool RealTime = false;  // it turns on while the lesson is paused

  bool ShowsFace() const;
  bool IsTurning() const { return turning_.Running(); }

  // Each replaces a turn that is under way. At 0 degrees the back is seen, at 180 the face.
  void SetAngle(float degrees);
  void Lay(bool faceUp) { SetAngle(faceUp ? 180 : 0); }
  RoutineHandle Turn(bool faceUp, float seconds);  // from the other side

 private:
  void OnCreate() override { Show(angle_); }
  void Show(float degrees);

  float angle_ = 0;
  RoutineHandle turning_;
};

}  // namespace nimbra
