/*
 * Runs one page at a time from InitJsonData, which picks one of two ways. A page with a position
 * gets a blinking finger and a running clock, and either a near tap or the clock ends it through
 * ActionEnter and HideAction. Any other page loads its word cards, and a near tap leads to
 * ShowCard, after which taps go on counting. _canShowCard gates the taps and _noActionBegin the
 * clock.
 */
#include "nimbra/modules/reading/listen/PointerCoordinateCover.h"

#include "engine/core/Fields.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/book/PageFinger.h"
#include "nimbra/lesson/book/PageWords.h"
#include "nimbra/lesson/content/ContentRules.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

constexpr float kNoActionTime = 3;
// The square root is about 224 units. FindHit compares with >=, so a tap at exactly this distance
// misses.
constexpr float kClickDistance = 50000;  // squared, in page units

// The first of the nearest, if it is near enough.
std::optional<size_t> FindHit(const std::vector<Vec2>& places, Vec2 tap) {
  std::optional<size_t> hit;
  float best = kClickDistance;
  for (size_t i = 0; i < places.size(); ++i) {
    const float distance = glm::dot(places[i] - tap, places[i] - tap);
    if (distance >= best) continue;
    best = distance;
    hit = i;
  }
  return hit;
}

}  // namespace

void PointerCoordinateCover::Describe(Fields& fields) {
  fields("Finger", Finger)("Spot", Spot)("card", _card);
}

void PointerCoordinateCover::InitJsonData(int CurrentPage) {
  point_.reset();
  _cardList.clear();
  const Lecture::BookPage* page = LessonContent().FindPage(CurrentPage);
  // A page that is not found still starts the clock, so HideAction(false) follows and the lesson
  // is not left waiting for a cover.
  if (!page) return StartTimeOut();

  if (!page->position().empty()) {
    point_ = ContentRules::ParsePoint(page->position()).value_or(Vec2(0));
    Finger->object->SetLocalPosition(PlaceOnPage(*object, *point_ / kPageUnits));
    Finger->Blink();
    StartTimeOut();
  } else {
    _cardList = ReadWordCards(CurrentPage);
    if (_cardList.empty()) return;
  }
  _canShowCard = true;
  _noActionTime = 0;
}

void PointerCoordinateCover::HId() {
  _canShowCard = _noActionBegin = false;
  _card->object->SetActive(false);
  Finger->Hide();
}

void PointerCoordinateCover::OnUpdate() {
  if (_noActionBegin && (_noActionTime += Now().delta) > kNoActionTime) ActionEnter(false);
}

void PointerCoordinateCover::OnPointerDown(PointerEvent& event) {
  Print("点击触发");
  if (const std::optional<Vec2> point = event.LocalPoint(*object))
    OnPageClick(SharesOfPage(*object, *point));
}

void PointerCoordinateCover::OnPageClick(Vec2 shares) {
  if (!_canShowCard) return;
  std::vector<Vec2> places;
  if (point_) places.push_back(*point_);
  for (const WordCard& word : _cardList) places.push_back(word.Position);

  // Only one source fills the list, because InitJsonData clears the cards before it sets a point.
  // Without a point, the index found here is therefore also the index in _cardList.
  const std::optional<size_t> hit = FindHit(places, glm::trunc(shares * kPageUnits));
  if (!hit) return;
  Print("坐标位置存在{0}", *hit);
  point_ ? ActionEnter(true) : ShowCard(_cardList[*hit]);
}

// The flags are cleared before HideAction runs, so a handler that starts the next page keeps the
// flags it sets there.
void PointerCoordinateCover::ActionEnter(bool Click) {
  Print(Click ? "点击进入" : "时间触发进入");
  _canShowCard = _noActionBegin = false;
  Finger->Hide();
  HideAction(Click);
}

void PointerCoordinateCover::ShowCard(const WordCard& word) {
  _noActionTime = 0;
  _card->object->SetLocalPosition(PlaceOnPage(*object, word.Position / kPageUnits));
  _card->SetWord(word.Word, word.Illustration);
  _card->object->SetActive(true);
  if (lesson) lesson->SetTeacherAnimoji(word.FaceTracking, word.Audio);
}

void PointerCoordinateCover::ListAnswers(Answers& answers) const {
  if (_canShowCard && point_) answers.Tap(Spot);
}

}  // namespace nimbra
