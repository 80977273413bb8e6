/*
 * Limits where a piece can be dragged, frees it from running movements when it is pressed, and can
 * shake it.
 */
#include "nimbra/props/jigsaw/JigsawPiece.h"

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/props/jigsaw/JigsawImage.h"
#include "nimbra/props/jigsaw/JigsawSlot.h"

namespace nimbra {

void JigsawPiece::Describe(Fields& fields) {
  DragObjectBase::Describe(fields);
  fields("Raw", Raw);
}

bool JigsawPiece::IsHome() const { return ParentIcon && ParentIcon->TheIndex == PieceIndex; }

std::optional<Rect> JigsawPiece::Bounds() const {
  if (!Area) return DragObjectBase::Bounds();
  // The ratio of the two world scales gives the piece's size as measured inside Area.
  const auto [low, high] =
      GetRangPoints(Area, object, object->WorldScale().x / Area->WorldScale().x);
  return Rect{low, high};
}

void JigsawPiece::OnPressed(PointerEvent& event) {
  shaking_.Stop();
  // A tween still running would pull the piece away from the finger.
  Tween::KillAll(object);
  if (JumpsToFinger) SetDragPos(event);
}

void JigsawPiece::StartShake(float speed) {
  shaking_.Stop();
  shaking_ = StartRoutine(ThisRotate(speed));
}

// To one side, to the other, and back.
Routine JigsawPiece::ThisRotate(float speed) {
  constexpr struct { float seconds, direction; } kSwings[] = {{0.2f, 1}, {0.4f, -1}, {0.2f, 1}};
  float angle = 0;
  for (const auto [seconds, direction] : kSwings) {
    for (const double end = Now().realTime + seconds; Now().realTime < end; co_await NextFrame())
      object->SetLocalEuler({0, 0, angle += direction * speed * 0.02f});
  }
  // The swings end by the clock but turn by the frame, so they may not cancel out exactly; this
  // sets the piece upright.
  object->SetLocalRotation(kNoRotation);
}

}  // namespace nimbra
