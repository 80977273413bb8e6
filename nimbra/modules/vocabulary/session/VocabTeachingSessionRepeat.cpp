// How the child repeats a word in the teaching session, and what it wins.
#include "engine/draw/CanvasGroup.h"
#include "engine/motion/ParticleEmitter.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/EvalRecordUtil.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/LessonManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/WordAnim.h"
#include "nimbra/modules/vocabulary/session/NextButton.h"
#include "nimbra/modules/vocabulary/session/TeachingPictures.h"
#include "nimbra/modules/vocabulary/session/VocabTeachingSession.h"
#include "nimbra/modules/vocabulary/spelling/LabelSpelling.h"
#include "nimbra/modules/vocabulary/spelling/RepeatPhonemeUtil.h"
#include "nimbra/modules/vocabulary/spelling/WordSpellingUtil.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr int kTurnsAskedFor = 2;
constexpr int kMostTurns = 10;
constexpr float kButtonFadeSeconds = 0.3f;

const LessonAssetsUrlManager& Words() { return LessonAssetsUrlManager::S(); }

}  // namespace

Routine VocabTeachingSession::RepeatTwoTurns() {
  EnterStep(RepeatCommand);
  for (SceneObject* number : Numbers) number->SetActive(true);
  co_await SetTeacherAnimoji("repeat_command");

  while (_repeatTurn < kTurnsAskedFor) {
    co_await Round(RepeatOnce());
    if (!_repeatPhoneme.Phoneme.empty()) co_await PractisePhoneme();
    if (verdict_.over) continue;

    if (_repeatTurn == 0 && level_.teachesSounds) {
      EnterStep(PhonemeSpell);
      co_await LabelSpelling::ByPhonemes(this, WordIndex(), _wordAnim, 0);
      _wordAnim->SetAlpha(0);
    }
    co_await Round(AskAgain());
  }
}

// As often as the child taps the repeat button, until it or the clock presses the next one.
Routine VocabTeachingSession::RepeatMore() {
  CanvasGroup* look = _evalRepeatBtn->object->Get<CanvasGroup>();
  const auto lockButtons = [this](bool locked) {
    NextStepButton->Lock(locked);
    _evalRepeatBtn->interactable = !locked;
    wantsMore_ = false;
  };
  _isEvalRepeating = true;
  NextStepButton->Offer();
  _evalRepeatBtn->object->SetActive(true);
  look->alpha = 1;

  for (;;) {
    lockButtons(false);
    co_await Until([this] { return (wantsMore_ || NextStepButton->WasPressed()) && !IsInPause; });
    if (!wantsMore_) break;

    NextStepButton->ChildIsBusy();
    AudioManager::S().PlayAudioClip("VocabTeachingSession/Continue", 0.3f);
    lockButtons(true);
    Tween::Fade(look, 0, kButtonFadeSeconds).With(Ease::Linear);
    co_await Round(AskAgain());
    co_await Round(RepeatOnce());
    if (_repeatTurn >= kMostTurns) break;
    co_await Tween::Fade(look, 1, kButtonFadeSeconds).With(Ease::Linear);
  }

  co_await LeaveByNextButton();
  _isEvalRepeating = false;
  _evalRepeatBtn->object->SetActive(false);
  SendBestPage();
  _repeatTurn = 0;
}

Routine VocabTeachingSession::AskAgain() {
  EnterStep(TryAgain);
  co_await SetTeacherAnimoji("feedback_command");
}

Routine VocabTeachingSession::RepeatOnce() {
  EnterStep(ReadBeforeRepeat);
  ShowPlainWord();
  co_await Seconds(0.5);
  const Turn reading = SayWord(WordIndex());
  Circle->Clear();
  Circle->Play();

  // The microphone may open before she has finished.
  const auto listen = [this] {
    if (CurrentStep == ReadBeforeRepeat && !IsInPause) EnterStep(Repeat);
  };
  reading.Then(this, listen);
  const float score =
      co_await takes_.Record(NextTake(), reading.seconds - Const::S().WORD_VAD_START_TIME);
  listen();

  Score(score);
  const Turn reaction = _repeatPhoneme.Phoneme.empty() ? React() : Turn();
  LessonManager::S().SetUserReadingStar(LESSON_TYPE::Vocabulary, CurrentWord, verdict_.stars);
  co_await reaction;
}

