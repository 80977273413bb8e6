#pragma once

#include "nimbra/modules/vocabulary/session/WobblingCard.h"

namespace nimbra {

// The photo of the real thing, beside a word. It rests upright and unscaled.
class VocabTeachingLive : public WobblingCard {
 public:
  void Init(Callback<> clickAction, Callback<bool> dragAction);
  void Shake();  // unless the child is at it

  void OnPointerClick(PointerEvent& event) override;

 private:
  Pose RestingPose() const override { return {}; }

  Callback<> ClickAction;
};

}  // namespace nimbra
