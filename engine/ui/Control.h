#pragma once

#include <optional>

#include "engine/core/Component.h"
#include "engine/ui/Pointer.h"

namespace engine {

// What all controls share: they can be locked, and they show a press by giving way and springing
// back. A locked control still takes presses, so nothing behind it gets them.
class Control : public Component, public PressHandler {
 public:
  void Describe(Fields& fields) override;

  bool interactable = true;
  bool feedback = true;  // false: it looks the same when pressed or locked

  // The pressed scale holds only while a frame is drawn: code never sees it.
  float pressedScale = 0.92f;
  Color pressedTint{0.92f, 0.92f, 0.92f, 1};  // of every graphic at or below its object
  Color lockedTint{0.8f, 0.8f, 0.8f, 1};

  bool IsInteractable() const;  // and no canvas group locks it
  const char* Refusal() const override { return IsInteractable() ? nullptr : "locked"; }

 protected:
  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override { held_ = false; }
  void OnDisable() override;

 private:
  void OnLateUpdate() final;
  void Tint(Color tint);
  Routine ScaleWhileDrawn(float factor);
  void RestoreScale();

  bool held_ = false;
  float depth_ = 0;  // how far it has given way: 1 is all the way, below 0 it overshoots
  float speed_ = 0;
  Color tint_;
  std::optional<Vec3> ownScale_;
  Vec3 drawnScale_{1};
};

}  // namespace engine
