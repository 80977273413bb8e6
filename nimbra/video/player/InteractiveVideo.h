#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "nimbra/Engine.h"
#include "nimbra/video/player/TimedPoint.h"
#include "nimbra/video/player/VideoRules.h"

namespace engine {
class AudioSource;
class RawImage;
}  // namespace engine

namespace nimbra {

class InteractionKind;
class VideoStars;

// Plays a video and shows each of its points when the playing video crosses the point's time.
// Who derives from it says how it begins and ends.
class InteractiveVideo : public Component {
 public:
  enum class State { Loading, Playing, Ended };

  void Describe(Fields& fields) override;

  const VideoRules& rules;
  Ref<VideoPlayer> ClassVideoPlayer;
  Ref<VideoPlayerPanel> VideoControlPanel;
  Ref<AudioSource> ClassAudioSource;  // the kinds' voice
  Ref<RawImage> videoRender;
  Ref<VideoStars> Stars;

  State CurrentState() const { return state_; }
  void Log(const std::string& text) const { VideoControlPanel->Log(text); }
  void Play();   // unless something stands in its way
  void Close();  // nothing of it is heard or asked any more

  // --- Points ---

  std::vector<std::shared_ptr<TimedPoint>> ClassInteractions;
  int CurrentModule = 0;  // the point that fired last
  double FilmRate = 0;    // frames a second, also of a film that has broken off

  bool InteractionIsShowing() const;
  bool EveryPointHasStars() const;
  void FinishInteraction(const TimedPoint& point);  // reports its end and ticks its marker
  void UpdateLastVideoTime();

  // --- Stars ---

  int _getStars = 0;

  void FlyStar(int count, const TimedPoint& of);  // reports each award, and counts a point's first
  void RestoreStars(int point, int count);
  void PlayEffect();

  // --- Buttons ---

  virtual void ShowControlPanel();
  void HideControlPanel() const { VideoControlPanel->Hide(); }
  void VideoSpeedUp();
  // No host message is tied to this yet: "0" is offline, "1" online.
  void NetworkStatusChange(const std::string& message);
  void RetryNetwork();

 protected:
  explicit InteractiveVideo(const VideoRules& rules) : rules(rules) {}

  void OnCreate() override;
  void OnLateUpdate() override;

  void SetPoints(std::vector<std::shared_ptr<TimedPoint>> points);
  void Prepare(const std::string& url);
  void BeginVideoClass();
  void HideInteractions();
  void SetState(State state) { state_ = state; }

  virtual void PrepareCompleted() = 0;  // once
  virtual void EndReached() = 0;        // never after an error
  virtual void BrokenOff() {}           // the film has failed, but its position is still known
  virtual bool MayPlay() const = 0;
  virtual void PointReached() {}  // before it is reported and shown
  virtual void FinishCurrentInteraction(const std::string& point);  // as the host knows it
  bool FireCrossed(double until);  // the first of the points that the film has come to since
  virtual void CountStars(int /*count*/) { ShowTotal(); }

  Refs<InteractionKind> VideoInteraction;
  Ref<SceneObject> LoadingObject;

 private:
  void Fire(int index);
  void ShowInteraction(const TimedPoint& point);
  int IndexOf(const TimedPoint& point) const;
  std::string EndName(const TimedPoint& point, int index) const;
  void ShowTotal();
  void ClassVideoPlayer_errorReceived(const std::string& message);

  Ref<SceneObject> ControlButton, LoadingImage, OfflineObject;
  Ref<SceneObject> VideoControlObject;  // the seeking, which a stream is spared
  Ref<Text> DebugSpeedText;

  State state_ = State::Loading;
  double lastVideoTime = 0;
  std::set<int> firedSince_;  // then
  bool networkError = false;
};

}  // namespace nimbra
