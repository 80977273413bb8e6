/*
 * Keeps a dragged item on the screen and snaps it onto its target during the move, without waiting
 * for the release. The snap ends the dragging before the callback hears of it.
 */
#include "nimbra/props/DragObjectBase.h"

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"
#include "engine/draw/Graphic.h"
#include "engine/draw/View.h"

namespace nimbra {

void DragObjectBase::Describe(Fields& fields) {
  TouchItem::Describe(fields);
  fields("TargetPos", Optional(TargetPos))("FitDistance", FitDistance);
}

std::optional<Rect> DragObjectBase::Bounds() const {
  const SceneObject& moving = Moving();
  const auto low = ViewOf(moving).ScreenToPlane(moving, Vec2(0));
  const auto high = ViewOf(moving).ScreenToPlane(moving, Stage::Current().ScreenSize());
  if (!low || !high) return {};
  // The limits are for the item's position, so half its world size comes off each edge: 200 wide
  // at a scale of 0.5 keeps 50 away. Without abs, a mirrored item would get wider limits instead
  // of narrower ones.
  const Vec2 half = moving.Size() * glm::abs(Vec2(moving.WorldScale())) / 2.0f;
  return Rect{Vec2(*low) + half, Vec2(*high) - half};
}

void DragObjectBase::OnMoved(PointerEvent&) {
  SceneObject& moving = Moving();
  if (!TargetPos || glm::distance(moving.Position(), TargetPos->Position()) >= FitDistance) return;
  moving.SetPosition(TargetPos->Position());
  moving.SetLocalRotation(kNoRotation);
  moving.SetLocalScale(1);
  TargetPos->SetActive(false);
  CanDrag = false;
  if (Graphic* graphic = moving.Get<Graphic>()) graphic->raycast = false;
  object->MoveToFirst();
  DargFinishCallBack(this);
}

}  // namespace nimbra
