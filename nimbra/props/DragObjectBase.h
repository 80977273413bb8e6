#pragma once

#include "nimbra/props/TouchItem.h"

namespace nimbra {

// An item that stays wholly on the screen. Given a `TargetPos`, it snaps onto it during the drag.
class DragObjectBase : public TouchItem {
 public:
  void Describe(Fields& fields) override;

  Ref<SceneObject> TargetPos;                    // hidden by the snap
  float FitDistance = 0;                         // in world units
  Callback<DragObjectBase*> DargFinishCallBack;  // it has snapped
  Callback<> ReleaseCallBack;                    // a drag has ended, however it went
  int ChildIndex = 0;                            // its slot in a `UI_Layout`

  void ChildIndexTurn() { --ChildIndex; }
  void OnEndDrag(PointerEvent&) override { ReleaseCallBack(); }

 protected:
  std::optional<Rect> Bounds() const override;
  void OnMoved(PointerEvent&) override;
};

}  // namespace nimbra
