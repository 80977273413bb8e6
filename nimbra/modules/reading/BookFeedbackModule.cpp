/*
 * Asks for a thumb up or down, thanks the child, reports the choice and lets the teacher answer
 * it. Two members tie the steps together: _clicked blocks taps until the thumbs are out and again
 * after the first choice, and feedback_ carries that choice to Story. A tap may come while the
 * teacher is still asking; then her sentence is cut short and Story goes straight to the answer.
 */
#include "nimbra/modules/reading/BookFeedbackModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/book/ActingPage.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/AskAgain.h"
#include "nimbra/props/InviteTouch.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/teacher/camera/UISequenceFrame.h"

namespace nimbra {
namespace {

constexpr float kGrowSeconds = 0.5f;
constexpr float kThanksSeconds = 0.4f;
constexpr float kBesideThumb = 290, kHopSeconds = 0.5f;
constexpr float kPageSeconds = 1.4f, kLeafSeconds = 0.35f;

}  // namespace

void BookFeedbackModule::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("LikeBG", LikeBG)("LessonIcon", LessonIcon)("LessonName", LessonName);
  fields("ThumbUp", ThumbUp)("ThumbDown", ThumbDown);
  fields("Friend", Friend)("Confetti", Confetti)("Book", Book)("Others", Others);
  fields("LivingCover", LivingCover);
  fields.Operation("OnThumbUpClick", [this] { OnThumbUpClick(); });
  fields.Operation("OnThumbDownClick", [this] { OnThumbDownClick(); });
}

void BookFeedbackModule::OnInit() {
  LessonModule::OnInit();
  for (SceneObject* part : Refs<SceneObject>{ThumbUp->object, ThumbDown->object, LikeBG})
    part->SetActive(false);
  LessonName->SetText(LessonData->course_name());
  DownloadManager::S().DownloadImageAsync(LessonData->course_thumbnail(), LessonIcon);
  LivingCover->Begin(0);
  Tween::Scale(object, 0.0f, kGrowSeconds).From();
}

void BookFeedbackModule::SayStartSentence() {
  // The thumbs may be tapped before an icon has left.
  if (IconObject) IconObject->SetSiblingIndex(LikeBG->SiblingIndex());
  // Runs beside the start sentence, so the thumbs appear while she is still speaking.
  Tell(ShowThumbs());
  LessonModule::SayStartSentence();
}

Routine BookFeedbackModule::ShowThumbs() {
  co_await Seconds(0.6);
  ThumbUp->object->SetActive(true);
  co_await Seconds(1);
  ThumbDown->object->SetActive(true);
  LikeBG->SetActive(true);
  Tween::Scale(LikeBG, 0.0f, kGrowSeconds).From();
  // From here on Choose accepts a tap. Earlier ones, while the thumbs were still coming in, are
  // dropped.
  _clicked = false;
  Tell(InviteTouch(object, [this](int shown) -> Invitation {
    if (_clicked) return {};
    // Takes turns: 0, 2, 4 point at the thumb up, 1, 3, 5 at the thumb down.
    return {(shown % 2 == 0 ? ThumbUp : ThumbDown)->object, nullptr};
  }));
}

Routine BookFeedbackModule::Story() {
  // Already filled if the child tapped during the start sentence; then there is nothing left to
  // ask.
  if (feedback_.empty()) {
    const RoutineHandle question = StartRoutine(AskAgain("MonsterSound/TapThumb"));
    co_await Until([this] { return !feedback_.empty(); });
    // Otherwise the reminder could sound over the teacher's answer.
    question.Stop();
  }
  co_await AnswerThumb();
}

void BookFeedbackModule::Choose(UISequenceFrame& thumb, const std::string& feedback) {
  // True both for a tap that comes too early and for a second one, so only one choice is ever
  // thanked for and sent.
  if (std::exchange(_clicked, true)) return;
  thumb.IsStartPlay = true;
  ShowThanks(thumb);
  // Stored before the start sentence is cut short, because Story may follow at once and would ask
  // again if it found this empty.
  feedback_ = feedback;
  UserDataManager::S().SendBookFeedback(&thumb == ThumbUp);
  CutStartSentenceShort();
}

