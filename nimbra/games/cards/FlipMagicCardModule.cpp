#include "nimbra/games/cards/FlipMagicCardModule.h"

#include <numbers>

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/CurtainCall.h"
#include "nimbra/lesson/parts/StarRule.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/props/ShowAnew.h"
#include "nimbra/props/TurningCard.h"
#include "nimbra/teacher/Classroom.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/brain/BrainExtends.h"
#include "nimbra/teacher/camera/StickerManager.h"

namespace nimbra {
namespace {

constexpr int kStarsPerWord = 3;
constexpr float kSlideSeconds = 0.5f;
constexpr float kShakeDegrees = 30;
constexpr float kHideSeconds = 0.3f;

}  // namespace

void FlipMagicCardModule::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("Cardback", Cardback)("Wordtext", Wordtext)("CartoonImage", CartoonImage);
  fields("MovedImage_GO", MovedImage_GO)("MoveEndTransform", MoveEndTransform)("Magic", Magic);
  fields("DefaultColor", DefaultColor)("Friend", Friend)("ContentGO", ContentGO);
}

void FlipMagicCardModule::OnInit() {
  LessonModule::OnInit();
  LoadAvailablePagesRange();
  AllIndexList = AvailableWords();
  Require(1, "word", AllIndexList.size());
  TotalStar = LessonContent().GetWordsCount() * kStarsPerWord;
  WaitWhileAway();
}

Routine FlipMagicCardModule::Story() {
  for (const int word : AllIndexList) {
    co_await NextWord(word);
    if (word == AllIndexList.front()) {
      co_await SetTeacherAnimoji("command_sentence");
    } else if (StopIfAway()) {
      co_await TeacherQuiet();
    }
    co_await Listen(word);
    if (const Lecture::Word* record = RecordOf(word)) Remember(Learnt::Of(*record));
    co_await CardTurnOver(word);
    co_await MovedImageOut();
  }
  HideContentGO();
  ShowWordCardOnModulesEnding(false);
  StickerManager::S().ShowCrown();
}

Routine FlipMagicCardModule::NextWord(int word) {
  FeedbackMute = false;
  Cardback->Lay(false);
  Cardback->object->SetLocalScale(1);
  CartoonImage->ShowStill(word);
  MovedImage_GO->object->Parent()->SetActive(false);
  MovedImage_GO->Show(word);
  // The wide animation, cut to the card's square.
  if (MovedImage_GO->IsAnimated()) {
    MovedImage_GO->Picture->texture =
        DownloadManager::S().GetDownloadedImage(LessonContent().GetWordSquareBGUrl(word));
  }
  for (Text* text : Wordtext) {
    text->SetText(NameOf(word));
    text->color = DefaultColor;
  }
  ReportWord(word);
  co_await Tween::Move(ContentGO, ContentGO->Position() + Vec3(10, 0, 0), kSlideSeconds)
      .From()
      .With(Ease::OutExpo);
}

Routine FlipMagicCardModule::Listen(int word) {
  const float score =
      co_await Evaluate(LessonContent().GetLessonWordForASR(word),
                        {.fileName = Format("ReadAfterMe_Word_{0}", word), .forceStopTime = 3.5f});
  LessonStars& stars = LessonStars::S();
  stars.SetUserReadingScore(LESSON_TYPE::Vocabulary, word, score);

  const StarRule::Verdict verdict = JudgeOnlyTry(score);
  if (verdict.passed) Praise(score);
  stars.FlyStar(verdict.stars);
  UserDataManager::S().SendStarOfSlowRead(verdict.stars);
  stars.SetUserReadingStar(LESSON_TYPE::Vocabulary, word, verdict.stars);
  if (!verdict.passed) co_await Correct(word);
  co_await TeacherQuiet();
}

void FlipMagicCardModule::Praise(float score) {
  const auto* reaction =
      BrainExtends::SelectAnimoji(*BrainConfig, score, FeedbackMute, FeedbackPhoneme);
  if (reaction) return LessonRoom::S().LessonTeacher->PlayAnimoji(*reaction);
  PrintWarnning("Get no animoji in EvalResultOutput");
  Classroom::Current().StopAnimationAndAnimojiFinish();
}

// The card tries to turn, one way and the other, and can't.
Routine FlipMagicCardModule::Correct(int word) {
  co_await Over(2, [this](float share) {
    Cardback->SetAngle(kShakeDegrees * std::sin(2 * std::numbers::pi_v<float> * share));
  });
  co_await SetTeacherAnimoji("feedback_command");
  co_await SayWord(word);
}

Routine FlipMagicCardModule::CardTurnOver(int word) {
  ShowAnew(*Magic);
  Friend->PlayThenLoop("cheer", "idle");
  co_await Cardback->Turn(true, 1);
  co_await Seconds(1);
  co_await PlaySound(word);
}

Routine FlipMagicCardModule::MovedImageOut() {
  CartoonImage->Clear();
  SceneObject* card = MovedImage_GO->object->Parent();
  card->SetPosition(Cardback->object->Position());
  card->SetLocalRotation(kNoRotation);
  card->SetActive(true);
  Tween::Scale(Cardback->object, 0, kHideSeconds);  // behind its likeness, which leaves alone
  const Completion played = MovedImage_GO->Play();
  CurtainCall::Of(*MovedImage_GO, MovedImage_GO->Animation->Duration(), Wordtext.back());
  co_await played;

  MovedImage_GO->PrepareToTilt();
  Tween::Rotate(card, 10, 0.7f).With(Ease::OutExpo);
  co_await Tween::Move(card, MoveEndTransform->Position(), 0.8f).With(Ease::InOutSine);
}

}  // namespace nimbra
