#pragma once

#include "engine/core/Fields.h"
#include "engine/ui/Text.h"
#include "nimbra/modules/vocabulary/review/LearnedReviewItem.h"

namespace nimbra {

// A word of the lower row, with a button that has it read out.
class LearnedReview_TextItem final : public LearnedReviewItem {
 public:
  void Describe(Fields& fields) override {
    LearnedReviewItem::Describe(fields);
    fields("wordText", wordText);
    fields.Operation("Speak", [this] {
      if (CanDrag) SpeakAction(TheIndex);
    });
  }

  Ref<Text> wordText;
  Callback<int> SpeakAction;
};

}  // namespace nimbra
