#pragma once

#include "nimbra/props/DragObjectBase.h"

namespace nimbra {

class JigsawImage;
class JigsawSlot;

// A part of a `Jigsaw`'s picture. It is home in the slot of its own number.
class JigsawPiece final : public DragObjectBase {
 public:
  void Describe(Fields& fields) override;

  int PieceIndex = 0;
  Ref<JigsawImage> Raw;
  Ref<JigsawSlot> ParentIcon;  // none: it lies in a tray
  Ref<SceneObject> Tray;       // that it was last taken out to
  Ref<SceneObject> Area;       // that it stays within; none: the screen
  bool JumpsToFinger = false;  // at the press already

  bool IsHome() const;
  void StartShake(float speed);

 private:
  std::optional<Rect> Bounds() const override;
  void OnPressed(PointerEvent& event) override;
  Routine ThisRotate(float speed);

  RoutineHandle shaking_;
};

}  // namespace nimbra
