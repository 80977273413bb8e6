/*
 * Plays up to four lines of the book as a row of empty slots above a mixed bank of word tiles.
 * `Story` lays out a line, lets `FillSentence` bring the bank in, and waits there until taps have
 * pushed `CurrentIndex` past the last slot. `ClickAction` judges a tap against that index, sends
 * the tile off and moves the index on, and `Land` lights the next slot once the tile has arrived.
 * The two tile lists run in parallel: the tile at a position carries the word of the slot at the
 * same position, and the hand relies on this.
 */
#include "nimbra/games/sentence/FillWordGameModule.h"

#include "engine/core/Fields.h"
#include "engine/core/InTurn.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/Sprite.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/games/kit/PageAsking.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/props/ShowAnew.h"
#include "nimbra/widgets/FillWordLayOut.h"

namespace nimbra {
namespace {

constexpr int kSentences = 4;
constexpr float kFirstHand = 1, kLaterHands = 8, kHandSeconds = 2.5f;

// The words of a line with their punctuation; any other sign parts them, as a space does.
std::vector<std::string> WordsOf(const std::string& line) {
  constexpr std::u32string_view kKept = U"'’()-,.!?\"";
  std::vector<std::string> words;
  std::u32string word;
  // The added space flushes the last word. "Stop: go on!" gives "Stop", "go" and "on!", while a
  // hyphen between two spaces becomes a word of its own.
  for (const char32_t character : DecodeUtf8(line + ' ')) {
    if (IsWordCharacter(character) || kKept.find(character) != kKept.npos) {
      word += character;
    } else if (!word.empty()) {
      words.push_back(EncodeUtf8(std::exchange(word, {})));
    }
  }
  return words;
}

}  // namespace

void FillWordGameModule::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("padLayOut", padLayOut)("phoneLayOut", phoneLayOut)("YanHuaEffect", YanHuaEffect);
  fields("Friend", Friend)("Artists", Artists);
  fields("BgSprites", BgSprites)("MoveDownTime", MoveDownTime)("MinWidth", MinWidth);
}

void FillWordGameModule::OnInit() {
  GameModule::OnInit();
  SetItemValue();
  pageList = PagePool({.distinct = true, .coversInRange = true});
  // Pages without a line leave before the draw, so they can't use up one of the four places.
  std::erase_if(pageList, [](int page) { return !HasLine(page); });
  pageList = DrawPages(pageList, kSentences);
  EndUnless(1, "page with a line", pageList.size(), Spoken::NoSentence);
}

void FillWordGameModule::SetItemValue() {
  SceneObject& rows = OnPad() ? *padLayOut : *phoneLayOut;
  rows.SetActive(true);
  // The rows are looked up by child index once, here, because `FillSentence` changes their order
  // for a while.
  downLayout = rows.Child(0)->Get<FillWordLayOut>();
  upLayout = rows.Child(1)->Get<FillWordLayOut>();
  DownPoint = rows.Child(2);
  // This is where the bank waits out of play: for a bank 300 high, y is -250. Its proper place is
  // stored below, before `SetShowSentence` first moves it away.
  DownPoint->SetAnchoredPosition({0, -downLayout->object->Size().y / 2 - 100});
  bankPlace_ = downLayout->object->AnchoredPosition();
}

void FillWordGameModule::ContentFadeIn() {
  SetShowSentence(pageList.front());
  GameModule::ContentFadeIn();
}

Routine FillWordGameModule::Story() {
  for (int turn = 0; const int page : pageList) {
    // `ContentFadeIn` has already laid out the first page, so that it is there as the screen fades
    // in.
    if (page != pageIndex) SetShowSentence(page);
    co_await FillSentence();
    Friend->PlayThenLoop("cheer", "idle");
    ShowAnew(*InTurn(Artists, turn++));
    co_await SayPage(page);
  }
  YanHuaEffect->SetActive(true);
  Friend->Play("cheer", true);
  co_await ReactTo(true);
}

// --- A sentence ---

void FillWordGameModule::SetShowSentence(int page) {
  pageIndex = page;
  CurrentIndex = 0;
  Dissolve(upLayout->object->Parent());
  downLayout->object->SetLocalPosition(DownPoint->LocalPosition());
  for (auto* tiles : {&fixedItemList, &aroundItemList})
    for (FillWord* tile : std::exchange(*tiles, {})) tile->object->Destroy();

  for (const std::string& word : WordsOf(LineOf(page))) {
    // Slot and tile are added in pairs, which keeps equal positions in both lists for the same
    // word.
    fixedItemList.push_back(MakeTile(*upLayout, word, nullptr));
    FillWord* tile = MakeTile(*downLayout, word, InTurn(BgSprites, sprite_Index++));
    tile->Tapped.Add(this, [this, tile] { ClickAction(*tile); });
    aroundItemList.push_back(tile);
  }
  for (FillWord* slot : fixedItemList) upLayout->AddChild(slot->object);
  // Just the order of the children in the bank is mixed; `aroundItemList` must stay in the order
  // of the sentence.
  for (FillWord* tile : Derange(aroundItemList)) downLayout->AddChild(tile->object);
  upLayout->ReLayout();
  downLayout->ReLayout();
}

