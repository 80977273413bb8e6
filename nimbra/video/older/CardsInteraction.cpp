#include "nimbra/video/older/CardsInteraction.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"

namespace nimbra {

void CardsInteraction::Describe(Fields& fields) {
  VideoInteractionBase::Describe(fields);
  fields("CheckAnimation", CheckAnimation);
}

void CardsInteraction::ClearTable() {
  CheckAnimation->object->SetActive(false);
  cards_.clear();
  slots_.clear();
}

void CardsInteraction::Deal(ExerciseCard& card, const std::string& text) {
  cards_.emplace_back(&card);
  card.Deal(text);
  card.Pressed.Clear();
  card.Released.Clear();
  card.Pressed.Add(this, [this, &card] { StartTime = card.StartTime; });
  card.Released.Add(this, [this, &card] { Drop(card); });
}

Routine CardsInteraction::PlayFor(float seconds) {
  co_await CountDown(seconds, [this] { return CheckIsDone(); });
  if (!CheckIsDone()) TimeUp();
}

void CardsInteraction::Drop(ExerciseCard& card) {
  for (int index = 0; index < std::ssize(slots_); ++index) {
    const Slot& slot = slots_[index];
    if (!slot.isOpen || !card.IsNear(*slot.object)) continue;
    Tried(card, slot);
    if (slot.text != card.Written()) continue;

    for (ExerciseCard* other : cards_) {
      if (other->FillIndex == index) other->Reset();
    }
    card.Fill(index, *slot.object);
    if (CheckIsDone()) Done();
    return;
  }
  card.Reset();
}

bool CardsInteraction::CheckIsDone() const {
  return std::ranges::none_of(cards_, [](const ExerciseCard* card) { return card->CanDrag; });
}

void CardsInteraction::Celebrate(float finishAfter) {
  HideCountDown();
  React(*CheckAnimation, "Yes");
  ShareFeeling(true);
  video->FlyStar(3);
  video->PlayEffect();
  FinishAfter(finishAfter);
}

void CardsInteraction::GiveUp() {
  React(*CheckAnimation, "timeup");
  video->FlyStar(2);
  FinishAfter(2);
}

void CardsInteraction::ListAnswers(Answers& answers) const {
  for (int index = 0; index < std::ssize(slots_); ++index) {
    const auto fills = [index](const ExerciseCard* card) { return card->FillIndex == index; };
    if (!slots_[index].isOpen || std::ranges::any_of(cards_, fills)) continue;
    for (const ExerciseCard* card : cards_) {
      if (!card->CanDrag) continue;
      answers.Drag(card->object, slots_[index].object, card->Written() == slots_[index].text);
    }
  }
}

}  // namespace nimbra