// The thumb stands alone in the middle, and the mascot is glad of the answer, or waves it off.
void BookFeedbackModule::ShowThanks(UISequenceFrame& thumb) {
  const bool isUp = &thumb == ThumbUp;
  SceneObject* chosen = thumb.object;
  Tween::Scale((isUp ? ThumbDown : ThumbUp)->object, 0, kThanksSeconds);
  Tween::MoveLocal(chosen, {0, chosen->LocalPosition().y, 0}, kThanksSeconds).With(Ease::OutBack);
  Tween::Scale(LikeBG, 0, kThanksSeconds);
  Friend->Play(isUp ? "cheer" : "wave", true);
  Confetti->SetActive(isUp);
  Others->SetActive(!isUp);
  if (isUp) {
    SceneObject* mascot = Friend->object->Parent();
    // Measured from x = 0, where the thumb is heading, and not from where it is now, since its
    // move has only just begun. With the thumb at height 40 the spot is (-290, 40). It goes
    // through world space because the mascot may have another parent.
    const Vec3 spot{-kBesideThumb, chosen->LocalPosition().y, 0};
    GoWith(*mascot, *chosen);
    Tween::Move(mascot, object->ToWorld(spot), kHopSeconds).With(Ease::OutBack);
    Tween::Scale(Book, 1.06f, 0.3f).With(Ease::InOutSine).PingPong(6);
  } else {
    Tween::Scale(Book, 0.9f, kThanksSeconds);  // it steps back
    Tween::Scale(Others, 0, kThanksSeconds).From().With(Ease::OutBack);
  }
  Tell(LeafThrough());
}

Routine BookFeedbackModule::LeafThrough() {
  for (const int page : AvailableBookPages()) {
    // Before the picture changes: the leaf is a copy of the window and must still show the old
    // page. Where LivingCover cannot begin a page, its still picture goes into the icon instead.
    TurnLeaf();
    if (!LivingCover->Begin(page))
      LessonIcon->texture =
          DownloadManager::S().GetDownloadedImage(LessonContent().GetStoryPagePicUrl(page));
    co_await Seconds(kPageSeconds);
  }
}

// What is seen in the window narrows towards the hinge, and uncovers what comes next.
void BookFeedbackModule::TurnLeaf() {
  const SceneObject* window = LessonIcon->object->Parent();
  const Ref<SceneObject> leaf = window->Clone(window->Parent());
  // The middle of the left edge, if the pivot is central. A leaf 400 wide at x = 0 moves to -200
  // while its width shrinks to nothing; halfway it is 200 wide around -100, so its left edge has
  // stayed at -200. That holds only while both tweens share their time and ease.
  const Vec3 hinge = leaf->LocalPosition() - Vec3(leaf->Size().x / 2, 0, 0);
  Tween::MoveLocal(leaf, hinge, kLeafSeconds).With(Ease::InSine);
  Tween::Scale(leaf, {0, 1, 1}, kLeafSeconds).With(Ease::InSine).Then(leaf, [leaf] {
    leaf->Destroy();
  });
}

Routine BookFeedbackModule::AnswerThumb() {
  for (const Json& answer : Member(CurrentJsonData, "answer")) {
    const std::string id = TextOf(Member(answer, feedback_));
    // The first entry with an utterance for this thumb is spoken and ends the search. If none has
    // one, the teacher says nothing and the story ends.
    if (!id.empty()) co_return co_await SayUtterance(id);
  }
}

void BookFeedbackModule::ListAnswers(Answers& answers) const {
  // No answer is on offer before the thumbs are ready, nor after one was chosen.
  if (_clicked) return;
  answers.Tap(ThumbUp->object, true);
  answers.Tap(ThumbDown->object, false);
}

}  // namespace nimbra
