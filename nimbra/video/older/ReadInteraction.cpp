/*
 * Plays a model, records the child and judges the score. HintFinish waits for the model, then
 * starts the countdown and the recording, whose callback starts OnRequestReturn to report the
 * result and give the stars. The sentence variant changes only where the text comes from, which
 * model is played and how the result is sent.
 */
#include "nimbra/video/older/ReadInteraction.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/draw/Image.h"
#include "engine/media/AudioSource.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Const.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/video/older/VideoClassUrlManager.h"

namespace nimbra {

void ReadInteraction::Describe(Fields& fields) {
  VideoInteractionBase::Describe(fields);
  fields("WordText", WordText)("WordImage", Optional(WordImage))("CheckAnimation", CheckAnimation);
  fields("GoodSound", GoodSound)("ScoreText", ScoreText)("PerfectImage", PerfectImage);
  fields("GoodImage", GoodImage)("BadImage", BadImage);
}

bool ReadInteraction::Init() {
  CheckAnimation->object->SetActive(false);
  for (SceneObject* mark : Refs<SceneObject>{ScoreText, PerfectImage, GoodImage, BadImage})
    mark->SetActive(false);
  WordText->SetText(TextToRead());
  if (WordImage) ShowPicture(WordImage, TextToRead());
  // False also for a sentence point without ids; PlayModel relies on there being a first one.
  return !TextToRead().empty();
}

Routine ReadInteraction::HintFinish() {
  // Awaited, so that the model isn't recorded along with the child and takes nothing from her six
  // seconds.
  co_await PlayModel();
  RunCountDown(6);
  StartTime = UserDataManager::TimeStamp();
  BeginRecord(TextToRead(), [this](float score) { StartRoutine(OnRequestReturn(score)); });
}

Routine ReadInteraction::OnRequestReturn(float score) {
  HideMicrophone();
  HideCountDown();
  // A score equal to RIGHT_SCORE passes. Below it, an empty text is reported as heard.
  const bool right = score >= Const::S().RIGHT_SCORE;
  Report(right ? TextToRead() : "");
  React(*CheckAnimation, right ? "Yes" : "timeup");
  if (right) ShareFeeling(true);
  // Play gives the seconds to wait, so the praise has ended before the point's finish is set.
  if (right) co_await Seconds(GoodSound[RandomInt(0, 99) < 50 ? 0 : 1]->Play());
  FinishAfter(2);
  FlyStar(right ? 3 : 2);
  if (right) video->PlayEffect();
}

void ReadInteraction::Report(const std::string& heard) const {
  UserDataManager::S().SendReadSubject(heard, TextToRead(), StartTime);
}

std::string ReadSentenceInteraction::TextToRead() const {
  const std::vector<std::string>& ids = interactionInfo->InteractionSentences;
  // The entry holds ids, not texts, and only the first is used.
  return ids.empty() ? "" : VideoClassUrlManager::S().GetSentenceText(ids[0]);
}

void ReadSentenceInteraction::Report(const std::string& heard) const {
  UserDataManager::S().SendReadSentenceSubject(heard, TextToRead(), StartTime);
}

}  // namespace nimbra
