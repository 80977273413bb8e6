/*
 * Runs a tapping game in rounds, one for each drawn word. OnInit draws the words and deals the
 * first, and Story then brings the monsters in, plays each round and ends with a celebration. A
 * tap reaches PointUpDeal, which makes the move that PlayRound is waiting for, so the two meet in
 * the base class and not in a call. DealMessage has to come before the monsters uncover, since it
 * sets what they show and which of them is right.
 */
#include "nimbra/games/monsters/WhoIsTrueGameModule.h"

#include "engine/core/Fields.h"
#include "engine/core/InTurn.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/games/monsters/WhoIsTrue_Click.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/props/PointingHand.h"

namespace nimbra {
namespace {

constexpr int kFewestWords = 3;
constexpr float kQuiet = 0.1f;
constexpr float kNearEnough = 50;  // to end the walk
constexpr float kReadAgainAfter = 4;
constexpr int kReadings = 4;  // every second one with the hand

}  // namespace

void WhoIsTrueGameModule::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("ItemParent", ItemParent)("DownBG", DownBG)("FireEffcet", FireEffcet);
  fields("ErrorColor", ErrorColor)("GameNum", GameNum)("MonsterSpeed", MonsterSpeed);
}

void WhoIsTrueGameModule::OnInit() {
  for (WhoIsTrue_Click* monster : ItemParent->FindAllBelow<WhoIsTrue_Click>()) {
    Items.push_back(monster);
    monster->Tapped.Add(this, [this, monster] { PointUpDeal(*monster); });
  }
  // They wait one screen's width to the left, and MonsterMove walks them back to zero.
  ItemParent->SetLocalPosition({-object->Size().x, 0, 0});
  Refs<SceneObject> drawn{DownBG};
  for (SceneObject* slot : ItemParent->Children()) drawn.emplace_back(slot);
  FitToScreen(this, drawn, [this] { SetItemPos(); });

  _useIndex = DrawDistinct(WordsToAsk(), GameNum);
  if (const int words = LessonContent().GetWordsCount(); words < kFewestWords) {
    EndUnless(kFewestWords, "word", words, Spoken::NoSentence);
  } else {
    EndUnless(1, "word", _useIndex.size(), Spoken::BothSentences);
    // The first word is dealt before the monsters walk in, so Story skips it. The check is needed
    // because front() of an empty vector is undefined.
    if (!_useIndex.empty()) DealMessage(_useIndex.front());
  }
  GameModule::OnInit();
}

void WhoIsTrueGameModule::SetItemPos() {
  constexpr float kGround = 0.27f;
  if (!OnPad()) {
    DownBG->SetAnchors(DownBG->AnchorMin(), {1, kGround});
    DownBG->SetOffsets({-10, 0}, {10, 0});
    for (SceneObject* slot : ItemParent->Children()) {
      slot->SetAnchors({0.5f, kGround}, {0.5f, kGround});
      slot->SetAnchoredPosition({0, -55});
      slot->SetLocalScale(1.3f);
    }
  }
  // Spreads the slots around the middle. On a width of 1400, x starts at -400 and the step is 400,
  // which gives -400, 0 and 400 for three; exchange hands out the old x and stores the next.
  float x = -object->Size().x * 2 / 7;
  const float step = -x;
  for (SceneObject* slot : ItemParent->Children())
    slot->SetAnchoredPosition({std::exchange(x, x + step), slot->AnchoredPosition().y});
}

std::vector<int> WhoIsTrueGameModule::WordsToAsk() { return WordPool({.emptyRangeIsAll = true}); }

std::vector<std::string> WhoIsTrueGameModule::LabelsFor(int word, int count) const {
  // The asked word goes first, because DealMessage gives label 0 to the right monster and one of
  // the others to each of the rest.
  std::vector<std::string> labels{NameOf(word)};
  for (const int other :
       WrongOnes(word, LessonContent().GetAllWordIndex(), count - 1, WordsLookAlike))
    labels.push_back(NameOf(other));
  return labels;
}

// --- The story ---

Routine WhoIsTrueGameModule::Story() {
  co_await MonsterMove();
  for (const int word : _useIndex) {
    if (word != _useIndex.front()) DealMessage(word);
    co_await PlayRound(word);

    RoutineHandle covering;
    // All signs turn at once and take equally long, so waiting for the last one waits for all. The
    // next deal must not start sooner, as the end of Cover would hide its labels.
    for (WhoIsTrue_Click* monster : Items) covering = Tell(monster->Cover());
    co_await covering;
  }
  co_await EndSen();
}

