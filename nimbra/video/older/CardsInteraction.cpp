/*
 * Runs the dragging of cards onto slots for the exercises built on it. ClearTable empties the
 * table, the subclass fills slots_ and deals its cards, and PlayFor counts down until they are all
 * placed or the time is up. Each release goes through Drop, which looks for a slot and calls Done
 * once no card can be dragged. A card's FillIndex is an index into slots_, so the slots must keep
 * their order while cards lie in them.
 */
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
  // The same card can be dealt again for a later point; without clearing, the handlers of the
  // earlier deal would run too.
  card.Pressed.Clear();
  card.Released.Clear();
  card.Pressed.Add(this, [this, &card] { StartTime = card.StartTime; });
  card.Released.Add(this, [this, &card] { Drop(card); });
}

Routine CardsInteraction::PlayFor(float seconds) {
  co_await CountDown(seconds, [this] { return CheckIsDone(); });
  // The countdown ends for either reason, so the cards are asked again which one it was.
  if (!CheckIsDone()) TimeUp();
}

void CardsInteraction::Drop(ExerciseCard& card) {
  const Slot* place = PlaceFor(card);
  ReportTries(card, place);
  if (!place) return card.Reset();

  const int index = static_cast<int>(place - slots_.data());
  // Must run before Fill: afterwards the new card would carry this index as well and be sent home
  // with the old one.
  for (ExerciseCard* other : cards_) {
    if (other->FillIndex == index) other->Reset();
  }
  card.Fill(index, *place->object);
  if (CheckIsDone()) Done();
}

// The host hears of each wrong slot near it, up to the one that it fills.
void CardsInteraction::ReportTries(const ExerciseCard& card, const Slot* place) {
  for (const Slot& slot : slots_) {
    if (&slot == place) return Tried(card, slot);
    if (slot.isOpen && slot.text != card.Written() && card.IsNear(*slot.object)) Tried(card, slot);
  }
}

// Of several that fit, the nearest free one: small letters lie close together.
const CardsInteraction::Slot* CardsInteraction::PlaceFor(const ExerciseCard& card) const {
  const Slot* best = nullptr;
  const auto rank = [&](const Slot& slot) {
    // Pairs compare their first part first, and false is less than true: a free slot at distance
    // 0.8 beats a taken one at 0.2.
    return std::pair(IsTaken(slot), card.DistanceTo(*slot.object));
  };
  for (const Slot& slot : slots_) {
    if (!slot.isOpen || slot.text != card.Written() || !card.IsNear(*slot.object)) continue;
    if (!best || rank(slot) < rank(*best)) best = &slot;
  }
  return best;
}

bool CardsInteraction::IsTaken(const Slot& slot) const {
  const auto index = &slot - slots_.data();
  return std::ranges::any_of(cards_,
                             [&](const ExerciseCard* card) { return card->FillIndex == index; });
}

bool CardsInteraction::CheckIsDone() const {
  // Holds for a table without cards too.
  return std::ranges::none_of(cards_, [](const ExerciseCard* card) { return card->CanDrag; });
}

void CardsInteraction::Celebrate(float finishAfter) {
  HideCountDown();
  React(*CheckAnimation, "Yes");
  ShareFeeling(true);
  FlyStar(3);
  video->PlayEffect();
  FinishAfter(finishAfter);
}

void CardsInteraction::GiveUp() {
  React(*CheckAnimation, "timeup");
  FlyStar(2);
  FinishAfter(2);
}

void CardsInteraction::ListAnswers(Answers& answers) const {
  for (const Slot& slot : slots_) {
    if (!slot.isOpen || IsTaken(slot)) continue;
    // Texts decide, not particular cards: if two cards show the same letter, both are right for
    // either of its slots.
    for (const ExerciseCard* card : cards_)
      if (card->CanDrag) answers.Drag(card->object, slot.object, card->Written() == slot.text);
  }
}

}  // namespace nimbra
