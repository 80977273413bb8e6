#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Decoration.h"
#include "nimbra/Engine.h"

namespace engine {
class CanvasGroup;
class Text;
class VideoPlayer;
}  // namespace engine

namespace nimbra {

class VideoInteractionPoint;

// What tells the bars apart.
struct BarRules {
  const char* logPrefix = "";
  float hideTime = 3;  // seconds after the last use
  bool fades = false;
  const char* marker = "";  // its screen
  float track = 0;          // the slider's length, in the markers' units
  bool isPlain = false;     // its slider pauses without changing the buttons
};

// A video's controls. Its own object stays shown; `Bar` comes and goes.
class VideoPlayerPanel : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<VideoPlayer> player;
  BarRules rules;
  std::function<bool()> mayPlay = [] { return true; };
  Event<> sought;  // the slider has moved the video

  void Log(const std::string& text) const;

  // --- Coming and going ---

  void Show();
  void Toggle();  // refused while it fades
  void Hide();
  void SetHideTime() { _hideTime = rules.hideTime; }
  bool IsShown() const;

  // --- The controls ---

  void PauseVideo();
  void ResumeVideo();  // unless `mayPlay` refuses
  void ShowPlaying(bool playing);
  void DisplaySubtitle(bool display);
  void CheckSrt(const std::string& srtUrl);  // without subtitles their buttons go
  void LockControl(bool isLock);
  bool IsLockControl = false;

  // --- The time line, once the video is prepared ---

  float GetCurrentTime() const;
  float GetVideoLength() const;
  std::string GetCurrentTimeText() const;  // "01:05"
  std::string GetVideoLengthText() const;
  void ShowLength();
  void InitInteractionPoint(float seconds);
  Refs<VideoInteractionPoint> VideoInteractionPoints;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Fade();
  void LiftSubtitle();

  Ref<CanvasGroup> Bar;
  Ref<SceneObject> PauseObject, PlayObject, InteractionPointGroup;
  Ref<Text> VideoTimeText, VideoLengthText;
  // Only a bar with subtitles and a lock has these.
  Ref<SceneObject> Subtitle;
  Decoration<SceneObject> SubtitleOnButton, SubtitleOffButton;
  Decoration<SceneObject> LockButton, UnLockButton, BackButton, ControlBarObject, LockedTimeSlider;

  float _hideTime = 0;
  float alphaSpeed = 0;    // a frame; 0 unless it fades
  float subtitleLift = 0;  // while the whole bar is shown, which may lie where it is at rest
  Vec3 subtitleRest_{0};
};

}  // namespace nimbra
