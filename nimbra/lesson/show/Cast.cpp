/*
 * Builds a row of performers, each carrying one learnt card, and lets them hop in and bow in turn.
 * Enter prepares them inactive, measures the cards and derives one common scale and gap, so that
 * the row fits the stage's width and height. Play then wakes them one by one at the places Enter
 * gave them, and goes on with the bows until its routine is stopped.
 */
#include "nimbra/lesson/show/Cast.h"

#include <algorithm>

#include "engine/core/Fields.h"
#include "engine/screen/Screen.h"
#include "nimbra/lesson/show/LearntCard.h"
#include "nimbra/lesson/show/Performer.h"

namespace nimbra {
namespace {

constexpr float kTallest = 380;
constexpr float kMargin = 0.07f;  // below what is cut out, as a share of its picture
constexpr float kGap = 10, kWidestGap = 150;
constexpr Vec2 kBackstage{0, 170};
constexpr float kSmall = 0.3f;  // of the size on the stage
constexpr float kBetween = 0.25f;

}  // namespace

void Cast::Describe(Fields& fields) {
  fields("Width", Width)("delay", delay)("From", Optional(From));
}

void Cast::Enter(const std::vector<Learnt>& learnt) {
  object->MoveToLast();
  Refs<LearntCard> cards;
  // Starting at minus one gap leaves gaps only between cards; the height of 1 keeps the division
  // below from meeting zero.
  Vec2 size{-kGap, 1};
  for (const Learnt& one : learnt) {
    if (cards.size() == Learnt::kMost) break;
    const auto performer = Instantiate("LessonModule/Parts/Performer", object)->Get<Performer>();
    performer->object->SetActive(false);
    SceneObject* card = &*Instantiate("LessonModule/Parts/LearntCard", &*performer->Stand);
    if (!card->Get<LearntCard>()->Show(one)) {
      // A card that can't be shown takes its performer with it and doesn't count towards the
      // limit.
      performer->object->Destroy();
      continue;
    }
    if (one.cutOut) card->Get<LearntCard>()->LeavePaper();
    card->SetPivot({0.5f, one.cutOut ? kMargin : 0});
    card->SetLocalPosition(Vec3(0));
    cards.emplace_back(card->Get<LearntCard>());
    size = {size.x + card->Size().x + kGap, std::max(size.y, card->Size().y)};
  }

  // Three cards of 200 by 380 make a row of 620, so height limits the scale to 1. The spare 620
  // would widen each gap by 207, but it stops at 150. The row starts at x -450, with the cards'
  // middles at -350, 0 and 350.
  const float scale = std::min(Width / size.x, kTallest / size.y);
  const float spare = (Width / scale - size.x) / std::max<int>(cards.size(), 1);
  const float gap = std::min(kGap + spare, kWidestGap);
  float x = -(size.x + (gap - kGap) * (std::ssize(cards) - 1)) / 2;
  Refs<Performer> all;
  for (LearntCard* card : cards) {
    const float width = card->object->Size().x;
    const auto performer = card->object->FindAbove<Performer>();
    performer->object->SetLocalPosition({scale * (x + width / 2), 0, 0});
    performer->SetSize(scale, scale * width);
    all.emplace_back(performer);
    x += width + gap;
  }
  StartRoutine(Play(std::move(all)));
}

// Takes the list by value, since the routine outlives the call to Enter.
Routine Cast::Play(Refs<Performer> all) {
  co_await Seconds(delay);
  const Vec2 start = From ? Vec2(object->ToLocal(From->Position())) : kBackstage;
  for (Performer* performer : all) {
    performer->object->SetActive(true);
    const Vec2 place(performer->object->LocalPosition());
    performer->StartRoutine(performer->HopFrom(start - place, kSmall));
    co_await Seconds(kBetween);
  }
  co_await Seconds(Performer::kHopSeconds);
  // Without the check an empty list would loop here for ever, never reaching a co_await.
  while (!all.empty()) {
    for (Performer* performer : all) co_await performer->Bow();
  }
}

}  // namespace nimbra
