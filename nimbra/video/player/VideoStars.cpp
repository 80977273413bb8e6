/*
 * Shows the star total and lets stars fly to it. Fly clears away an earlier flight through Keep
 * and starts the Flight routine, which hides the counter at its end. FlyStarPositon holds the
 * stars' home places by index, and HideFlyStar puts them back there.
 */
#include "nimbra/video/player/VideoStars.h"

#include "engine/core/Fields.h"
#include "engine/media/AudioSource.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"

namespace nimbra {

void VideoStars::Describe(Fields& fields) {
  fields("StarObject", StarObject)("StarTransform", StarTransform)("StarText", StarText);
  fields("StarAudioSource", StarAudioSource)("FlyStarObject", FlyStarObject);
}

void VideoStars::OnCreate() {
  for (const SceneObject* star : FlyStarObject) FlyStarPositon.push_back(star->LocalPosition());
}

void VideoStars::SetTotal(int64_t total) { StarText->SetText(std::to_string(total)); }

void VideoStars::Fly(int count) {
  Keep(true);
  // Asked for 8 stars with 5 star objects, it lets 5 fly.
  flight_ = StartRoutine(Flight(std::min<int>(count, FlyStarObject.size())));
}

void VideoStars::Keep(bool shown) {
  // A flight left running would later hide the counter that is to stay.
  flight_.Stop();
  HideFlyStar();
  StarObject->SetActive(shown);
}

Routine VideoStars::Flight(int count) {
  for (int i = 0; i < count; ++i) {
    FlyStarObject[i]->SetActive(true);
    Tween::Move(FlyStarObject[i], StarTransform->Position(), 0.7f)
        .With(Ease::Linear)
        .After(0.1f * i);
  }
  StarAudioSource->Play();
  // Star i lands after 0.1 * i + 0.7 seconds, so the sixth arrives just at 1.2.
  co_await Seconds(1.2);
  HideFlyStar();
  co_await Seconds(2);
  HideStarObject();
}

void VideoStars::HideFlyStar() {
  for (size_t i = 0; i < FlyStarObject.size(); ++i) {
    // A move still under way would carry the star off again after its reset.
    Tween::KillAll(FlyStarObject[i], Tween::Property::Position);
    FlyStarObject[i]->SetActive(false);
    FlyStarObject[i]->SetLocalPosition(FlyStarPositon[i]);
  }
}

}  // namespace nimbra
