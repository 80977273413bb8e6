#pragma once

#include "engine/ui/Pointer.h"
#include "nimbra/Engine.h"

namespace nimbra {

class LessonsPanel;

// Moves the strip of cards, its first child: with the finger, then gliding, then onto a card.
class SelectLessonDragMessage : public Component, public DragHandler {
 public:
  void Describe(Fields& fields) override;

  void Reset();  // the strip rests at its start

  Ref<LessonsPanel> pancel;
  float Speed = 150;          // by which the glide's step shrinks in a second
  float StopNextSpeed = 50;   // of the snap, in units a second
  Vec2 LimitedScope{0, 900};  // the least and the greatest step
  bool CanDrag = false;
  bool StopDrag = false;  // while it glides or snaps

 private:
  void OnDisable() override { Reset(); }
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;

  Routine Settle(float step);
  float X() const;
  void MoveTo(float x, float direction);

  bool held_ = false;
  float lastStep_ = 0;
  int64_t lastStepFrame_ = 0;
};

}  // namespace nimbra
