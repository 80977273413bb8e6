#pragma once

#include "nimbra/modules/vocabulary/repeat/ReadAfterMeModule_L1.h"

namespace nimbra {

// For the youngest: only today's words, or the first one if none is today's. Their figures go on
// living behind the cards.
class ReadAfterMeModule_L0 final : public ReadAfterMeModule_L1 {
 public:
  void Describe(Fields& fields) override;

 private:
  std::vector<int> WordsToPractise() const override;
  Routine MovedImageOut() override;
  void PaintFigure();

  Refs<SkeletonView> Painted;  // where they live; may be left out
  size_t painted_ = 0;
};

}  // namespace nimbra
