#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "engine/motion/Ease.h"
#include "engine/ui/Pointer.h"
#include "nimbra/Engine.h"

namespace nimbra {

class DropTarget;

// Something that the child presses, drags or taps; it needs a graphic that takes presses, on its
// object or below. It follows the finger, and whoever owns it judges the drop:
//
//   piece->CanDrag = true;
//   piece->Released.Add(this, [this, piece] {
//     if (piece->Target() == slot) return Place(piece);
//     piece->GoBack(0.3f);
//   });
//
// A press that was taken ends in `Released` or in `CutOff`, unless `CanDrag` is cleared meanwhile.
// A press that came a moment before its turn takes the item once that has come.
class TouchItem : public Component, public PressHandler, public DragHandler {
 public:
  void Describe(Fields& fields) override;

  bool CanDrag = false;             // it takes presses
  std::function<bool()> OnlyWhile;  // a further condition for a press, such as "play is open"
  bool Movable = true;              // false: it is only tapped, and leaves drags to what is above
  bool ComesToFront = true;         // of its siblings, when a movable one is pressed
  bool DropsWhenCutOff = false;  // true: `Released` comes in place of `CutOff`, but not in a pause
  Ref<SceneObject> DragObject;   // what moves, if not its own object

  Event<> Pressed;
  Event<> DragBegan;
  Event<> Released;  // the finger was lifted, after a drag or not
  Event<> Tapped;    // after `Released`, if there was no drag
  Event<> CutOff;    // by a pause, a lost focus or another drag: the item is back in its place

  int64_t StartTime = 0;  // the time stamps of the last press and its end
  int64_t EndTime = 0;

  bool CanBeTouched() const { return CanDrag && (!OnlyWhile || OnlyWhile()); }
  bool IsDraging() const { return held_; }  // from the press on
  bool WasDragged() const { return dragged_; }
  bool WasCutOff() const { return cutOff_; }  // also where that ended in `Released`
  // The open target under the finger; during `Released`, the one that it was dropped on.
  DropTarget* Target() const;

  // To the parent, place, turn and size that it was taken from. A press on the way takes it again,
  // and one that is hidden on the way is there.
  RoutineHandle GoBack(float seconds = 0, Ease ease = Ease::Linear);
  void SetDragPos(const PointerEvent& event);  // puts it under the finger, within its bounds

  const char* Refusal() const override { return CanBeTouched() ? nullptr : "not its turn"; }
  bool KeepsToOneFinger() const override { return Movable && held_; }
  void OnPointerDown(PointerEvent& event) final;
  void OnBeginDrag(PointerEvent& event) final;
  void OnDrag(PointerEvent& event) final;
  void OnPointerUp(PointerEvent& event) final;
  void OnPointerClick(PointerEvent& event) final;

 protected:
  // For kinds of item; each runs before the event of its name.
  virtual void OnPressed(PointerEvent&) {}
  virtual void OnMoved(PointerEvent&) {}
  virtual void OnReleased() {}
  virtual void OnTapped() {}
  virtual void OnCutOff() {}

  // Where its pivot may go, in the world. If the corners cross, the lower left one wins.
  virtual std::optional<Rect> Bounds() const { return {}; }
  SceneObject& Moving() const { return DragObject ? *DragObject : *object; }

 private:
  struct Home {
    Ref<SceneObject> parent;
    int order = 0;
    Vec2 place{0};  // from its anchor, which may move with the screen
    Quat rotation = kNoRotation;
    Vec3 scale{1};
  };

  void OnDisable() final;
  bool TakesDrags() const final { return Movable; }
  bool TakeEarlyPress(PointerEvent& event);
  void LetPressesThrough(bool through);
  void AimAt(DropTarget* target);
  void AimAt(const PointerEvent& event);
  void TellOfBareTargets() const;
  void Arrive();
  Routine Travel(Home home, float seconds, Ease ease);

  std::optional<Home> home_;
  RoutineHandle goingBack_;
  Ref<DropTarget> target_;
  bool travels_ = false;
  bool held_ = false;
  bool dragged_ = false;
  bool cutOff_ = false;
  bool mayBeTap_ = false;
  std::optional<double> cameEarly_;  // when a press was refused
};

// Its names in the games and in the playground.
using PointerClickHandler = TouchItem;
using DragBaseLobby = TouchItem;

}  // namespace nimbra
