/*
 * Lays learnt cards out along a sagging string, pegs them one after the other and, if asked to,
 * lets balloons carry them off. Hang creates the cards inactive and has LayRow scale and place the
 * whole row before the routine shows the first, so nothing shifts while they appear. HangOneByOne
 * hands the same cards on to FlyAway.
 */
#include "nimbra/lesson/show/Garland.h"

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "engine/screen/Screen.h"
#include "nimbra/framework/Palette.h"
#include "nimbra/lesson/show/LearntCard.h"

namespace nimbra {
namespace {

constexpr float kGap = 34;
constexpr float kLargest = 1.55f;
constexpr float kUsualHeight = 320;
constexpr float kOpenSky = 1110;  // between what stands in the upper corners
constexpr float kSag = 0.7f;      // how deep the string hangs, as a share of its picture's height
constexpr float kBetweenCards = 0.12f;

constexpr float kHangSeconds = 1.5f, kInflateSeconds = 0.35f, kFadeSeconds = 0.6f;
constexpr float kFlight = 1100, kFlightSeconds = 1.6f;
constexpr Color kBalloons[] = {COLOR_CONST::Pink, COLOR_CONST::Yellow, COLOR_CONST::Blue,
                               Color::FromBytes(0x35, 0xc4, 0x6a),
                               Color::FromBytes(0xff, 0x9f, 0x43)};

}  // namespace

void Garland::Describe(Fields& fields) {
  fields("Row", Row)("String", String)("Room", Room)("delay", delay)("flies", flies);
}

void Garland::Hang(const std::vector<Learnt>& learnt) {
  Refs<SceneObject> cards;
  for (const Learnt& one : learnt) {
    if (cards.size() == Learnt::kMost) break;
    const auto card = Instantiate("LessonModule/Parts/GarlandCard", Row);
    card->SetActive(false);
    if (!card->Get<LearntCard>()->Show(one)) {
      card->Destroy();
      continue;
    }
    cards.emplace_back(card);
  }
  // Also wakes a garland that an earlier call with nothing to show has hidden.
  object->SetActive(!cards.empty());
  if (cards.empty()) return;
  LayRow(cards);
  StartRoutine(HangOneByOne(std::move(cards)));
}

// The cards hang side by side, each from its own place on the string.
void Garland::LayRow(const Refs<SceneObject>& cards) {
  Vec2 size(-kGap, 0);
  for (const SceneObject* card : cards)
    size = {size.x + card->Size().x + kGap, std::max(size.y, card->Size().y)};
  const float room = flies ? std::min(Room.x, kOpenSky) : Room.x;
  const float height = Room.y > 0 ? Room.y : kUsualHeight;
  // Two cards of 300 by 240 make a row of 634. With a room of 1240 and no height set, the limits
  // are 1.55, 1.96 and 320 / 240 = 1.33, so height decides.
  const float scale = std::min({kLargest, room / size.x, height / size.y});
  Row->SetLocalScale(scale);

  float x = -size.x / 2;
  for (SceneObject* card : cards) {
    const float middle = x + card->Size().x / 2;
    const float drop = SagAt(Row->LocalPosition().x + middle * scale);
    // The sag is measured outside the row, but the card moves in the row's scaled space, hence the
    // division.
    card->SetLocalPosition({middle, -drop / scale, 0});
    x += card->Size().x + kGap;
  }
}

// How far below its ends the string hangs there.
float Garland::SagAt(float x) const {
  if (!String) return 0;
  const Vec2 size = String->object->Size();
  const float share = x / size.x + 0.5f;
  // A parabola that is 0 at both ends and deepest in the middle. For a picture 40 high it gives 28
  // there and 21 a quarter of the way along. Beyond the ends it would turn negative and lift a
  // card.
  return 4 * kSag * size.y * share * (1 - share);
}

Routine Garland::HangOneByOne(Refs<SceneObject> cards) {
  String->object->SetActive(false);
  co_await Seconds(delay);
  String->object->SetActive(true);
  for (SceneObject* card : cards) {
    card->SetActive(true);
    co_await Seconds(kBetweenCards);
  }
  if (flies) co_await FlyAway(std::move(cards));
}

Routine Garland::FlyAway(Refs<SceneObject> cards) {
  co_await Seconds(kHangSeconds);
  for (size_t i = 0; i < cards.size(); ++i) {
    const auto balloon = cards[i]->Find("Balloon");
    // The colours repeat after the fifth card.
    balloon->Get<Image>()->color = kBalloons[i % std::size(kBalloons)];
    balloon->SetActive(true);
  }
  co_await Seconds(kInflateSeconds);
  Tween::Fade(String, 0, kFadeSeconds).With(Ease::Linear);
  for (SceneObject* card : cards) {
    // Divided by the row's scale, so that large and small cards rise equally far: at scale 1.1 the
    // local way is 1000.
    const Vec3 sky = card->LocalPosition() + Vec3(0, kFlight / Row->LocalScale().y, 0);
    Tween::MoveLocal(card, sky, kFlightSeconds).With(Ease::InQuad);
    co_await Seconds(kBetweenCards);
  }
}

}  // namespace nimbra
