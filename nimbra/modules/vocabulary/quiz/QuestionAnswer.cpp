/*
 * Runs a multiple-choice quiz in which Story lays out one exercise at a time, lets it be read out,
 * waits for the answer and slides the round away. The option items report taps through a callback
 * to OnOptionClick, which scores them, while WaitForAnswer polls each frame; the two meet only in
 * found_, _overTime and _clickNumber. OnInit has to run first, since it picks the exercises and
 * stores the home positions from which Show and Slide measure.
 */
#include "nimbra/modules/vocabulary/quiz/QuestionAnswer.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/FileList.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/modules/vocabulary/quiz/QuestionAswerOptionItem.h"
#include "nimbra/props/ShowAnew.h"

namespace nimbra {
namespace {

// Counted from the last tap and not from the start of the round, because OnOptionClick sets the
// clock back to zero.
constexpr float kAnswerSeconds = 20;
constexpr float kNodEvery = 6, kBetweenNods = 0.25f;
constexpr float kLargest = 1.14f;  // of few options, for the size that all of them have
constexpr Vec3 kAbove{0, 1200, 0};
constexpr Vec3 kLeft{-2000, 0, 0};

using Option = Lecture::QuestionAnswerOption;

// Of more than there is room for, the last one gives way to the answer.
std::vector<const Option*> OptionsOf(const Lecture::QuestionAnswerExercise& exercise, size_t room) {
  // The pointers reach into the exercise, which must outlive them. With room for three and only
  // the fourth option right, A, B, C, D becomes A, B, D. Once a right option is in the list, later
  // ones find no place.
  std::vector<const Option*> options;
  for (const Option& option : exercise.options()) {
    if (options.size() < room) {
      options.push_back(&option);
    } else if (room > 0 && option.is_answer() &&
               std::ranges::none_of(options, &Option::is_answer)) {
      options.back() = &option;
    }
  }
  return options;
}

bool IsWordOfLesson(const std::string& text) {
  return std::ranges::any_of(LessonContent().GetAllWordIndex(), [&](int word) {
    return ReadAlike(LessonContent().GetLessonWordName(word), text);
  });
}

// A "yes" is nothing to take along, but what was asked about is.
Learnt LearntFrom(const Lecture::QuestionAnswerContent& question,
                  const Lecture::QuestionAnswerContent& answer) {
  // With a picture in the question and an answer such as "yes" that is no lesson word, the
  // question's picture is kept with an empty text. If the answer is a lesson word, its own picture
  // and text are kept.
  const bool asksAbout = !question.image_url().empty() && !IsWordOfLesson(answer.text());
  const std::string& url = asksAbout ? question.image_url() : answer.image_url();
  const auto picture = DownloadManager::S().GetDownloadedImage(url);
  return {url, asksAbout ? "" : answer.text(), picture->AlphaAt(Vec2(0)) == 0};
}

}  // namespace

// Goes through the whole module, so it also lists pictures of exercises that OnInit skips and of
// options that OptionsOf leaves out.
void QuestionAnswer::ListFiles(const Lecture::LessonModule& module, std::vector<UrlParser>& files) {
  for (const auto& exercise : module.exercises()) {
    LectureDataParser::TryInstert(exercise.content().image_url(), files);
    for (const auto& option : exercise.options())
      LectureDataParser::TryInstert(option.content().image_url(), files);
  }
}

void QuestionAnswer::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("questionTexture", _questionTexture)("questionText", _questionText);
  fields("questionGO", _questionGO)("answerGO", _answerGO);
  fields("optionItems", _optionItems)("Pitch", Pitch)("Friend", Friend)("Paper", Paper);
}

void QuestionAnswer::OnInit() {
  LessonModule::OnInit();
  for (const Lecture::QuestionAnswerExercise& exercise : ModuleData->exercises()) {
    if (std::ranges::any_of(exercise.options(), &Option::is_answer)) {
      exercises_.push_back(&exercise);
    } else {
      PrintWarnning("\"{0}\" has no right answer", exercise.content().text());
    }
  }
  // Counts only the exercises that were kept: of five, one without a right answer, the total is
  // 12.
  TotalStar = 3 * exercises_.size();
  Require(1, "question", exercises_.size());
  // These are read before Show first moves anything. Each later position and scale is worked out
  // from them, so no round inherits an offset from the one before.
  _textPos = _questionText->object->LocalPosition();
  _questionPos = _questionGO->LocalPosition();
  _answerPos = _answerGO->LocalPosition();
  _answerScale = _answerGO->LocalScale().x;
  WaitWhileAway();
}

void QuestionAnswer::End() {
  for (QuestionAswerOptionItem* item : _optionItems) item->GC();
}

