#pragma once

#include "engine/draw/CanvasGroup.h"
#include "nimbra/props/DrawingUIBase.h"

namespace nimbra {

// Darkness, in which the finger is a torch.
class DrawingUIGhost final : public DrawingUIBase {
 public:
  void Describe(Fields& fields) override;
  void Init();  // it is there, but not yet seen, and takes no touches
  void ResetMainTexture() override;
  void ClearDirty(float pro) override;
  RoutineHandle TurnOffLight(Callback<> done) { return StartRoutine(TurnOff(std::move(done))); }
  bool GetItemResult(const SceneObject& item) const { return IsRubbed(item.LocalPosition()); }
  void DealDrawRoad(Vec2 point);  // lights a small spot

 private:
  void DealTexture2D(Vec2 point) override;
  void UpDeal() override;
  Routine TurnOff(Callback<> done);

  Ref<SceneObject> torch_;   // the warm light under the finger
  Ref<CanvasGroup> shades_;  // what the eye still finds in the dark
};

}  // namespace nimbra