Routine WhoIsTrueGameModule::MonsterMove() {
  for (WhoIsTrue_Click* monster : Items) monster->MonsterSpine->Play("go", true);
  // Time is distance over speed: from -1400 the way is 1350, which takes 13.5 seconds at a speed
  // of 100. The last 50 units are skipped when the position is set to zero.
  const float way = -ItemParent->LocalPosition().x - kNearEnough;
  co_await Tween::MoveLocal(ItemParent, {-kNearEnough, 0, 0}, way / MonsterSpeed)
      .With(Ease::Linear);
  for (WhoIsTrue_Click* monster : Items) monster->MonsterSpine->PlayThenLoop("stop", "Idle");
  ItemParent->SetLocalPosition(Vec3(0));
  co_await NextFrame();
}

void WhoIsTrueGameModule::DealMessage(int word) {
  const Refs<WhoIsTrue_Click> monsters = Shuffle(Items);
  _currentRightItem = monsters.front();  // first: without any there are no labels, either
  const std::vector<std::string> labels = LabelsFor(word, monsters.size());
  // A label that reads like the right one counts as right too, so a round can have more than one
  // right monster. The readings, the hand and the answer given for the child still go by
  // _currentRightItem.
  for (size_t i = 0; i < monsters.size(); ++i)
    monsters[i]->Init(word, labels.at(i), i == 0 || ReadAlike(labels[i], labels[0]));
}

Routine WhoIsTrueGameModule::PlayRound(int word) {
  co_await SayWord(word);
  for (WhoIsTrue_Click* monster : Items) Tell(Show(monster));

  // The next tap need not wait for her answer to a wrong one.
  Completion reaction;
  do {
    // Help starts afresh after each wrong move, and gets the reaction to it so that the word is
    // not read over that answer.
    HelpWith(ReadAgain(word, reaction));
    co_await WaitForMove();
    reaction = ReactTo(*Move());
  } while (!*Move());
  co_await reaction;
}

Routine WhoIsTrueGameModule::Show(Ref<WhoIsTrue_Click> monster) {
  co_await monster->Uncover();
  PlaySound("AlbumSound/BGM_xiangce_BT", kQuiet);
  co_await monster->PopLabel();
}

Routine WhoIsTrueGameModule::ReadAgain(int word, Completion after) {
  WhoIsTrue_Click& right = *_currentRightItem;
  co_await after;
  // The wait starts once the right monster can be tapped, not while its sign still turns. With
  // four pauses before the readings and one after them, the child has at least 20 seconds before
  // the answer is given.
  co_await Until([&] { return right.CanClick; });
  for (int reading = 1; reading <= kReadings; ++reading) {
    co_await Seconds(kReadAgainAfter);
    const Completion hand = reading % 2 == 0 ? right.HandSpine->ShowLead() : Completion();
    co_await SayWord(word);
    co_await hand;
  }
  co_await Seconds(kReadAgainAfter);
  Delay(0, [this] { PointUpDeal(*_currentRightItem); });  // a move ends this routine
}

void WhoIsTrueGameModule::PointUpDeal(WhoIsTrue_Click& monster) {
  // A move that is not accepted changes nothing on the screen. The tap that ReadAgain makes for
  // the child takes this same path.
  if (!MakeMove(monster.IsRight)) return;
  monster.ShowResult(ErrorColor);
  if (!monster.IsRight) return;
  for (WhoIsTrue_Click* other : Items)
    if (other != &monster) other->MonsterSpine->PlayThenLoop("cheer", "Idle");
}

// Story has covered all the monsters by now, so Rejoice can open them again with new words.
Routine WhoIsTrueGameModule::EndSen() {
  FireEffcet->SetActive(true);
  co_await Seconds(0.5f);
  // Each holds up a word that was found.
  for (size_t i = 0; i < Items.size(); ++i) {
    const int word = InTurn(_useIndex, i);
    Tell(Items[i]->Rejoice(word, NameOf(word)));
  }
  co_await PlaySound("WhoIsTrueSound/BGM_huanhu", kQuiet);
}

void WhoIsTrueGameModule::ListAnswers(Answers& answers) const {
  if (!TakesMoves()) return;
  // Monsters that are still covered, or were already tapped in this round, are left out.
  for (const WhoIsTrue_Click* monster : Items)
    if (monster->CanClick) answers.Tap(monster->object, monster->IsRight);
}

}  // namespace nimbra
