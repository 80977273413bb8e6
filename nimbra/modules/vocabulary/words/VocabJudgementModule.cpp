/*
 * Pairs pictures with sounds before the lesson starts, then asks about one pair at a time. Both
 * lists share the index question_, and IsMatch() compares their entries there, so the right answer
 * is never stored. A tap and the waiting routine meet in _beginSelect and saidYes_: OnClick()
 * closes the first and fills the second, and AwaitAnswer() sees that in its next frame. Story()
 * then judges the answer or, if there was none, only reveals it.
 */
#include "nimbra/modules/vocabulary/words/VocabJudgementModule.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/motion/Animator.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/parts/Audible.h"
#include "nimbra/lesson/parts/Correction.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/lesson/parts/IdleHelp.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr int kMostQuestions = 4;  // unless the lesson lists them
constexpr int kStarsPerQuestion = 3;
constexpr IdleHelp kHelp{.remind = 6, .answer = 12, .once = true};

}  // namespace

void VocabJudgementModule::Describe(Fields& fields) {
  WordPictureModule::Describe(fields);
  fields("AnswerBox", _answerBG)("AnswerText", _answerText)("QuestionColor", _questionColor);
  buttons_.Describe(fields);
  fields("Friend", Friend)("Heads", Heads)("Heard", Heard);
  fields.Operation<int>("OnClick", [this](int index) { OnClick(index); });
}

void VocabJudgementModule::OnInit() {
  WordPictureModule::OnInit();
  LoadAvailablePagesRangeUnSort();
  InitQuestion();
  // Needs the list from InitQuestion(): 4 questions make 12 stars.
  TotalStar = kStarsPerQuestion * std::ssize(_textureList);
  if (Require(1, "word", _textureList.size())) CartoonPicture->ShowStill(_textureList.front());
  ResetAnswerBtn();
}

void VocabJudgementModule::InitQuestion() {
  const std::vector<int> words = Audible(AvailableWords());
  _textureList = _audioList = words;
  ShuffleInPlace(_audioList);
  // What nobody could take for the word.
  const auto others = [&](int word) { return ApartByEar(word, ApartByEye(word, words)); };
  if (!AvailablePages.empty()) {
    // A listed word keeps its place. If the shuffled sound is its own or too much like it, the
    // word gets its own sound, and the answer is yes.
    for (size_t i = 0; i < words.size(); ++i)
      if (!std::ranges::count(others(words[i]), _audioList[i])) _audioList[i] = words[i];
    return;
  }

  // Half of the questions get any other word's sound.
  _audioList.resize(std::min<int>(words.size(), kMostQuestions));
  // All pairs match at first. Of 4 questions 2 then get a wrong sound, of 3 only 1; it may come
  // from any of the words, not just from those asked.
  _textureList = _audioList;
  for (const int p : AtMost(_audioList.size() / 2, Shuffle(Indexes(_audioList.size()))))
    _audioList[p] = RandomItem(others(_audioList[p]));
}

Routine VocabJudgementModule::Story() {
  for (question_ = 0; question_ < _textureList.size(); ++question_) {
    ResetAnswerBtn();
    ShowWord(_textureList[question_]);
    SlideIn(CartoonImage_Rect);
    co_await Seconds(0.5);
    co_await SayWord(_audioList[question_]);

    co_await AwaitAnswer();
    ResetMoveImage();
    if (!IsMatch()) Heard->Show(NameOf(_audioList[question_]));
    // Empty when the time ran out: the answer is shown, but nothing is judged.
    if (saidYes_) {
      co_await Judge(*saidYes_);
    } else {
      RevealAnswer();
    }

    co_await SayWord(CurrentWord);
    co_await Until([this] { return !IsInPause; });  // the time may have run out in its absence
    // The last picture stays where it is.
    if (question_ + 1 == _textureList.size()) break;
    ClearAnswerPlate();
    AudioManager::S().PlayAudioClip("slide_paper_01", 0.4f);
    co_await MovedImageOut();
  }
  CloseWords();
}

Routine VocabJudgementModule::AwaitAnswer() {
  // Cleared before taps are let in, or the previous answer would count again.
  saidYes_.reset();
  _beginSelect = true;
  Heads[false]->Play("Shake");
  Heads[true]->Play("Nod");
  for (IdleClock idle(kHelp); _beginSelect; co_await NextFrame()) {
    const IdleClock::Due due = idle.Tick();
    // Not awaited, so a tap still counts while the word is repeated.
    if (due.remind) SayWord(_audioList[question_]);
    // Ends the wait after 12 s with saidYes_ still empty.
    if (due.answer) _beginSelect = false;
  }
  RestHeads();
}

void VocabJudgementModule::RestHeads() {
  for (Animator* head : Heads) head->Play("Rest");
}

void VocabJudgementModule::OnClick(int index) {
  // Only the first tap while the question is open counts; later ones change nothing.
  if (std::exchange(_beginSelect, false)) saidYes_ = index == kYes;
}

void VocabJudgementModule::ListAnswers(Answers& answers) const {
  if (_beginSelect) buttons_.ListAnswers(answers, IsMatch());
}

Routine VocabJudgementModule::Judge(bool yes) {
  buttons_.Mark(yes);
  // The head that wasn't chosen: index 0 is the no's, 1 the yes's.
  Heads[!yes]->Play("Doze");
  const bool isRight = yes == IsMatch();
  if (isRight) buttons_.Praise();
  // A right answer is revealed without delay, while a wrong one keeps its mark for a time first.
  // ReactTo() runs meanwhile.
  Delay(isRight ? 0 : YesNoButtons::kUntilRevealed, [this] { RevealAnswer(); });
  if (Friend) Friend->Play(isRight ? "cheer" : "wonder");
  co_await ReactTo(isRight);
}

// It dances until the next question, and the other one dozes.
void VocabJudgementModule::RevealAnswer() {
  buttons_.Reveal(IsMatch());
  Heads[IsMatch()]->Play("Joy");
  Heads[!IsMatch()]->Play("Doze");
}

void VocabJudgementModule::ResetAnswerBtn() {
  buttons_.Reset();
  RestHeads();
  Heard->Hide();
  _answerBG->color = _questionColor;
  ClearAnswerPlate();
}

void VocabJudgementModule::ClearAnswerPlate() {
  _answerBG->SetEnabled(false);
  _answerText->SetText("");
}

}  // namespace nimbra
