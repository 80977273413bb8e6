/*
 * Declares an interaction that receives presses itself through PressHandler and gives the base
 * 0.1, the seconds it stays in view once its time is up.
 */
#pragma once

#include "engine/ui/Pointer.h"
#include "nimbra/video/overlay/NewVideoInteractionBase.h"

namespace nimbra {

// The child taps something in the film itself.
class NewTouchInteraction : public NewVideoInteractionBase, public PressHandler {
 public:
  NewTouchInteraction() : NewVideoInteractionBase("VideoTouchSubject", 0.1f) {}
  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override;

 private:
  void Init() override;
  void OnPointerDown(PointerEvent& event) override;

  Ref<SceneObject> Spot;  // unseen
  Vec2 intercationPos{0};
  bool touched_ = false;
};

}  // namespace nimbra
