#include "nimbra/video/controls/VideoSlider.h"

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"
#include "engine/ui/Slider.h"
#include "nimbra/video/controls/VideoPlayerPanel.h"
#include "nimbra/video/controls/VideoTime.h"

namespace nimbra {
namespace {

constexpr int kLastFrames = 5;  // the end is reached only by playing these
constexpr double kLongestSeek = 5;
constexpr float kWobble = 0.01f;  // of the slider's length

}  // namespace

void VideoSlider::Describe(Fields& fields) { fields("CanSeek", CanSeek); }

void VideoSlider::OnCreate() {
  VideoTimeSlider = object->Get<Slider>();
  panel_ = object->FindAbove<VideoPlayerPanel>();
}

void VideoSlider::OnUpdate() {
  if (held_) {
    panel_->SetHideTime();
    if (seek_.Ended() && FingerHasMovedOn()) UpdateVideo();
  } else if (seek_.Ended()) {
    Follow();
  }
}

void VideoSlider::Follow() {
  const VideoPlayer& player = *panel_->player;
  VideoTimeSlider->SetValue(VideoTime::ShareOf(player, VideoTime::Current(player)));
}

void VideoSlider::OnPointerDown(PointerEvent&) {
  held_ = true;
  if (panel_->rules.isPlain) {
    panel_->Log("OnPointerDown");
    panel_->player->Pause();
  } else {
    panel_->PauseVideo();
  }
  if (seek_.Ended()) UpdateVideo();
}

// Taps that are repeated while the film is on its way would have it begin anew each time, and a
// thumb that rests on the bar while the film plays would have it ask its questions again.
bool VideoSlider::FingerHasMovedOn(bool isTap) const {
  const bool mayWobble = isTap || panel_->player->IsPlaying();
  return std::abs(VideoTimeSlider->Value() - soughtValue_) > (mayWobble ? kWobble : 0);
}

void VideoSlider::UpdateVideo() {
  VideoPlayer& player = *panel_->player;
  if (!player.IsPrepared()) return;
  const int target = static_cast<int>(VideoTimeSlider->Value() * player.FrameCount());
  const int latest = std::max(player.FrameCount() - kLastFrames, 0);
  if (target >= latest) panel_->Log("Drag to the end!");
  seek_ = player.SetFrame(std::min(target, latest));
  soughtValue_ = VideoTimeSlider->Value();
  soughtAt_ = Now().time;
}

// Also when the bar closes under the finger: the panel runs the rest, for the slider may be hidden.
void VideoSlider::Release(bool isTap) {
  if (!std::exchange(held_, false) || !panel_) return;
  if (panel_->player && VideoTimeSlider && FingerHasMovedOn(isTap)) UpdateVideo();
  panel_->StartRoutine(ResumeVideo());
}

Routine VideoSlider::ResumeVideo() {
  if (panel_->rules.isPlain) panel_->Log("OnPointerUp");
  co_await UntilOrAfter(soughtAt_ + kLongestSeek - Now().time, [this] { return seek_.Ended(); });
  co_await Until([] { return Now().scale != 0; });
  seek_ = {};
  if (held_ || !panel_->mayPlay()) co_return;
  panel_->ResumeVideo();
  panel_->sought();
}

}  // namespace nimbra
