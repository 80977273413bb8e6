/*
 * Runs the vocabulary lesson as a coroutine, Story, which goes through the words that InitCards
 * has chosen and awaits each stretch in turn. The card grid and the next button report the child's
 * choices as flags that the routines poll; OnUpdate ticks them, which also lets them act by
 * themselves when the child does nothing. CurrentWord ties the stretches together, as they look up
 * their word through WordIndex, so it must not change while one of them runs. Stretches wrapped in
 * Repeatable can be played anew for a child who has been away.
 */
#include "nimbra/modules/vocabulary/session/VocabTeachingSession.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Stage.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ParticleEmitter.h"
#include "engine/motion/Physics2D.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/dialogs/MouthShapePanel.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/AfterRule.h"
#include "nimbra/lesson/parts/WordAnim.h"
#include "nimbra/modules/vocabulary/model/WordModelPanel.h"
#include "nimbra/modules/vocabulary/session/NextButton.h"
#include "nimbra/modules/vocabulary/session/PhonicsPanel.h"
#include "nimbra/modules/vocabulary/session/TeachingPictures.h"
#include "nimbra/modules/vocabulary/spelling/LabelSpelling.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

// The step is set on the shared physics service and outlives this object. The lesson runs at 1 /
// 0.025 = 40 steps a second, and End leaves it at one step a second.
constexpr float kPhysicsStep = 0.025f;
constexpr float kPhysicsStepAfterwards = 1;

}  // namespace

void VocabTeachingSession::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("_isPhonics", _isPhonics)("IsLv1", IsLv1)("ScaleContentGO", ScaleContentGO);
  fields("_1pos", Slots[0])("_2pos", Slots[1])("_3pos", Slots[2]);
  fields("_4pos", Slots[3])("_5pos", Slots[4])("_6pos", Slots[5]);
  fields("Grid", Grid)("Pictures", Pictures)("WordText", WordText)("wordAnim", _wordAnim);
  fields("Circle", Circle)("Numbers", Numbers)("Smiles", Smiles)("Guests", Guests);
  fields("NextStepButton", NextStepButton)("evalRepeatBtn", _evalRepeatBtn);
  fields("wordModelPanel", _wordModelPanel)("mouthShapePanel", Optional(_mouthShapePanel));
  fields("phonicsPanel", Optional(_phonicsPanel));
}

// --- Its life ---

void VocabTeachingSession::OnInit() {
  LessonModule::OnInit();
  Service<Physics2D>().fixedStep = kPhysicsStep;
  InitCards();
  Require(1, "word", _allWordsList.size());

  FitToScreen(this, [this] { ScaleContentGO->SetLocalScale(ScaleFromPad(1.2f)); });
  // Kept so that ShowPlainWord can undo any later change of colour.
  wordColor_ = WordText->color;
  _wordAnim->Under = WordText;
  Pictures->Init(GetModuleIsHaveLivePic(), level_.swapsPhoto, {this, [this] { ShiftReading(); }});
  if (_phonicsPanel) _phonicsPanel->Init(this);
  if (_mouthShapePanel) {
    _mouthShapePanel->object->SetActive(false);
    _mouthShapePanel->ScaleContent();
  }
  _evalRepeatBtn->onClick.Add(this, [this] { wantsMore_ = true; });
  _wordModelPanel->Init(this, ScaleContentGO, NextStepButton->object);
  WaitWhileAway();
}

void VocabTeachingSession::InitCards() {
  _allWordsList = LessonContent().GetAllWordIndex();
  const std::vector<int> today = LessonContent().GetTodayWordIndex();
  // Only with IsLv1 set does this drop anything. The list may end up empty, which the slots and
  // the story both allow for.
  std::erase_if(_allWordsList, [&](int word) { return IsLv1 && !std::ranges::count(today, word); });
  ShuffleInPlace(_allWordsList);

  const int count = std::ssize(_allWordsList);
  TotalStar = kStarsPerWord * count;
  // One or two words get large cards, which need less enlarging: 2 × 0.9 / 1.15 is about 1.57
  // instead of 2.
  if (count <= 2) cardShowScale = kScaleOfLargeCards;
  LessonStars::S().RecordStartNum(count, true);
  Grid->InitCards(SlotsInUse(), count);
}

CardGrid::Slots VocabTeachingSession::SlotsInUse() const {
  // Four words use Slots[3] and nine use Slots[5], the last. The lower bound gives an empty list
  // Slots[0]; without it, 0 - 1 would wrap round to a huge index.
  return Slots[std::clamp<size_t>(_allWordsList.size(), 1, Slots.size()) - 1];
}