Routine QuestionAnswer::Story() {
  IfAway({.goesOn = true});  // it waits only after its two sentences
  for (int index = 0; index < std::ssize(exercises_); ++index) {
    const Lecture::QuestionAnswerExercise& exercise = *exercises_[index];
    Show(index, exercise);
    // Covers the half-second slide that Show starts without waiting for it.
    co_await Seconds(1);
    if (const std::string& reading = exercise.content().transcript_id(); !reading.empty())
      co_await Seconds(SetTeacherAnimojiByID(reading).seconds);
    co_await WaitForAnswer();
    // This also runs when the time ran out, and it takes in each right option, even one that had
    // no room on the screen.
    for (const Option& option : exercise.options())
      if (option.is_answer()) Remember(LearntFrom(exercise.content(), option.content()));
    // Waiting here keeps Show from putting the next round in place while the old one is still
    // leaving.
    co_await Slide(kLeft, kLeft);
  }
  HideContentGO();
}

void QuestionAnswer::Show(int index, const Lecture::QuestionAnswerExercise& exercise) {
  UserDataManager::S().SendWordInfo(index, exercise.content().text(), exercise.id());
  ShowQuestionContent(exercise.content(), *_questionTexture, *_questionText, _textPos);

  const std::vector<const Option*> options = OptionsOf(exercise, _optionItems.size());
  const int count = std::ssize(options);
  for (int i = 0; i < std::ssize(_optionItems); ++i) {
    QuestionAswerOptionItem& item = *_optionItems[i];
    // Done for the surplus items too, so that a hidden one does not hold on to the last round's
    // texture.
    item.GC();
    item.object->SetActive(i < count);
    if (i >= count) continue;
    item.Init(*options[i], {this, [this](bool right) { OnOptionClick(right); }});
    item.object->SetLocalPosition({FromMiddle(i, count) * Pitch, 0, 0});
  }

  // With three items, two options would give 1.5, which is held at 1.14, and three give exactly 1.
  // The lower bound of one avoids a division by zero when there are no options.
  const float room = float(_optionItems.size()) / std::max(count, 1);
  _answerGO->SetLocalScale(_answerScale * std::min(room, kLargest));

  // The question starts above its home and the answers equally far below, and a slide to offset
  // zero brings both in.
  _questionGO->SetLocalPosition(_questionPos + kAbove);
  _answerGO->SetLocalPosition(_answerPos - kAbove);
  Slide(Vec3(0), Vec3(0));
}

// The offsets count from the homes, not from where the objects are now. Only the answers' tween is
// returned; the question's starts with it and lasts as long, so waiting for one is enough.
Completion QuestionAnswer::Slide(Vec3 question, Vec3 answers) {
  Tween::MoveLocal(_questionGO, _questionPos + question, 0.5f).With(Ease::InOutSine);
  return Tween::MoveLocal(_answerGO, _answerPos + answers, 0.5f).With(Ease::InOutSine).Done();
}

Routine QuestionAnswer::WaitForAnswer() {
  // Both are reset before the items are opened, so that no tap can be counted into the round
  // before.
  _clickNumber = 0;
  found_ = false;
  SetItemClick(true);
  const RoutineHandle invitation = Tell(NodInTurn());
  // A wrong tap leaves found_ alone and only restarts the clock; a right one ends the loop at its
  // next check.
  for (_overTime = 0; !found_ && _overTime <= kAnswerSeconds; _overTime += Now().delta)
    co_await NextFrame();
  invitation.Stop();

  if (found_) {
    co_await Seconds(1);
  } else {
    // Closed before the star is given, or a late right tap could earn stars on top of it.
    SetItemClick(false);
    for (QuestionAswerOptionItem* item : _optionItems) item->OverTimeEffect();
    LessonStars::S().FlyStar(1);
  }
  co_await ReactTo(found_);
}

// All that can be tapped: one alone would look like the answer.
Routine QuestionAnswer::NodInTurn() {
  // Has no end of its own and runs until WaitForAnswer stops it. Three open options nod at about
  // 6, 6.25 and 6.5 seconds, and the next turn begins at 12.75. Each item is asked just before its
  // nod, as a tap may have locked it in the meantime.
  for (;;) {
    co_await Seconds(kNodEvery);
    for (QuestionAswerOptionItem* item : _optionItems) {
      if (!item->CanBeTapped()) continue;
      item->Nod();
      co_await Seconds(kBetweenNods);
    }
  }
}

void QuestionAnswer::OnOptionClick(bool right) {
  _overTime = 0;
  ++_clickNumber;
  Friend->PlayThenLoop(right ? "cheer" : "wonder", "idle");
  // The reaction to a wrong tap is started but not awaited, so the other options stay open. The
  // one to a right tap comes from WaitForAnswer, a second later.
  if (!right) return void(ReactTo(false));

  found_ = true;
  SetItemClick(false);
  LessonStars::S().FlyStar(_clickNumber == 1 ? 3 : 1);
  EffectManager::S().PlayEffect("FX_sahua", _questionGO->Position(), 4);
  ShowAnew(*Paper);
}

// Sets only the items' own flag. An item locked by a wrong tap stays locked, since its button is
// released only by Init.
void QuestionAnswer::SetItemClick(bool open) {
  for (QuestionAswerOptionItem* item : _optionItems) item->SetClickState(open);
}

void QuestionAnswer::ListAnswers(Answers& answers) const {
  for (const QuestionAswerOptionItem* item : _optionItems)
    if (item->CanBeTapped()) answers.Tap(item->object, item->is_answer);
}

}  // namespace nimbra
