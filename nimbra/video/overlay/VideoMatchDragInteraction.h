#pragma once

#include "nimbra/video/overlay/OptionsInteraction.h"

namespace nimbra {

// The child drags each piece onto its target.
class VideoMatchDragInteraction : public OptionsInteraction {
 public:
  VideoMatchDragInteraction() : OptionsInteraction("VideoMatchDrag", 0.5f) {}
  void ListAnswers(Answers& answers) const override;

 private:
  void Furnish(OptionIntercationObject& option) override;
  void Drop(OptionIntercationObject& piece);
  // A piece that belongs there and looks like this one; perhaps this very one, and null if none
  // does.
  OptionIntercationObject* Twin(const OptionIntercationObject& piece,
                                const OptionIntercationObject& target) const;
  void CheckIsFinish();
};

}  // namespace nimbra
