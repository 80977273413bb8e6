/*
 * Asks for each available word by its picture: the wrap opens, the teacher puts the question, the
 * child's answer is scored, and the score leads to praise or to correction. Story drives this
 * through Ask, Listen and Linger, while CurrentWord tells the helpers which word is meant. Linger
 * closes the wrap between two words, so that the picture changes underneath it, and Story closes
 * it after the last. Alphabet lessons show a still during the question and keep the animation
 * until the answer has been given.
 */
#include "nimbra/modules/vocabulary/words/WhatIsThisModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/motion/Animator.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/EvalRecordUtil.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/AfterRule.h"
#include "nimbra/lesson/parts/CurtainCall.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/camera/StickerManager.h"

namespace nimbra {
namespace {

constexpr int kStarsIfRight = 3;
constexpr int kStarsForTrying = 1;
constexpr float kWrapSeconds = 0.4f;

}  // namespace

void WhatIsThisModule::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("WordImage", WordImage)("WordText", WordText)("CorrectImage", CorrectImage);
  fields("Wrapping", Wrapping);
  fields("turnShowTime", turnShowTime)("lookTime", lookTime);
}

void WhatIsThisModule::OnInit() {
  LessonModule::OnInit();
  LoadAvailablePagesRangeUnSort();
  AllIndexList = AvailableWords();
  Require(1, "word", AllIndexList.size());
  // Three stars a word: five words make a total of 15.
  TotalStar = LessonContent().GetWordsCount() * kStarsIfRight;
  isAlphabet_ = DataTransTool::IsAlphabet(*LessonData);
  WordImage->sounds = isAlphabet_;
  WaitWhileAway();
}

// The card slides in with the first word on it.
void WhatIsThisModule::OnStartSentenceFinish() {
  // With no words there is nothing to show, and front() on an empty list would be undefined.
  if (AllIndexList.empty()) return NextStep();
  Show(AllIndexList.front());
  LessonModule::OnStartSentenceFinish();
}

Routine WhatIsThisModule::ZibboSpeak() {
  const std::string clip = isAlphabet_ ? "MonsterSound/SayItAlphabet" : "MonsterSound/SayIt";
  Print("whatisthisModule：ZibboSpeak：{0}", clip);
  AudioManager::S().PlayZibboAudio(clip, 0);
  co_await Seconds(0.5);
}

Routine WhatIsThisModule::Story() {
  for (size_t i = 0; i < AllIndexList.size(); ++i) {
    // OnStartSentenceFinish has already shown the first word.
    if (i > 0) Show(AllIndexList[i]);
    Wrapping->Play("Open");
    co_await Round(Ask());
    co_await Linger(i + 1 < AllIndexList.size());
  }
  WrapUp();
  StickerManager::S().ShowCrown();
}

void WhatIsThisModule::Show(int word) {
  CurrentWord = word;
  isAlphabet_ ? WordImage->ShowStill(word) : WordImage->Show(word);
  WordImage->Loop();
  WordText->SetText(NameOf(word));
  CorrectImage->alpha = 0;
  ReportWord(word);
}

Routine WhatIsThisModule::Ask() {
  // This rule covers the question and the listening; Praise and Correct then put their own in its
  // place.
  IfAway({.onReturn = [this] { return AfterRule(this, Listen()); }});
  const Turn question = SetTeacherAnimoji("command_sentence");
  // Listening begins WORD_VAD_START_TIME before the question ends, so that an early answer is
  // still caught.
  co_await Seconds(question.seconds - Const::S().WORD_VAD_START_TIME);
  co_await Listen();
}

Routine WhatIsThisModule::Listen() {
  const std::string word = Trim(ToLower(LessonContent().GetLessonWordForASR(CurrentWord)));
  const std::string file = Format("{0}SayIt_{1}", LessonRoom::S().CurrentPrefix, CurrentWord);
  const float score = co_await Evaluate(word, Filmed(AnswerFolder(), file));
  // A score equal to RIGHT_SCORE counts as right.
  co_await (score >= Const::S().RIGHT_SCORE ? Praise(score) : Correct(score));
}

Routine WhatIsThisModule::Praise(float score) {
  IfAway({.goesOn = true});
  LessonStars::S().FlyStar(kStarsIfRight);
  Tween::Fade(CorrectImage, 1, turnShowTime).With(Ease::Linear);
  const Turn praise = ReactAndReport(score);
  // Timed to end when the wrap starts to close after Linger's default pause: with 2 seconds of
  // praise, 2 + 1.5 - 0.4 = 3.1 seconds.
  CurtainCall::Of(*WordImage, praise.seconds + lookTime - kWrapSeconds, WordText);
  co_await praise;
}

Routine WhatIsThisModule::Correct(float score) {
  IfAway({.onReturn = [this] { return Ask(); }});
  co_await ReactAndReport(score);
  // The answer has been dealt with, so a return from here on no longer repeats the question.
  IfAway({});
  co_await SetTeacherAnimoji("feedback_command");
  LessonStars::S().FlyStar(kStarsForTrying);
  co_await SayWord(CurrentWord);
}

// The host makes a dubbing video of every answer.
Turn WhatIsThisModule::ReactAndReport(float score) {
  // Handed back unawaited, because Praise needs its length to time the curtain call before waiting
  // for it.
  const Turn reaction = React();
  UserDataManager& learner = UserDataManager::S();
  learner.VideoGenerate(learner.SavePath() + "/" + AnswerFolder(),
                        LessonContent().GetWordID(CurrentWord),
                        LessonContent().GetLessonWordCartoonPicUrl(CurrentWord),
                        NameOf(CurrentWord), score, LessonContent().GetDubberID(CurrentWord));
  EvalRecordUtil::SendRecord(NameOf(CurrentWord), 0, 0, score);
  return reaction;
}

Routine WhatIsThisModule::Linger(bool moreToCome) {
  if (isAlphabet_) WordImage->Show(CurrentWord);
  const bool plays = isAlphabet_ && WordImage->IsAnimated();
  const float seconds = plays ? WordImage->Animation->Duration() : lookTime;
  // Closing starts 0.4 seconds before the pause is over, at 1.1 of 1.5 seconds by default, so that
  // the wrap covers the card when Story shows the next word. After the last word Story calls
  // WrapUp itself.
  if (moreToCome) Delay(seconds - kWrapSeconds, [this] { WrapUp(); });
  if (plays) {
    co_await WordImage->Play();
  } else {
    co_await Seconds(lookTime);
  }
}

void WhatIsThisModule::WrapUp() {
  Wrapping->Play("Close");
  Tween::Fade(CorrectImage, 0, turnShowTime);
}

std::string WhatIsThisModule::AnswerFolder() const {
  return Format("{0}Word_{1}_SayIt/", GetModuleSaveFolder(), CurrentWord);
}

}  // namespace nimbra
