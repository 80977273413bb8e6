#include "nimbra/modules/vocabulary/review/LearnedReviewItem.h"

#include <numbers>

#include "engine/draw/Image.h"
#include "nimbra/props/DropTarget.h"

namespace nimbra {

void LearnedReviewItem::Describe(Fields& fields) {
  TouchItem::Describe(fields);
  fields("Peg", Peg)("ResultImage", ResultImage)("errorColor", errorColor);
}

void LearnedReviewItem::Open(bool open) { CanDrag = object->Get<DropTarget>()->CanEnter = open; }

void LearnedReviewItem::ErrorState() {
  errorCor.Stop();
  errorCor = StartRoutine(Over(0.3f, [this](float share) {
    ResultImage->color =
        errorColor.WithAlpha(std::max<float>(std::sin(std::numbers::pi * share), 0));
  }));
}

void LearnedReviewItem::DragRight() {
  Open(false);
  Highlight(kWhite.WithAlpha(0));
}

void LearnedReviewItem::Highlight(Color color) {
  errorCor.Stop();
  ResultImage->color = color;
}

SceneObject* LearnedReviewItem::TargetObject() const {
  return Target() ? Target()->object : nullptr;
}

}  // namespace nimbra