Take VocabTeachingSession::NextTake() const {
  const int number = rule_.failures + 2 * _repeatTurn;
  return {.text = Words().GetLessonWordForASR(WordIndex()),
          .folder = Format("{0}Word_{1}_review_{2}/", GetModuleSaveFolder(), CurrentWord, number),
          .file = Format("ReadAfterMe_Word_Fast_{0}", CurrentWord),
          .number = number,
          .phonemes = WordSpellingUtil::GetPhonemesString(WordIndex())};
}

void VocabTeachingSession::Score(float score) {
  EvalRecordUtil::SendRecord(NameOf(WordIndex()), _repeatTurn, rule_.failures, score);
  LessonManager::S().SetUserReadingScore(LESSON_TYPE::Vocabulary, CurrentWord, score);

  verdict_ = rule_.Judge(score);
  if (_isEvalRepeating && !verdict_.passed) {
    verdict_ = {.stars = 0, .over = true};
    rule_.TakeBackFailure();
  }
  const bool mayPractise = verdict_.passed && _repeatTurn == 0 && level_.teachesSounds;
  _repeatPhoneme = mayPractise ? RepeatPhonemeUtil::FindPhonemeToPractise() : RepeatPhoneme();
  if (verdict_.over) FlyStar();
}

// Ends a turn; with top marks, both of those that are asked for.
void VocabTeachingSession::FlyStar() {
  _repeatTurn = std::max(_repeatTurn + 1, verdict_.stars == kStarsPerWord ? kTurnsAskedFor : 0);
  if (_repeatTurn == kTurnsAskedFor && level_.sendsBestEarly) SendBestPage();
  for (int turn = 0; turn < std::min(_repeatTurn, kTurnsAskedFor); ++turn)
    Smiles[turn]->SetActive(true);
  UserDataManager::S().SendStarOfFastRead(verdict_.stars);
  LessonManager::S().FlyStar(verdict_.stars);
}

void VocabTeachingSession::SendBestPage() const {
  const int word = WordIndex();
  takes_.SendBestPage({.id = Words().GetWordID(word),
                       .imageUrl = Words().GetLessonWordCartoonPicUrl(word),
                       .text = NameOf(word),
                       .dubberID = Words().GetDubberID(word)});
}

Routine VocabTeachingSession::PractisePhoneme() {
  EnterStep(PhonemeCommand);
  co_await SetTeacherAnimoji("feedback_phonme_repeat");
  co_await Seconds(0.5);

  EnterStep(PhonemeEval);
  const std::string phoneme = _repeatPhoneme.Phoneme;
  WordText->color = kWhite;
  WordText->SetText(WordSpellingUtil::HighlightPhoneme(WordIndex(), _repeatPhoneme));
  const Turn example = SetTeacherAnimojiByID(Words().GetGetPhonemesAnimojiIndex(phoneme));
  FeedbackPhoneme = true;
  co_await takes_.RecordPhoneme(phoneme, example.seconds - Const::S().VAD_START_TIME, true);

  EnterStep(PhonemeFeedback);
  const Turn reaction = React();
  FeedbackPhoneme = false;
  co_await reaction;
}

Routine VocabTeachingSession::CloseWord() {
  EnterStep(ReadAloneCommand);
  co_await Pictures->CartoonOut(level_.dropInSeconds);
  co_await SetTeacherAnimoji(level_.readsAlone ? "readalone_command" : "wordfinish_command");
  EnterStep(ReadAlone);
  if (!level_.readsAlone) co_return;

  const float score = co_await takes_.Record(NextTake());
  const Turn reaction = React();
  LessonManager::S().FlyStar(StarRule{.tries = 1, .forgivesSilence = false}.Judge(score).stars);
  UserDataManager::S().SendWordDuringTime(Now().time - _wordStartTime);
  co_await reaction;
}

}  // namespace nimbra
