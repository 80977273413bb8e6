/*
 * Lets pieces be dragged onto targets, both of which are options of the point: a piece has a
 * nonzero correct, which names the index of its target. Releasing a piece runs Drop(), which
 * either sends it back or takes it out of options_, and the point succeeds when only targets are
 * left there.
 */
#include "nimbra/video/overlay/VideoMatchDragInteraction.h"

#include "engine/motion/Tween.h"
#include "nimbra/effects/EffectManager.h"

namespace nimbra {
namespace {

bool IsPiece(const OptionIntercationObject* option) { return option->correct != 0; }

}  // namespace

void VideoMatchDragInteraction::Furnish(OptionIntercationObject& option) {
  if (interactionInfo->InteractionShowEffect == "spring") {
    Tween::Scale(option.object->Child(0), 0.5f, 0.3f).From().With(Ease::OutBack);
  }
  option.CanDrag = IsPiece(&option);
  if (!option.CanDrag) option.object->MoveToFirst();  // a target never covers a piece
  option.Released.Add(this, [this, &option] { Drop(option); });
}

void VideoMatchDragInteraction::Drop(OptionIntercationObject& piece) {
  const auto target = std::ranges::find_if(options_, [&](const OptionIntercationObject* option) {
    // The distance must be strictly below the radius, so a target with radius 0 accepts nothing.
    return !IsPiece(option) && Twin(piece, *option) &&
           glm::distance(piece.object->AnchoredPosition(), option->coordinate) < option->radius;
  });
  if (target == options_.end()) {
    piece.GoBack(0.5f, Ease::OutExpo);
    return;
  }
  // Say two equal pictures A and B belong to targets 1 and 2, and A is dropped on 2. Twin() finds
  // B, the swap gives A 2 and B 1, and B can still be placed on target 1.
  std::swap(piece.correct, Twin(piece, **target)->correct);  // a carrot for each, whichever
  EffectManager::S().PlayEffect("correct_in_cfx", (*target)->object->Position());
  // The piece stays visible while it fades, and must not be dragged and dropped a second time.
  piece.CanDrag = false;
  piece.FadeOut();
  std::erase(options_, &piece);
  CheckIsFinish();
}

OptionIntercationObject* VideoMatchDragInteraction::Twin(
    const OptionIntercationObject& piece, const OptionIntercationObject& target) const {
  const auto twin = std::ranges::find_if(options_, [&](const OptionIntercationObject* option) {
    return IsPiece(option) && option->correct == target.index && option->picture == piece.picture;
  });
  return twin == options_.end() ? nullptr : &**twin;
}

void VideoMatchDragInteraction::CheckIsFinish() {
  if (std::ranges::none_of(options_, IsPiece)) Succeed();
}

void VideoMatchDragInteraction::ListAnswers(Answers& answers) const {
  for (const OptionIntercationObject* piece : options_) {
    for (const OptionIntercationObject* target : options_) {
      // Pairs that Drop() could never accept for want of a radius are left out; wrong pairs are
      // listed, but marked as wrong.
      if (!IsPiece(piece) || IsPiece(target) || target->radius <= 0) continue;
      answers.Drag(piece->object, target->object, Twin(*piece, *target) != nullptr);
    }
  }
}

}  // namespace nimbra