FillWord* FillWordGameModule::MakeTile(FillWordLayOut& row, const std::string& word,
                                       std::shared_ptr<Sprite> sprite) {
  const auto tile = row.object->Child(0)->Clone(row.object)->Get<FillWord>();
  tile->object->SetActive(true);
  tile->SetContent(word, MinWidth, std::move(sprite));
  return tile;
}

Routine FillWordGameModule::FillSentence() {
  downLayout->object->SetSiblingIndex(1);
  co_await Tween::MoveAnchored(downLayout->object, bankPlace_, MoveDownTime + 0.8f)
      .With(Ease::OutElastic);
  downLayout->object->SetSiblingIndex(0);  // tiles fly as children of the sentence
  // `SetContent` locked the tiles, so until the bank has arrived `ListAnswers` offers none of
  // them.
  for (FillWord* tile : aroundItemList) tile->CanDrag = true;
  HighlightNext(kFirstHand);

  // The index moves on at the tap, not at the landing, so the last flight and the last spoken word
  // still have to be awaited.
  co_await Until([this] { return CurrentIndex == std::ssize(fixedItemList); });
  co_await flight_;
  co_await word_;
}

// --- A tap ---

bool FillWordGameModule::IsNext(const FillWord& tile) const {
  // Texts are compared, not tiles, so either of two equal words will do. `CurrentIndex` must be
  // below the number of slots; `ListAnswers` keeps to that because after the last slot no tile has
  // `CanDrag` left.
  return tile.ContentWord == fixedItemList[CurrentIndex]->ContentWord;
}

void FillWordGameModule::ListAnswers(Answers& answers) const {
  for (const FillWord* tile : aroundItemList)
    if (tile->CanDrag) answers.Tap(tile->object, IsNext(*tile));
}

// In "the dog saw the cat", the child may tap the second "the" first. It then changes places with
// the first one in `aroundItemList`, from position 3 to 0, and the hand will later point to the
// one that is still in the bank.
void FillWordGameModule::ClickAction(FillWord& tile) {
  if (!IsNext(tile)) {
    Tween::Shake(tile.object, 20, 0.2f);
    return RestartLead();
  }
  StopLead();
  // The slot's own word may be an equal one, which now belongs to the tapped one's slot.
  std::iter_swap(std::find(aroundItemList.begin(), aroundItemList.end(), &tile),
                 aroundItemList.begin() + CurrentIndex);
  FillWord* slot = fixedItemList[CurrentIndex++];
  slot->Highlight(false, upLayout->ItemScale());
  word_ = SayPageWord(pageIndex, DealStringSymbol(tile.ContentWord));
  tile.CanDrag = false;
  // The tile changes rows before its flight, since `Land` aims at the slot's local position in the
  // sentence. Keeping the world place avoids a jump.
  tile.object->SetParent(upLayout->object, Keep::World);
  flight_ = Tell(Land(&tile, slot));
  PlaySound("AlbumSound/BGM_xiangce_BT", 0.1f);
}

Routine FillWordGameModule::Land(Ref<FillWord> tile, Ref<FillWord> slot) {
  co_await tile->MoveTo(slot->object->LocalPosition(), MoveDownTime, upLayout->ItemScale());
  HighlightNext(kLaterHands);
}

void FillWordGameModule::HighlightNext(float handAfter) {
  if (CurrentIndex == std::ssize(fixedItemList)) return;
  fixedItemList[CurrentIndex]->Highlight(true, upLayout->ItemScale());
  leadTime = handAfter;
  RestartLead();
}

// --- The hand ---

void FillWordGameModule::RestartLead() {
  StopLead();
  leadCor = Tell(lead());
}

void FillWordGameModule::StopLead() {
  // A routine stopped while its hand is showing never gets to hide it, so the hands are hidden
  // here.
  leadCor.Stop();
  for (FillWord* tile : aroundItemList) tile->Leader->SetActive(false);
}

// The first wait of a sentence is 1 second and later ones are 8. A wrong tap starts the wait again
// with the current `leadTime`, so it stays at 1 if the first hand hasn't come yet. The tile is
// looked up after the wait, when `CurrentIndex` is still below the end: `ClickAction` stops this
// routine before it moves the index.
Routine FillWordGameModule::lead() {
  for (;;) {
    co_await Seconds(leadTime);
    leadTime = kLaterHands;
    const Ref<FillWord> tile = aroundItemList[CurrentIndex];
    tile->object->MoveToLast();
    tile->Leader->SetActive(true);
    co_await Seconds(kHandSeconds);
    tile->Leader->SetActive(false);
  }
}

}  // namespace nimbra
