#pragma once

#include <optional>

#include "nimbra/props/TouchItem.h"

namespace nimbra {

// One part of a word: loose, it lies on its paper; placed, its letters stand white in their slot.
class PhonicsDragItem final : public TouchItem {
 public:
  PhonicsDragItem() { DropsWhenCutOff = true; }
  void Describe(Fields& fields) override;

  int Index = 0;                // its place in the word
  Ref<SceneObject> TargetRect;  // its slot

  void Reset();   // loose
  void Settle();  // placed
  static constexpr float kSnapDistance = 0.8f;
  float WayToSlot(const PhonicsDragItem& owner) const;  // in the world
  bool IsLoose() const { return object->IsActive() && CanDrag; }

 private:
  void OnPressed(PointerEvent&) override;
  void OnMoved(PointerEvent&) override { object->SetLocalRotation(kNoRotation); }
  void Dress(bool loose);

  std::optional<Color> full_;  // its slot's
  float DefaultSize = 105;
  float TurnSize = 140;
};

}  // namespace nimbra
