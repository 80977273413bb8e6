/*
 * Runs a video's control bar: its coming and going, the play, subtitle and lock buttons, the time
 * texts and the question markers. `Show` and `Toggle` only set `alphaSpeed`, and `OnUpdate`
 * carries the fade on frame by frame until `Fade` ends it. Most controls restart the hide timer,
 * which `OnUpdate` counts down and which closes the bar through `Toggle`.
 */
#include "nimbra/video/controls/VideoPlayerPanel.h"

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/video/controls/VideoInteractionPoint.h"
#include "nimbra/video/controls/VideoTime.h"

namespace nimbra {
namespace {

// Both speeds are added to alpha once a frame, whatever the frame rate: fading in from 0 takes
// seven frames, fading out about ten.
constexpr float kFadeIn = 0.15f;
constexpr float kFadeOut = -0.1f;
constexpr float kTrackStart = 10;

}  // namespace

void VideoPlayerPanel::Describe(Fields& fields) {
  fields("player", player)("Bar", Bar)("PauseObject", PauseObject)("PlayObject", PlayObject);
  fields("VideoTimeText", VideoTimeText)("VideoLengthText", VideoLengthText);
  fields("InteractionPointGroup", InteractionPointGroup)("Subtitle", Optional(Subtitle));
  fields("subtitleLift", subtitleLift);
  fields("SubtitleOnButton", SubtitleOnButton)("SubtitleOffButton", SubtitleOffButton);
  fields("LockButton", LockButton)("UnLockButton", UnLockButton)("BackButton", BackButton);
  fields("ControlBarObject", ControlBarObject)("LockedTimeSlider", LockedTimeSlider);
  // The second of each pair is its name on the bar of a plain video.
  for (const char* name : {"PauseVideo", "OnPauseClick"})
    fields.Operation(name, [this] { PauseVideo(); });
  // Both names lead to the same method, so either kind of bar gets the `mayPlay` check.
  for (const char* name : {"ResumeVideo", "OnPlayClick"})
    fields.Operation(name, [this] { ResumeVideo(); });
  for (const char* name : {"SetHideTime", "ResetHideTime"})
    fields.Operation(name, [this] { SetHideTime(); });
  fields.Operation("Show", [this] { Show(); });
  fields.Operation<bool>("DisplaySubtitle", [this](bool display) { DisplaySubtitle(display); });
  fields.Operation<bool>("LockControl", [this](bool isLock) { LockControl(isLock); });
}

void VideoPlayerPanel::Log(const std::string& text) const {
  Print("{0}   {1}", rules.logPrefix, text);
}

// --- Coming and going ---

bool VideoPlayerPanel::IsShown() const { return Bar->object->IsActive(); }

void VideoPlayerPanel::Show() {
  Bar->alpha = rules.fades ? 0 : 1;
  alphaSpeed = rules.fades ? kFadeIn : 0;
  Bar->object->SetActive(true);
  SetHideTime();
}

// A tap during a fade is dropped. With fades, closing only starts here: the bar stays active until
// `Fade` reaches 0 and calls `Hide`.
void VideoPlayerPanel::Toggle() {
  if (alphaSpeed != 0) return;
  if (!IsShown()) return Show();
  if (!rules.fades) return Hide();
  alphaSpeed = kFadeOut;
}

void VideoPlayerPanel::Hide() {
  alphaSpeed = 0;
  Bar->object->SetActive(false);
}

void VideoPlayerPanel::OnCreate() {
  // Kept once, since `LiftSubtitle` sets the position from it every frame; adding to the current
  // position would let the subtitle climb.
  if (Subtitle) subtitleRest_ = Subtitle->LocalPosition();
}

void VideoPlayerPanel::OnUpdate() {
  // Comes before the return below, so that the subtitle sinks back to its rest after the bar has
  // gone.
  if (Subtitle) LiftSubtitle();
  if (!IsShown()) return;
  VideoTimeText->SetText(GetCurrentTimeText());
  if (alphaSpeed != 0) Fade();
  // `Fade` may have hidden the bar a moment ago in this same frame; without the second `IsShown`,
  // `Toggle` would open it again. A hide time of 0 never starts the countdown.
  if (_hideTime > 0 && (_hideTime -= Now().delta) <= 0 && IsShown()) Toggle();
}

void VideoPlayerPanel::Fade() {
  // Clamping makes the exact comparisons below reliable. A fade-in has already left 0 after its
  // first step, so alpha 0 here means that a fade-out is over.
  Bar->alpha = std::clamp(Bar->alpha + alphaSpeed, 0.0f, 1.0f);
  if (Bar->alpha == 1) alphaSpeed = 0;
  if (Bar->alpha == 0) Hide();
}

void VideoPlayerPanel::LiftSubtitle() {
  // Follows the fade: with a `subtitleLift` of 80 and alpha at 0.5 the subtitle stands 40 above
  // its rest. A locked bar lifts nothing, as `LockControl` hides `ControlBarObject`.
  const float lift = IsShown() && !IsLockControl ? Bar->alpha * subtitleLift : 0;
  Subtitle->SetLocalPosition(subtitleRest_ + Vec3(0, lift, 0));
}

// --- The controls ---

void VideoPlayerPanel::PauseVideo() {
  if (!rules.isPlain) Log("Pause Video!");
  ShowPlaying(false);
  player->Pause();
  SetHideTime();
}

void VideoPlayerPanel::ResumeVideo() {
  // A refusal leaves everything as it was: the buttons, the player and the hide timer.
  if (!mayPlay()) return;
  Log(rules.isPlain ? "ResumeVideo" : "Resume video!");
  ShowPlaying(true);
  player->Play();
  SetHideTime();
}

void VideoPlayerPanel::ShowPlaying(bool playing) {
  PauseObject->SetActive(playing);
  PlayObject->SetActive(!playing);
}

void VideoPlayerPanel::DisplaySubtitle(bool display) {
  SubtitleOnButton->SetActive(display);
  SubtitleOffButton->SetActive(!display);
  if (Subtitle) Subtitle->SetActive(display);
  SetHideTime();
}

// Only ever hides the buttons. `DisplaySubtitle` activates one of them whichever value it gets, so
// a call to it after this one brings a button back.
void VideoPlayerPanel::CheckSrt(const std::string& srtUrl) {
  if (!srtUrl.empty()) return;
  SubtitleOnButton->SetActive(false);
  SubtitleOffButton->SetActive(false);
}

void VideoPlayerPanel::LockControl(bool isLock) {
  IsLockControl = isLock;
  for (const auto* part : {&LockButton, &LockedTimeSlider}) (*part)->SetActive(isLock);
  for (const auto* part : {&UnLockButton, &BackButton, &ControlBarObject})
    (*part)->SetActive(!isLock);
  SetHideTime();
}

// --- The time line ---

float VideoPlayerPanel::GetCurrentTime() const { return VideoTime::Current(*player); }

float VideoPlayerPanel::GetVideoLength() const { return player->Length(); }

std::string VideoPlayerPanel::GetCurrentTimeText() const {
  return VideoTime::TextOf(GetCurrentTime());
}

std::string VideoPlayerPanel::GetVideoLengthText() const {
  return VideoTime::TextOf(GetVideoLength());
}

void VideoPlayerPanel::ShowLength() { VideoLengthText->SetText(GetVideoLengthText()); }

void VideoPlayerPanel::InitInteractionPoint(float seconds) {
  // The film goes on without one that can't be made.
  Ref<SceneObject> marker = Instantiate(rules.marker, InteractionPointGroup);
  // A bare object still gets its component below, so the list gains an entry for each call;
  // without a `DonePoint`, finishing it shows nothing.
  if (!marker) marker = SceneObject::Make("Marker", InteractionPointGroup);
  // With a track of 600, a question halfway through the video lies at 0.5 * 600 + 10 = 310.
  marker->SetLocalPosition(
      {VideoTime::ShareOf(*player, seconds) * rules.track + kTrackStart, 0, 0});
  VideoInteractionPoints.emplace_back(marker->GetOrAdd<VideoInteractionPoint>());
}

}  // namespace nimbra
