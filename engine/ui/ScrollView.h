#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/ui/Pointer.h"

namespace engine {

// Lets a child that is larger than this rectangle be dragged through it. It glides on when it is
// flicked, and gives way at its ends, also while the lesson is paused. A `Mask` hides the rest, and
// a graphic takes the presses between the content's items.
class ScrollView : public Component, public DragHandler, public WheelHandler {
 public:
  void Describe(Fields& fields) override;

  Ref<SceneObject> content;  // one that is smaller keeps to the top left
  bool horizontal = false;
  bool vertical = true;

  // The shortest way, at once, until that object of the content is in view.
  void Reveal(const SceneObject& item);

 private:
  bool TakesDrags() const override;  // not while all of the content is in view
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent&) override { dragging_ = false; }
  void OnWheel(Vec2 notches) override;
  void OnLateUpdate() override;

  Vec2 Axes() const { return Vec2(horizontal, vertical); }
  Vec2 Place() const;
  Vec2 Within(Vec2 place) const;
  void MoveTo(Vec2 place);

  bool dragging_ = false;
  Vec2 grip_{0};  // from the pointer to the content
  Vec2 lastPlace_{0};
  Vec2 velocity_{0};  // units a frame
};

}  // namespace engine
