#pragma once

#include <array>

#include "nimbra/video/older/VideoInteractionBase.h"

namespace nimbra {

// The child taps yes or no. Both are right, and no answer counts as a yes.
class YesOrNoInteraction : public VideoInteractionBase {
 public:
  YesOrNoInteraction() : VideoInteractionBase("YesOrNoSubject") {}
  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override;

  void OnButtonClick(bool isYes);

 private:
  bool Init() override;
  Routine HintFinish() override;

  RefArray<SceneObject, 2> RightIcon;  // on the buttons for yes and for no
  bool answered_ = false;
};

}  // namespace nimbra
