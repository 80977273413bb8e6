// How the child repeats a word in the teaching session, and what it wins.
#include "engine/draw/CanvasGroup.h"
#include "engine/io/Format.h"
#include "engine/motion/ParticleEmitter.h"
#include "engine/ui/Button.h"
#include "nimbra/framework/Const.h"
#include "nimbra/learner/EvalRecordUtil.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/WordAnim.h"
#include "nimbra/modules/vocabulary/session/NextButton.h"
#include "nimbra/modules/vocabulary/session/TeachingPictures.h"
#include "nimbra/modules/vocabulary/session/VocabTeachingSession.h"
#include "nimbra/modules/vocabulary/spelling/LabelSpelling.h"
#include "nimbra/modules/vocabulary/spelling/RepeatPhonemeUtil.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

// FlyStar also uses this to cap its walk through `Smiles`, which must hold at least this many.
constexpr int kTurnsAskedFor = 2;
// `_repeatTurn` is compared with this, and RepeatMore doesn't reset it before starting, so turns
// already taken count: from 2, eight more reach the limit.
constexpr int kMostTurns = 10;
constexpr float kButtonFadeSeconds = 0.3f;

}  // namespace

Routine VocabTeachingSession::RepeatTwoTurns() {
  for (SceneObject* number : Numbers) number->SetActive(true);
  co_await SetTeacherAnimoji("repeat_command");

  // Only FlyStar moves `_repeatTurn` on. A failed attempt that may be tried again leaves it alone,
  // so the loop runs the same turn once more; top marks in the first turn end the loop after one
  // reading.
  while (_repeatTurn < kTurnsAskedFor) {
    co_await Repeatable(&VocabTeachingSession::RepeatOnce);
    if (practice_.IsDue()) {
      co_await practice_.Announce();
      co_await practice_.Listen(WordText, kWhite, WordIndex());
    }
    // A finished turn goes straight on to the next reading. What follows is for a failed attempt:
    // a new request, preceded in the first turn by the word's sounds.
    if (verdict_.over) continue;

    if (_repeatTurn == 0 && level_.teachesSounds) {
      co_await LabelSpelling::ByPhonemes(this, WordIndex(), _wordAnim, 0);
      _wordAnim->HideWord();
    }
    co_await Round(AskAgain());
  }
}

// As often as the child taps the repeat button, until it or the clock presses the next one.
Routine VocabTeachingSession::RepeatMore() {
  const auto look = _evalRepeatBtn->object->Get<CanvasGroup>();
  // Clearing `wantsMore_` in both directions uses up the tap that was just served and drops one
  // left from before, so each round needs a fresh tap.
  const auto lockButtons = [this](bool locked) {
    NextStepButton->Lock(locked);
    _evalRepeatBtn->interactable = !locked;
    wantsMore_ = false;
  };
  // While this is set, Score ends the turn even when the reading fails. It must be cleared before
  // the next word's asked-for turns, or these would lose their second tries.
  _isEvalRepeating = true;
  NextStepButton->Offer();
  _evalRepeatBtn->object->SetActive(true);
  look->alpha = 1;

  for (;;) {
    lockButtons(false);
    // A press made during a pause isn't lost, but takes effect when the pause ends. If both
    // buttons count as pressed, the wish for more wins, as only that is tested next.
    co_await Until([this] { return (wantsMore_ || NextStepButton->WasPressed()) && !IsInPause; });
    if (!wantsMore_) break;

    NextStepButton->ChildIsBusy();
    NextStepButton->ForgetPress();  // the clock may have pressed it in this very frame
    AudioManager::S().PlayAudioClip("VocabTeachingSession/Continue", 0.3f);
    lockButtons(true);
    // Not awaited, so the button fades while the teacher already asks. The fade back in is
    // awaited, and the buttons unlock only after it.
    Tween::Fade(look, 0, kButtonFadeSeconds).With(Ease::Linear);
    co_await Round(AskAgain());
    co_await Repeatable(&VocabTeachingSession::RepeatOnce);
    if (_repeatTurn >= kMostTurns) break;
    co_await Tween::Fade(look, 1, kButtonFadeSeconds).With(Ease::Linear);
  }

  co_await LeaveByNextButton();
  _isEvalRepeating = false;
  _evalRepeatBtn->object->SetActive(false);
  takes_.SendBestPage(VideoOfWord(WordIndex()));
  // The next word must start from turn 0: RepeatTwoTurns would otherwise skip its loop.
  _repeatTurn = 0;
}

