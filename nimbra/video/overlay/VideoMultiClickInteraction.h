#pragma once

#include "nimbra/video/overlay/OptionsInteraction.h"

namespace nimbra {

// The child taps every option until none is left.
class VideoMultiClickInteraction : public OptionsInteraction, public PressHandler {
 public:
  VideoMultiClickInteraction() : OptionsInteraction("VideoMultiClick", 1) {}
  void ListAnswers(Answers& answers) const override;

 private:
  void Furnish(OptionIntercationObject& option) override;
  void OnPointerDown(PointerEvent& event) override;
};

}  // namespace nimbra
