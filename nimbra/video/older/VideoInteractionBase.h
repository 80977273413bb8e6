#pragma once

#include <string>

#include "nimbra/course/Answers.h"
#include "nimbra/video/older/InteractionInfo.h"
#include "nimbra/video/player/InteractionKind.h"

namespace engine {
class RawImage;
class SkeletonView;
}  // namespace engine

namespace nimbra {

// An exercise: the mascot comes and gives the hint, the child has her turn, and a while after the
// result the video goes on.
class VideoInteractionBase : public InteractionKind, public AsksChild {
 public:
  void Describe(Fields& fields) override;
  void ListAnswers(Answers&) const override {}

 protected:
  using InteractionKind::InteractionKind;

  // Sets the turn up, unseen. False if the point lacks what the exercise needs.
  virtual bool Init() = 0;
  virtual Routine HintFinish() = 0;  // the child's turn

  // Shows the time bar until `answered` holds or the time is up.
  Wait CountDown(float seconds, std::function<bool()> answered);
  void FinishAfter(float seconds);  // of several calls the earliest counts
  static void React(SkeletonView& view, const char* animation);
  void ShareFeeling(bool right);  // the mascot with the child, and the owl its joy

  Routine PlayWordAudio(std::string word);
  Routine PlaySentenceAudio(std::string id);
  static std::string PictureOf(const std::string& word);  // its address
  void ShowPicture(Image* image, const std::string& word);

  const std::vector<std::string>& Words() const { return interactionInfo->InteractionWords; }

  const InteractionInfo* interactionInfo = nullptr;  // the video's
  int64_t StartTime = 0;                             // a time stamp for the reports

 private:
  void BeginInteraction(const TimedPoint& point) final;
  Routine Story();
  Routine PlayHint();

  Ref<SkeletonView> BeginAnimation, Owl;
  Ref<SceneObject> IconObject;
  Ref<SceneObject> HintSign;  // stands beside the mascot while he gives the hint
  Ref<RawImage> LastPicture;  // … and in it, where the film has stopped
  Ref<SceneObject> Content;   // what the turn shows
  Ref<SceneObject> Corner;    // where the mascot makes room for it
};

}  // namespace nimbra
