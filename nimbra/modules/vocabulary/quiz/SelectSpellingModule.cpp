/*
 * Plays one round per word: a drawing is set out, its word and some wrong ones stand on tiles, and
 * the right tile earns stars and brings the colours. Story sets out the word, opens the tiles and
 * waits, while the tiles call back to have their words read and, on success, to fill chosen_,
 * which ends the wait. The length of that reading then times the reward. StartNum is shared:
 * SetOut restores it, the tiles lower it and Reward pays it out.
 */
#include "nimbra/modules/vocabulary/quiz/SelectSpellingModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/ColouringPicture.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/modules/vocabulary/quiz/SelectWordDragItem.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr int kStarsPerWord = 3;
constexpr float kShakeEvery = 4;
constexpr float kHopSeconds = 0.35f, kLineSeconds = 0.6f;  // the pencil's
constexpr float kLineAt = -92;                             // from the word's middle
constexpr float kPencilLength = 200;

}  // namespace

void SelectSpellingModule::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("Board", Board)("Exercise", Exercise)("Colouring", Colouring)("WordText", WordText)("Item",
                                                                                             Item);
  fields("ShowTime", ShowTime)("MoveImage", MoveImage)("StartPos", StartPos)("EndPos", EndPos);
  fields("Underline", Underline);
}

void SelectSpellingModule::OnInit() {
  LessonModule::OnInit();
  LoadAvailablePagesRangeUnSort();
  words_ = AvailableWords();
  TotalStar = kStarsPerWord * std::ssize(words_);
  WaitWhileAway();
  Board->SetActive(Require(1, "word", words_.size()));
  // The first word is set out here already, so Story does it only from the second word on. The
  // check keeps front() from being called on an empty list.
  if (!words_.empty()) SetOut(words_.front());
}

void SelectSpellingModule::StartLesson() {
  AudioManager::S().PlayBGM("BGM_tianzi", 0.2f, 1, true);
  LessonModule::StartLesson();
}

void SelectSpellingModule::End() {
  Colouring->Clear();
  AudioManager::S().StopBGM(0.5f);
}

// --- The story ---

Routine SelectSpellingModule::Story() {
  for (size_t i = 0; i < words_.size(); ++i) {
    if (i > 0) {
      // Called while Exercise still shows the old word, before SetOut replaces it.
      Dissolve(Exercise);
      SetOut(words_[i]);
    }
    ReportWord(CurrentWord);
    if (i == 0) co_await SetTeacherAnimoji("command_sentence");
    // Tiles take taps before they are opened, so the word may have been found during the opening
    // sentence. Then they stay as they are, and the wait below ends at once.
    if (!chosen_) OpenTiles();
    co_await Round(WaitForChoice(), {.onReturn = [this] { return ExplainAgain(); }});
    co_await Round(Reward(), {.goesOn = true});
  }
  HideContentGO();
  ShowWordCardOnModulesEnding(false);
}

void SelectSpellingModule::SetOut(int word) {
  CurrentWord = word;
  StartNum = kStarsPerWord;
  // A reading left from the last word would end the next wait immediately.
  chosen_.reset();
  // The underline runs on its own beside Reward. It has to stop before the line is hidden, or it
  // could show the line again under the new word.
  underlining_.Stop();
  Underline->SetActive(false);
  Colouring->Show(word);
  WordText->SetText(NameOf(word));
  PlateOf(*WordText->object).SetActive(true);

  // One fewer than there are tiles, which leaves a place for the right word.
  std::vector<int> options = OtherWords(std::ssize(Item) - 1);
  // The added one lets the right word stand last as well: between two others it has the places 0,
  // 1 and 2.
  options.insert(options.begin() + RandomInt(0, std::ssize(options) + 1), word);
  for (size_t i = 0; i < Item.size(); ++i) {
    // A short lesson may not yield enough words, and then the tiles left over are hidden.
    Item[i]->object->SetActive(i < options.size());
    if (i < options.size()) Item[i]->SetText(*this, NameOf(options[i]), options[i]);
  }
}

// From as many of the lesson's first words as the module has; the rest fill up. What the drawing
// could also mean comes last of all.
std::vector<int> SelectSpellingModule::OtherWords(int count) const {
  // If the module has four words and the lesson ten, the first four are drawn ahead of the other
  // six. CurrentWord is removed only after both draws; taken out earlier, it could come back with
  // the second, which leaves out just what is already in the list.
  const std::vector<int> all = LessonContent().GetAllWordIndex();
  std::vector<int> others = DrawDistinct(AtMost(words_.size(), all), all.size());
  const std::vector<int> rest = DrawDistinct(all, all.size(), others);
  others.insert(others.end(), rest.begin(), rest.end());
  std::erase(others, CurrentWord);
  return WrongFirst(CurrentWord, others, WordsLookAlike, count);
}

