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

}  // namespace

void VideoSlider::Describe(Fields& fields) { fields("CanSeek", CanSeek); }

void VideoSlider::OnCreate() {
  VideoTimeSlider = object->Get<Slider>();
  panel_ = object->FindAbove<VideoPlayerPanel>();
}

void VideoSlider::OnUpdate() {
  if (held_) {
    panel_->SetHideTime();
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
  UpdateVideo();
}

void VideoSlider::UpdateVideo() {
  VideoPlayer& player = *panel_->player;
  if (!seek_.Ended() || !player.IsPrepared()) return;
  const int target = static_cast<int>(VideoTimeSlider->Value() * player.FrameCount());
  const int latest = std::max(player.FrameCount() - kLastFrames, 0);
  if (target >= latest) panel_->Log("Drag to the end!");
  seek_ = player.SetFrame(std::min(target, latest));
  soughtAt_ = Now().time;
}

// The panel runs the rest, for the slider may be hidden by now.
void VideoSlider::Release() {
  if (std::exchange(held_, false) && panel_) panel_->StartRoutine(ResumeVideo());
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
