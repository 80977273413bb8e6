#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Pointer.h"
#include "nimbra/Engine.h"

namespace nimbra {

// What the session's word cards and its photo share: a tap makes them wobble, and a drag is
// reported once. Both wait for `ResetDragState`, at first and after each drag.
class WobblingCard : public Component, public PressHandler, public DragHandler {
 public:
  void ResetDragState() { isPressing_ = hasDraged_ = false; }
  void MakeInert();  // as it was at first: a wobble would stop whatever else moves it

  void OnDrag(PointerEvent& event) override;
  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;

 protected:
  struct Pose {
    Vec3 euler{0};
    Vec3 scale{1};
  };

  virtual Pose RestingPose() const = 0;  // asked while it does not wobble
  virtual bool IsFinished() const { return false; }
  void ComeToRest();

  Callback<bool> DragAction;  // true: to the left
  bool isPressing_ = true;
  bool hasDraged_ = true;

 private:
  void Wobble();
  void OnPressUp();
  void TakeRestingPose();

  bool pointerDown_ = false;
  Pose rest_;
  Tween wayBack_;
};

}  // namespace nimbra
