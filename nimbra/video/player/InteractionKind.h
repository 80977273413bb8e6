#pragma once

#include <string>

#include "nimbra/Engine.h"
#include "nimbra/video/player/InteractiveVideo.h"

namespace engine {
class AudioClip;
class Image;
}  // namespace engine

namespace nimbra {

class LevelBars;

// What a point shows. One object serves all points of its kind, and is hidden between them.
class InteractionKind : public Component {
 public:
  void Describe(Fields& fields) override;

  const std::string subject;  // the name of the points that it serves
  Ref<InteractiveVideo> video;

  void Show(const TimedPoint& point);
  // When the film has ended below it: whether the child is still to be heard, and the end of what
  // is open.
  virtual bool Listens() const { return false; }
  virtual void FilmHasEnded() {}
  // Another point is about to be shown, perhaps by this very kind.
  virtual void MakeWay(const TimedPoint& /*next*/) {}

 protected:
  explicit InteractionKind(std::string subject) : subject(std::move(subject)) {}

  // What was still under way for an earlier point has been stopped.
  virtual void BeginInteraction(const TimedPoint& point) = 0;
  void OnDisable() override;

  // Of its own point, also when the next one is under way.
  void FlyStar(int count) { video->FlyStar(count, *point_); }
  void FinishInteraction() { video->FinishInteraction(*point_); }

  void RunCountDown(float seconds);
  void GoOnCountingDown(float seconds);
  void HoldCountDown();
  void HideCountDown();

  // These take the cached file, or else fetch it.
  static Routine GetImage(Ref<Image> image, std::string url);  // empty without one
  static Routine Fetch(std::string url);
  Wait PlayClip(std::shared_ptr<AudioClip> clip);

  // Opens the microphone, and shows it until the child's turn is over.
  void BeginRecord(const std::string& text, std::function<void(float score)> onScore,
                   float stopTime = 6);
  void HideMicrophone();

 private:
  Routine WatchOver();

  const TimedPoint* point_ = nullptr;  // the video's
  Ref<SceneObject> CountDownBar, CountDownFill;
  // Only a kind that listens has these.
  Ref<SceneObject> MicObject;
  Ref<LevelBars> SoundDots;
};

}  // namespace nimbra
