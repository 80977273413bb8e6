#pragma once

#include <vector>

#include "engine/ui/Pointer.h"
#include "nimbra/Engine.h"

namespace nimbra {

// A row that is dragged from item to item. One or two items stay where they are.
class CarouselBase : public Component, public DragHandler {
 public:
  enum class MoveType { Horizontal, Vertical };

  void Describe(Fields& fields) override;

  MoveType theType = MoveType::Horizontal;
  Ref<SceneObject> MovePanelRect;
  bool CanDrag = false;
  Callback<> BeginDrag;
  Callback<int> EndDrag;  // with the item on which it has settled

  void Init(const Refs<SceneObject>& childRect, float itemSize, bool loop);
  int CurrentIdnex() const;

 private:
  bool TakesDrags() const override { return CanDrag; }
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;
  void ThePanelMove(Vec2 delta);
  void MoveAlong(const PointerEvent& event);
  Routine LastMoveDeal();

  Refs<SceneObject> ItemsList;
  float ItemSize = 1;
  Vec2 startPos{0};
  Vec2 moved_{0};  // from there
  int currentIndex = 0;
  bool loop = false;
  bool IsDraging = false;
};

}  // namespace nimbra