Routine VocabTeachingSession::ShowCards() {
  co_await Grid->TweenCards();
  NextStep();
}

void VocabTeachingSession::OnUpdate() {
  // While the lesson is paused or its content is hidden, the waits stand still, so no card or
  // button picks itself behind the child's back.
  if (IsInPause || !ScaleContentGO->IsShown()) return;
  NextStepButton->Tick();
  Grid->Tick();
  Pictures->Tick();
}

void VocabTeachingSession::PauseApp() {
  if (_mouthShapePanel) _mouthShapePanel->Pause();
}

void VocabTeachingSession::ResumeApp() {
  if (_mouthShapePanel) _mouthShapePanel->Resume();
}

void VocabTeachingSession::End() {
  Service<Physics2D>().fixedStep = kPhysicsStepAfterwards;
  GC();
}

void VocabTeachingSession::GC() {
  _wordModelPanel->GC();
  if (_mouthShapePanel) _mouthShapePanel->GC();
  Pictures->GC();
}

// --- The story ---

Routine VocabTeachingSession::Story() {
  // With no words the loop is skipped as well, and the story goes straight to its ending.
  if (!_allWordsList.empty()) co_await ChooseRecordMode();
  for (CurrentWord = 0; CurrentWord < std::ssize(_allWordsList); ++CurrentWord) {
    co_await PickCard();
    NextWord();
    if (usePhonics(WordIndex())) {
      co_await Round(_phonicsPanel->SetWord(WordIndex()), {.goesOn = true});
      Grid->Picked().WordText->SetText(NameOf(WordIndex()));
    }
    co_await Repeatable(&VocabTeachingSession::ReadTwice);
    co_await ShowPictures();
    co_await AwaitNextButton();
    co_await SpellWord();

    co_await RepeatTwoTurns();
    co_await RepeatMore();
    co_await Repeatable(&VocabTeachingSession::CloseWord);
    for (SceneObject* number : Numbers) number->Get<Animator>()->Play("Clear");
    for (SkeletonView* guest : Guests) guest->PlayThenLoop("munch", "idle");
    co_await Grid->ResetCardGrid();
    // The marks are switched off only after the cards are back, which leaves the "Clear" animation
    // time to be seen.
    for (SceneObject* mark : Refs<SceneObject>{Smiles[0], Smiles[1], Numbers[0], Numbers[1]})
      mark->SetActive(false);
  }
  HideContentGO();
  ShowWordCardOnModulesEnding(false);
}

Wait VocabTeachingSession::Repeatable(Routine (VocabTeachingSession::*stretch)()) {
  // A coroutine cannot be run a second time, so each return calls the member function again for a
  // fresh one. The pointer is captured by value because it is used after this function has ended.
  const auto onReturn = [=, this] { return AfterRule(this, (this->*stretch)()); };
  return Round((this->*stretch)(), {.onReturn = onReturn});
}

// Whichever card the child picks, it carries the next word.
Routine VocabTeachingSession::PickCard() {
  // There can be more words than slots. With eight words and six places, the first deal is used up
  // when CurrentWord is 6, and 8 - 6 = 2 new cards are dealt.
  if (Grid->AllDone()) {
    Grid->InitCards(SlotsInUse(), std::ssize(_allWordsList) - CurrentWord);
    co_await Grid->TweenCards();
  }
  SetTeacherAnimoji(IsLastCard() ? "lastone_command" : "flip_command");
  Grid->OfferCards();
  co_await Until([this] { return !Grid->IsOffering(); });

  // A word that is about to be built from its parts stays blank here, so that the card does not
  // give it away; Story writes it in after the phonics round.
  Grid->Picked().WordText->SetText(usePhonics(WordIndex()) ? "" : NameOf(WordIndex()));
  co_await Grid->BringForward(cardShowScale);
  co_await Grid->CardTurnOver(CardPicture(WordIndex()), level_.turnOverSeconds);
  // A pause that began while the card was turning holds the story here, before the word is read.
  co_await Until([this] { return !IsInPause; });
}

std::shared_ptr<Texture> VocabTeachingSession::CardPicture(int word) {
  return DownloadManager::S().GetDownloadedImage(LessonContent().GetLessonWordChoosePicUrl(word));
}

bool VocabTeachingSession::usePhonics(int wordIndex) const {
  // The test for the panel also protects Story, which calls it without a further check when this
  // returns true.
  return _isPhonics && _phonicsPanel &&
         LectureDataParser::EtymonConfigExist(*LessonData, std::to_string(wordIndex));
}

