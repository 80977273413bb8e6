/*
 * Takes the words one by one: each is said, said slowly and then named in writing, after which
 * come its model and the mouth, if there are any, and the page turn. Story() waits for each step
 * in turn. LookAtModel() instead polls modelWasSeen_, which the panel's callbacks and the end of a
 * drag set from outside. GC() clears up between words and at the end.
 */
#include "nimbra/modules/vocabulary/words/ListenToItModule.h"

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/dialogs/MouthShapePanel.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/modules/vocabulary/model/WordModelPanel.h"
#include "nimbra/props/TurnPageGuildArea.h"

namespace nimbra {
namespace {

constexpr float kLookSeconds = 5;  // at an untouched model, or at the card in its place
constexpr float kSwipeSpeed = -10;

}  // namespace

void ListenToItModule::Describe(Fields& fields) {
  WatchingModule::Describe(fields);
  fields("NextStepButton", NextStepButton)("wordModelPanel", _wordModelPanel);
  fields("mouthShapePanel", Optional(_mouthShapePanel))("Ear", Ear);
  fields("WordText", WordText);
}

void ListenToItModule::OnInit() {
  WatchingModule::OnInit();
  GuildArea->OnDragEndAction = {
      this, [this](const PointerEvent&, float speed) { OnGuildAreaEndDrag(speed); }};
  LoadAvailablePagesRange();
  const std::vector<int> words = AvailableWords();
  // An empty list has no front or back to read.
  if (Require(1, "word", words.size())) {
    CartoonPicture->ShowStill(words.front());
    lastWord_ = words.back();
  }
  if (_mouthShapePanel) {
    _mouthShapePanel->object->SetActive(false);
    _mouthShapePanel->ScaleContent();
  }

  const Callback<> next{this, [this] { OnNextStepButtonClick(); }};
  _wordModelPanel->Init(this, CartoonImage_Rect, NextStepButton->object,
                        {this, [this] { modelWasSeen_ = true; }});
  // Leaving the model alone for that time has the same effect as a tap on the button.
  _wordModelPanel->SetCustomerNoActionCallBack(kLookSeconds, next);
  NextStepButton->onClick.Add(next);
  NextStepButton->object->SetActive(false);
}

Routine ListenToItModule::Story() {
  for (const int word : AvailableWords()) {
    GC();
    const Lecture::Word* record = RecordOf(word);
    // Not awaited, so the word can be said meanwhile; ModelExist() is asked only after both
    // readings.
    StartRoutine(_wordModelPanel->AddCard(record));
    ShowLivelyWord(word);
    // The name keeps its place but can't be seen until MoveText() raises the alpha.
    WordText->SetAlpha(0);
    Ear->SetActive(true);
    SlideIn(ContentGO);
    co_await Seconds(0.5);
    Nod(2);
    co_await SayWord(word);

    co_await Seconds(1);
    Nod(2);
    co_await SayWordSlowly(word);
    co_await MoveText();

    if (_wordModelPanel->ModelExist()) co_await LookAtModel();
    if (_mouthShapePanel && record && _mouthShapePanel->SetMouthShape(*record, *LessonData))
      co_await _mouthShapePanel->PlayInPlaceOf(CartoonImage_Rect);
    co_await AnimateAndTurnPage();
  }
  GC();
}

// Says nothing and reports the sentence as finished at once.
void ListenToItModule::SayEndSentence() { SentenceFinish(LessonSentenceType::END); }

// The name slides in from the right, and darkens.
Routine ListenToItModule::MoveText() {
  Ear->SetActive(false);
  // On a screen 2000 wide the name starts at x = 160. It ends at 0, whatever x it had before; y
  // and z stay.
  const float width = 0.08f * Stage::Current().ScreenSize().x;
  const Vec3 place = WordText->object->LocalPosition();
  co_await Over(0.5f, [&](float share) {
    WordText->SetAlpha(Lerp(0.5f, 1.0f, share));
    WordText->object->SetLocalPosition({width * (1 - share), place.y, place.z});
  });
  co_await Seconds(0.5);
}

Routine ListenToItModule::LookAtModel() {
  _wordModelPanel->ShowModel();
  NextStepButton->object->SetActive(true);
  NextStepButton->interactable = true;

  // A drag may have set this during the readings, which would end the wait at once.
  modelWasSeen_ = false;
  // Time counts only while the card is shown and starts again from 0 when it is hidden, so a child
  // who is busy with the model isn't cut short here.
  for (float cardTime = 0; !modelWasSeen_ && cardTime <= kLookSeconds; co_await NextFrame())
    cardTime = CartoonImage_Rect->IsShown() ? cardTime + Now().delta : 0;

  // Done however the wait ended, so that the picture is back for the steps that follow.
  NextStepButton->object->SetActive(false);
  _wordModelPanel->object->SetActive(false);
  _wordModelPanel->GC();
  CartoonImage_Rect->SetActive(true);
}

void ListenToItModule::OnNextStepButtonClick() {
  // Blocks a second tap while the model is being hidden. The flag is left to the callback, so
  // LookAtModel() doesn't go on at the tap itself.
  NextStepButton->interactable = false;
  _wordModelPanel->HideModel({this, [this] { modelWasSeen_ = true; }});
}

void ListenToItModule::OnGuildAreaEndDrag(float speed) {
  // Speeds below -10 turn the page: -12 does, -10 doesn't. A drag of any speed ends the look at
  // the model.
  if (speed < kSwipeSpeed) TurnPage();
  modelWasSeen_ = true;
}

void ListenToItModule::PauseApp() {
  if (_mouthShapePanel) _mouthShapePanel->Pause();
}

void ListenToItModule::ResumeApp() {
  if (_mouthShapePanel) _mouthShapePanel->Resume();
}

void ListenToItModule::GC() {
  _wordModelPanel->GC();
  if (_mouthShapePanel) _mouthShapePanel->GC();
  WatchingModule::End();
}

}  // namespace nimbra