Routine VocabTeachingSession::AskAgain() {
  IfAway({.onReturn = [this] { return CoroutineSentence("session_rule"); }});
  co_await SetTeacherAnimoji("feedback_command");
}

Routine VocabTeachingSession::RepeatOnce() {
  ShowPlainWord();
  co_await Seconds(0.5);
  const Turn reading = SayWord(WordIndex());
  Circle->Clear();
  Circle->Play();

  // The microphone may open before she has finished.
  const auto listen = [this] { IfAway({.goesOn = true}); };
  reading.Then(this, listen);
  // With a reading of 2 seconds and a start time of 0.5, the second argument is 1.5, which lies
  // before the end of her clip.
  const float score =
      co_await takes_.Record(NextTake(), reading.seconds - Const::S().WORD_VAD_START_TIME);
  listen();

  // Must precede the next lines, which rely on the `verdict_` and the `practice_` it sets. If a
  // sound is due, her reaction is left out and an empty turn is awaited in its place.
  Score(score);
  const Turn reaction = practice_.IsDue() ? Turn() : React();
  LessonStars::S().SetUserReadingStar(LESSON_TYPE::Vocabulary, WordIndex(), verdict_.stars,
                                      _isEvalRepeating);
  co_await reaction;
}

Take VocabTeachingSession::NextTake() const {
  // Failures move the number by one and turns by two: the second turn gives 2 without a failure
  // and 3 after one. The number is also part of the folder's name, which keeps such takes apart.
  const int number = rule_.failures + 2 * _repeatTurn;
  Take take =
      TakeOfWord(WordIndex(), CurrentWord,
                 Format("{0}Word_{1}_review_{2}/", GetModuleSaveFolder(), CurrentWord, number));
  take.number = number;
  take.keywords = R"("")";  // it has none, and says so in JSON
  return take;
}

void VocabTeachingSession::Score(float score) {
  // Sent before the verdict, so that the record holds the failures that came before this reading.
  EvalRecordUtil::SendRecord(NameOf(WordIndex()), _repeatTurn, rule_.failures, score);
  LessonStars::S().SetUserReadingScore(LESSON_TYPE::Vocabulary, WordIndex(), score);

  verdict_ = rule_.Judge(score);
  // An extra reading gets no second try: a failure ends the turn without stars, and is taken back
  // from the count.
  if (_isEvalRepeating && !verdict_.passed) {
    verdict_ = {.stars = 0, .over = true};
    rule_.TakeBackFailure();
  }
  // Otherwise the sound is emptied, so that one from an earlier reading isn't practised again. The
  // search runs only when its result can be used, because finding a sound counts as asking for it.
  const bool mayPractise = verdict_.passed && _repeatTurn == 0 && level_.teachesSounds;
  practice_.sound = mayPractise ? RepeatPhonemeUtil::FindPhonemeToPractise() : RepeatPhoneme();
  if (verdict_.over) FlyStar();
}

// Ends a turn; with top marks, both of those that are asked for.
void VocabTeachingSession::FlyStar() {
  // From turn 0, top marks give max(1, 2) = 2 and fewer stars give max(1, 0) = 1. From turn 4, top
  // marks give max(5, 2) = 5, so later turns move on by one.
  _repeatTurn = std::max(_repeatTurn + 1, verdict_.stars == kStarsPerWord ? kTurnsAskedFor : 0);
  if (_repeatTurn == kTurnsAskedFor && level_.sendsBestEarly)
    takes_.SendBestPage(VideoOfWord(WordIndex()));
  for (int turn = 0; turn < std::min(_repeatTurn, kTurnsAskedFor); ++turn)
    Smiles[turn]->SetActive(true);
  UserDataManager::S().SendStarOfFastRead(verdict_.stars);
  LessonStars::S().FlyStar(verdict_.stars);
}

Routine VocabTeachingSession::CloseWord() {
  co_await Pictures->CartoonOut(level_.dropInSeconds);
  co_await SetTeacherAnimoji(level_.readsAlone ? "readalone_command" : "wordfinish_command");
  if (!level_.readsAlone) co_return;

  // The one reading without a model: there is no clip to wait for, and no second try. The word's
  // time is taken before the reaction is awaited, so it leaves out the rest of that.
  const float score = co_await takes_.Record(NextTake());
  const Turn reaction = React();
  LessonStars::S().FlyStar(JudgeOnlyTry(score).stars);
  UserDataManager::S().SendWordDuringTime(Now().time - _wordStartTime);
  co_await reaction;
}

}  // namespace nimbra