void SelectSpellingModule::OpenTiles() {
  Tween::Move(MoveImage->object, EndPos->Position(), 0.5f).With(Ease::InOutBack);
  ResectShake();
  for (SelectWordDragItem* tile : Item) tile->Movable = true;
}

// The first tile can speak for the rest: it has a word in each round, and OpenTiles makes them all
// movable together.
bool SelectSpellingModule::TakesMoves() const {
  return Board->IsActive() && Item.front()->Movable && !chosen_ && !IsInPause;
}

// Ends with the right choice, or when the child has gone away.
Routine SelectSpellingModule::WaitForChoice() {
  for (; !chosen_ && !IsInPause && !StopIfAway(); co_await NextFrame()) {
    // The clock stands still while CanShake is off, that is from the reading of a word until
    // ResectShake. So the tiles wobble four seconds after the last one went home, at the earliest.
    if (!CanShake || (RecordTime += Now().delta) < kShakeEvery) continue;
    RecordTime = 0;
    for (const SelectWordDragItem* tile : Item) Tween::Shake(tile->object);
  }
}

Routine SelectSpellingModule::ExplainAgain() {
  co_await CoroutineSentence("session_rule");
  SayWord(CurrentWord);
  co_await WaitForChoice();
}

// Needs chosen_ to be set. The stars wait for the end of the reading, while the reaction runs
// beside the colouring and is awaited last, so that it is over before the next word.
Routine SelectSpellingModule::Reward() {
  underlining_ = Tell(DrawUnderline(chosen_->seconds));
  co_await Seconds(chosen_->seconds);
  LessonStars::S().FlyStar(StartNum);
  const Turn reaction = ReactTo(true);
  PlateOf(*WordText->object).SetActive(false);

  co_await Colouring->ColourIn(ShowTime);
  Colouring->CartoonImage->Show(CurrentWord);
  co_await Colouring->CartoonImage->Play();
  co_await reaction;
}

// While the word is read the pencil walks along below it, head down, and draws a line from end to
// end with its tip.
Routine SelectSpellingModule::DrawUnderline(float seconds) {
  SceneObject* pencil = MoveImage->object;
  const float length = WordText->ShownSize().x;
  const Vec3 from = WordText->object->ToWorld({-length / 2, kLineAt, 0});
  const Vec3 to = WordText->object->ToWorld({length / 2, kLineAt, 0});
  // The way from the pencil's tip to its own position, 200 units further down. It is converted
  // through the word's space, so it follows the scale of the word.
  const Vec3 below = WordText->object->ToWorld({-length / 2, kLineAt - kPencilLength, 0}) - from;
  MoveImage->Play("point", true);
  co_await Tween::Move(pencil, from + below, kHopSeconds).With(Ease::InOutSine);
  Underline->SetActive(true);
  Underline->SetPosition(from);
  // The hop is taken off, so that the line ends with the reading: 1.5 seconds leave 1.15 for it. A
  // reading of 0.5 would leave 0.15, and the line takes its minimum of 0.6.
  co_await Over(std::max(seconds - kHopSeconds, kLineSeconds), [&](float share) {
    // Width and pencil use the same share, which keeps the tip at the growing end.
    Underline->SetWidth(length * share);
    pencil->SetPosition(glm::mix(from, to, share) + below);
  });
  MoveImage->PlayThenLoop("cheer", "idle");
  co_await Tween::Move(pencil, StartPos->Position(), kHopSeconds).With(Ease::InOutSine);
}

// --- For its tiles ---

Turn SelectSpellingModule::TeacherSpeakWord(int index) {
  // The tiles keep still until ResectShake is called. SelcetRight stores the returned turn as the
  // choice.
  CanShake = false;
  return SayWord(index);
}

void SelectSpellingModule::ResectShake() {
  CanShake = true;
  RecordTime = 0;
}

// Called once a tile has been placed. A tile still held goes back by BackState and not by its own
// rejection, so it costs no star and does not start the wobble again. SetText allows dragging
// again for the next word.
void SelectSpellingModule::ItemNoMove() {
  for (SelectWordDragItem* tile : Item) {
    tile->CanDrag = false;
    if (tile->IsDraging()) tile->BackState();  // in the child's other hand
  }
}

void SelectSpellingModule::ListAnswers(Answers& answers) const {
  if (!TakesMoves()) return;
  for (const SelectWordDragItem* tile : Item)
    if (tile->object->IsShown()) answers.Drag(tile->object, WordText->object, tile->IsRight());
}

}  // namespace nimbra
