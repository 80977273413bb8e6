/*
 * Offers two cards, one for each lane, and takes one choice between them. Rise clears the last
 * choice, Open lets taps in, and the first tap runs Choose, which ends with OnChoice.
 */
#include "nimbra/props/track/LaneButtons.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr Lane kLanes[] = {Lane::Left, Lane::Right};
constexpr Vec2 kBelow{0, -540};

}  // namespace

void LaneButtons::Describe(Fields& fields) { fields("Cards", Cards); }

void LaneButtons::OnCreate() {
  for (const Lane lane : kLanes) (*this)[lane].Tapped.Add(this, [this, lane] { Choose(lane); });
}

void LaneButtons::DrawRightLane(bool hasWrong) {
  RightLane = kLanes[RandomInt(0, 2)];
  Right().object->SetActive(true);
  Wrong().object->SetActive(hasWrong);
}

Tween LaneButtons::Rise() {
  choice_.reset();
  for (TrackCard* card : Cards) {
    card->Unmark();
    card->object->SetLocalScale(RestScale);
  }
  object->SetActive(true);
  // With From, the tween starts 540 units lower and ends where the object stands now.
  return Tween::MoveAnchored(object, object->AnchoredPosition() + kBelow, 1)
      .From()
      .With(Ease::OutElastic);
}

void LaneButtons::Open() {
  for (TrackCard* card : Cards) card->CanClick = true;
}

// The choice is stored and both cards stop taking clicks before OnChoice runs, so a listener can
// read the choice at once. Both cards are marked, so a wrong tap also shows the right one.
void LaneButtons::Choose(Lane lane) {
  choice_ = lane;
  for (const Lane one : kLanes) {
    (*this)[one].CanClick = false;
    (*this)[one].Mark(one == RightLane);
  }
  (*this)[lane].object->SetLocalScale(TappedScale);
  AudioManager::S().PlayAudioClip("ZiboRun_GameSound/BT01", 0.2f);
  OnChoice();
}

void LaneButtons::ListAnswers(Answers& answers) const {
  for (const Lane lane : kLanes)
    if ((*this)[lane].CanClick) answers.Tap((*this)[lane].object, lane == RightLane);
}

}  // namespace nimbra