void VocabTeachingSession::NextWord() {
  // The last word's pictures and model must go before AddCard below brings in the new model.
  GC();
  takes_.NextItem();
  _wordStartTime = Now().time;
  ReportWord(WordIndex());
  // Not awaited: the model gets ready while the word is read, and ShowPictures asks later whether
  // there is one.
  StartRoutine(_wordModelPanel->AddCard(RecordOf(WordIndex())));
}

Routine VocabTeachingSession::ReadTwice() {
  co_await SayWord(WordIndex());
  co_await Seconds(1);
  co_await SayWordSlowly(WordIndex());
}

Routine VocabTeachingSession::ShowPictures() {
  co_await Seconds(0.8);
  if (GetModuleIsHaveLivePic()) {
    const Turn command = SetTeacherAnimoji("picture_command");
    // The card starts to leave while the teacher is still speaking. The two waits below therefore
    // take as long as the longer of the two, not their sum.
    const Tween cardLeaves = Pictures->ShiftCard(WordIndex());
    co_await command;
    co_await cardLeaves;
    co_await Seconds(1);
    co_await SayWordSlowly(WordIndex());
  } else if (level_.readsOverCard) {
    // Runs alongside the story, so the next button is on offer before this reading starts.
    Tell(ReadSlowlyLater());
  }

  if (_wordModelPanel->ModelExist()) _wordModelPanel->ShowModel();
}

Routine VocabTeachingSession::ReadSlowlyLater() {
  co_await Seconds(1);
  // A child who has already gone on should not hear this reading over what comes next.
  if (!NextStepButton->WasPressed()) SayWordSlowly(WordIndex());
}

Routine VocabTeachingSession::AwaitNextButton() {
  Pictures->ResetLiveDrag();
  // This also clears the press that ended the last word; otherwise the wait below would be over at
  // once.
  NextStepButton->Offer();
  readsOnTap_ = true;
  co_await Until([this] { return NextStepButton->WasPressed() && !IsInPause; });
  readsOnTap_ = false;
  IfAway({});  // she may still be reading it once more, and goes on
  Pictures->MakeInert();
  co_await LeaveByNextButton();
}

Routine VocabTeachingSession::LeaveByNextButton() {
  // The model is hidden completely before the panel is switched off and emptied, so it does not
  // vanish in plain view.
  co_await _wordModelPanel->HideModel();
  _wordModelPanel->object->SetActive(false);
  _wordModelPanel->GC();  // it is not shown again, and the mouth videos need the room
  NextStepButton->object->SetActive(false);
  AudioManager::S().PlayAudioClip("VocabTeachingSession/Continue", 0.3f);
}

void VocabTeachingSession::ShiftReading() {
  // Taps during a reading are dropped, so readings do not pile up. After a tap at 10 s with a clip
  // of 1.2 s, the next one counts from 11.2 s.
  if (!readsOnTap_ || Now().time < replayEnd_) return;
  replayEnd_ = Now().time + SayWord(WordIndex()).seconds;
}

Routine VocabTeachingSession::SpellWord() {
  const int word = WordIndex();
  ShowPlainWord();
  _wordAnim->SetAlpha(0);
  _wordAnim->SetText(NameOf(word));
  co_await Pictures->CartoonIn(word);

  // Where sounds are taught, a single word is spelt by letters and then by its phonemes if it has
  // them, while a phrase gets the phonemes alone, or neither if it has none. Elsewhere it is
  // letters for both.
  const bool byLetters = !level_.teachesSounds || !LabelSpelling::IsPhrase(word);
  const bool bySounds = level_.teachesSounds && LessonContent().PhonemeExist(word);
  if (byLetters) co_await LabelSpelling::ByLetters(this, word, _wordAnim);
  if (bySounds) co_await LabelSpelling::ByPhonemes(this, word, _wordAnim);

  co_await Seconds(0.5);
  _wordAnim->TweenWordColor();
  co_await SayWord(word);
  _wordAnim->HideWord();

  const Lecture::Word* record = RecordOf(WordIndex());
  // The order of the tests matters: the panel and the record may each be null and are used in the
  // last one. If any test fails, the cartoon simply stays.
  if (_mouthShapePanel && record && _mouthShapePanel->SetMouthShape(*record, *LessonData))
    co_await _mouthShapePanel->PlayInPlaceOf(Pictures->CartoonImageGO);
}

void VocabTeachingSession::ShowPlainWord() {
  WordText->SetText(NameOf(WordIndex()));
  WordText->color = wordColor_;
}

}  // namespace nimbra
