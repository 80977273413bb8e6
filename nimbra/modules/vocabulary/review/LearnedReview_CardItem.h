#pragma once

#include "engine/core/Fields.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/modules/vocabulary/review/LearnedReview_TextItem.h"

namespace nimbra {

// A picture of the upper row.
class LearnedReview_CardItem final : public LearnedReviewItem {
 public:
  void Describe(Fields& fields) override {
    LearnedReviewItem::Describe(fields);
    fields("cardImage", cardImage)("clickColor", clickColor);
  }

  Ref<WordPicture> cardImage;
  Ref<LearnedReview_TextItem> LeardTarget;  // has its word

  void ClickItemColor(bool show) { Highlight(clickColor.WithAlpha(show ? 1 : 0)); }

 private:
  Color clickColor{120 / 255.0f, 213 / 255.0f, 17 / 255.0f, 1};
};

}  // namespace nimbra
