/*
 * Plays up to two rows in which monsters ask for words and the child taps the pictures above them.
 * Story deals a row, brings it in, serves one monster after another and clears the scene. Serve
 * judges the taps and ends in HandOver, either by a right tap or through GiveAnswer after the
 * third wrong one. CurrendIndex is the word asked, and _starCount the stars the row can still
 * earn. Items and Cards run in parallel, so the index of a move serves both.
 */
#include "nimbra/games/vehicles/ShipitGameModule.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/games/vehicles/CargoMonster.h"
#include "nimbra/games/vehicles/ShipitItem.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/props/MovePart_UI.h"

namespace nimbra {
namespace {

constexpr int kRows = 2;
constexpr int kTries = 3;
constexpr IdleHelp kRepeat{.remind = 8};

constexpr float BGEnterTime = 0.5f;
constexpr float BGOutTime = 1;
constexpr float MonsterEnterTime = 1.5f;
constexpr float MonsterOutTime = 1.2f;
constexpr float StarOutTime = 0.5f;
constexpr float CardDownTime = 0.3f;
constexpr float SelectRightMoveTime = 0.3f;
constexpr float WordShowTime = 0.3f;
constexpr float ArrowOnceTime = 0.5f;

template <class Part>
void KeepFirst(Refs<Part>& parts, size_t count) {
  // Hides and drops parts from the end. With three parts and two words the third goes; a shorter
  // list stays as it is.
  for (; parts.size() > count; parts.pop_back()) parts.back()->object->SetActive(false);
}

}  // namespace

void ShipitGameModule::Describe(Fields& fields) {
  VehicleGame::Describe(fields);
  fields("LineAnim", LineAnim)("bgList", bgList)("Arrow", Arrow);
  fields("MonstersParent", MonstersParent)("Monsters", Monsters);
  fields("CardLayOut", CardLayOut)("Items", Items);
}

void ShipitGameModule::OnInit() {
  wordList = WordPool({.sorted = true, .emptyRangeIsAll = true});
  // Chosen pages keep their sorted order; without a choice the words come at random.
  if (AvailablePages.empty()) ShuffleInPlace(wordList);
  EndUnless(1, "word", wordList.size(), Spoken::NoSentence);

  // No row may need more words than there are, so the three lists are cut before the cards are
  // collected from Items.
  KeepFirst(bgList, wordList.size());
  KeepFirst(Monsters, wordList.size());
  KeepFirst(Items, wordList.size());
  for (ShipitItem* item : Items) {
    Cards.push_back(item->Card);
    item->FadeDeal(1);
  }
  TakeTaps(1);
  ShowBackground(0);
  // LayRow reads one entry for each item, so this must be filled before LayRow is handed over as
  // the callback.
  raised_.assign(Items.size(), 1);
  FitToScreen(this, [this] { LayRow(); });
  GameModule::OnInit();
}

// --- The story ---

Routine ShipitGameModule::Story() {
  // A single word gives one row instead of two.
  for (int row = 0; row < std::min<int>(kRows, wordList.size()); ++row) {
    // Shuffled once more, so the words aren't asked in the order the cards lie in.
    const std::vector<int> asked = Shuffle(DealRow());
    if (row == 0) co_await Glide(BGEnterTime, [this](float share) { ShowBackground(share); });
    co_await Enter();

    // Starts at one star for each word asked, and GiveAnswer takes one off: three words with one
    // given away leave two.
    _starCount = asked.size();
    for (size_t i = 0; i < asked.size(); ++i) {
      co_await Seconds(i == 0 ? 0.5f : 1);
      CurrendIndex = asked[i];
      co_await Serve(Monsters.at(i));
    }
    for (const CargoMonster* monster : Monsters) monster->Spine->Play("excited", true);
    LessonStars::S().FlyStar(_starCount);
    co_await Seconds(1.5f);
    co_await Leave();
  }
  co_await Glide(BGOutTime, [this](float share) { ShowBackground(1 - share); });
}

// The step is taken by value because Leave starts a glide without awaiting it; a reference to the
// caller's temporary would be dead by the next frame.
Routine ShipitGameModule::Glide(float seconds, std::function<void(float)> step) const {
  co_await Over(seconds, [&](float share) { step(Eased(LineAnim, share)); });
}

void ShipitGameModule::ShowBackground(float share) {
  for (MovePart_UI* part : bgList) part->SetProgress(share);
}

// The rows go on through the list, and begin it again at its end. Of words that look alike one
// waits for the next row, if there are others.
std::vector<int> ShipitGameModule::DealRow() {
  std::vector<int> words = UnlikeFirst(wordList, WordsLookAlike, Items.size());
  // Used words go to the back and the rest keep their order: of 1 2 3 4 5, a row of 1 2 3 leaves 4
  // 5 1 2 3, so the next one begins with 4 and 5.
  std::ranges::stable_partition(wordList,
                                [&](int word) { return !std::ranges::count(words, word); });
  ShuffleInPlace(words);
  for (int i = 0; i < std::ssize(Items); ++i) Items[i]->SetContent(words[i]);
  // Puts the new cards above the screen before they are laid out, ready for Enter to lower them.
  raised_.assign(Items.size(), 1);
  LayRow();
  return words;
}

float ShipitGameModule::CellSize() const {
  // The tighter direction decides. Four items in a width of 2000 allow 300, and a layout 500 high
  // allows 400, so the cell is 300.
  return std::min(object->Size().x / Items.size() - 200, CardLayOut->Size().y - 100);
}

void ShipitGameModule::LayRow() {
  const Vec2 room = object->Size();
  // Continuing with those numbers, 2000 - 1200 leaves 800, and a fifth of it, 160, is the gap.
  const float cell = CellSize(), spacing = (room.x - cell * Items.size()) / 5;
  for (int i = 0; i < std::ssize(Items); ++i) {
    SceneObject& item = *Items[i]->object;
    item.SetLocalScale(cell / item.Size().x);
    // A raised value of 1 lifts the card half the height and 100 more, 600 for a height of 1000; 0
    // puts it in its row.
    item.SetAnchoredPosition(
        {(cell + spacing) * FromMiddle(i, Items.size()), raised_[i] * (room.y / 2 + 100)});
  }
}

Routine ShipitGameModule::Enter() {
  for (const CargoMonster* monster : Monsters) monster->Spine->Play("walk_in", true);
  co_await Glide(MonsterEnterTime, [this](float share) { MonstersParent->SetProgress(share); });
  for (const CargoMonster* monster : Monsters) monster->Spine->PlayThenLoop("walk_to_idle", "idle");

  // The reference points into raised_, which must not be resized until the last card is down. The
  // cards drop one after the other, since each glide is awaited.
  for (float& raised : raised_) {
    PlaySound("ShipSound/WordShow");
    co_await Glide(CardDownTime, [&](float share) {
      raised = 1 - share;
      LayRow();
    });
  }
}

// The monsters take their pictures with them.
Routine ShipitGameModule::Leave() {
  for (const CargoMonster* monster : Monsters) {
    monster->Spine->Play("idle", true);
    monster->Sign->SetLocalScale(0);
  }
  co_await Seconds(0.1f);
  // Runs beside the monsters' exit and, at 0.5 against 1.2 seconds, ends before it. It finishes at
  // 1, the value OnInit sets at the start.
  Tell(Glide(StarOutTime, [this](float share) {
    for (ShipitItem* item : Items) item->FadeDeal(share);
  }));
  co_await Glide(MonsterOutTime, [this](float share) { MonstersParent->SetOutProgress(share); });
  co_await Seconds(0.1f);
}

// --- One monster ---

Routine ShipitGameModule::Serve(Ref<CargoMonster> monster) {
  monster->object->MoveToLast();
  monster->Want(CurrendIndex, NameOf(CurrendIndex), {.fontSize = 100});
  // The handle is kept because Beckon never ends by itself; HandOver stops it.
  beckoning_ = Tell(Beckon(monster));
  co_await SayWord(CurrendIndex);

  for (int errorTime = 1;; ++errorTime) {
    // After 8 seconds without a move the word is said again, and the wait goes on.
    co_await WaitForMove({.after = kRepeat, .heldWhileSheSpeaks = true, .remind = [this] {
                            SayWord(CurrendIndex);
                          }});
    if (TappedCard().Shows(CurrendIndex)) break;
    Items[*Move()]->Shake();
    // The third wrong tap still shakes its item, but then the answer is given without the sad
    // reaction.
    if (errorTime == kTries) co_return co_await GiveAnswer(monster);
    monster->React(false);
    ReactTo(false);
  }

  ReportWord(CurrendIndex);
  // The card is given before the praise, so it is already flying while the monster cheers.
  HandOver(TappedCard(), *monster);
  Items[*Move()]->ShowStar();
  monster->React(true);
  co_await ReactTo(true);
}

Routine ShipitGameModule::GiveAnswer(Ref<CargoMonster> monster) {
  --_starCount;
  // A card on a tray may show the same word or a twin of it, so CanDrag is tested too. One waiting
  // card must match, because the result is used without a check.
  const auto waits = [this](const CargoCard* card) {
    return card->CanDrag && card->Shows(CurrendIndex);
  };
  HandOver(**std::ranges::find_if(Cards, waits), *monster);
  co_await SayWord(CurrendIndex);
}

Routine ShipitGameModule::Beckon(Ref<CargoMonster> monster) {
  co_await Tween::Scale(monster->Sign, 1.0f, WordShowTime).With(LineAnim);
  co_await Seconds(0.1f);

  SceneObject& arrow = *Arrow->object;
  // One arrow serves all the monsters and moves to the tray of the one that asks.
  arrow.SetParent(monster->Tray);
  const auto lift = [&](float share) {
    // It rises by a third of its height: 30 for an arrow 90 high.
    arrow.SetAnchoredPosition({0, share * arrow.Size().y / 3});
  };
  co_await Glide(ArrowOnceTime, [&](float share) {
    Arrow->SetAlpha(share);
    lift(share);
  });
  // It starts by sinking, because the fade-in above has just left the arrow at the top.
  for (;;) {
    co_await Glide(ArrowOnceTime, [&](float share) { lift(1 - share); });
    co_await Glide(ArrowOnceTime, lift);
  }
}

void ShipitGameModule::HandOver(CargoCard& card, const CargoMonster& monster) {
  Give(card, CurrendIndex);
  // Stopped before the arrow is hidden, since a fade-in still running would make it visible again.
  beckoning_.Stop();
  Arrow->SetAlpha(0);
  PlaySound("PutDown", 0.2f);
  card.FlyTo(monster.Tray, SelectRightMoveTime, LineAnim);
}

}  // namespace nimbra
