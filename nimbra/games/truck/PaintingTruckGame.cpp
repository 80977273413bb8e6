/*
 * Plays up to four rounds in which the child hears a page's line and taps its picture, which is
 * then loaded onto a truck. The page asked for is the last of `toAsk_`: `DealMessage` makes the
 * cards for it, `PlayRound` waits for the right tap, and `LoadTruck` carries the card off. `Judge`
 * handles the taps in between and ends the wait with `MakeMove`. `LayRow` computes the cards'
 * places and sizes from shared state, so it can be called again for a new screen size or during
 * the pop. `levelOne` switches the pace and some reactions.
 */
#include "nimbra/games/truck/PaintingTruckGame.h"

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/games/kit/PageAsking.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/props/Confetti.h"

namespace nimbra {
namespace {

constexpr size_t kRounds = 4;
constexpr float kQuiet = 0.2f;
constexpr float kPicturesOnPhone = 1.4f;
constexpr float kTruckOnPhone = 1.5f;
constexpr float kSlotToPicture = 1.2f;
constexpr float kItemMiddleSpace = 50;
constexpr float kBelt = -64;  // its upper side, on the rail
constexpr float kPopScale = 1.1f;
constexpr float kPopSeconds = 0.3f;
constexpr float kFlightSeconds = 0.3f;

}  // namespace

void PaintingTruckGame::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("Field", Field)("ItemScale", ItemScale)("bgCanMove", bgCanMove);
  fields.Operation("SpeakTheSentence", [this] { SpeakTheSentence(); });
}

void PaintingTruckGame::OnInit() {
  GameModule::OnInit();
  // `pages_` stays whole as the source of wrong pictures, while `toAsk_` shrinks by one a round.
  pages_ = ReadAloud(PagePool({.coversInRange = true}));
  EndUnless(rules_.fewestPages, "page besides the cover", pages_.size(), Spoken::BothSentences);
  toAsk_ = DrawPages(pages_, kRounds);
  if (rules_.levelOne) HasLead = rules_.hand.Spend();
  if (bgCanMove) Field->MoveLand();

  FitToScreen(this, [this] {
    scale_ = OnPad() ? ItemScale : kPicturesOnPhone;
    Field->FitInto(*object, OnPad() ? 1 : kTruckOnPhone);
    // Zero tells `LayRow` to measure again. The scale is set afresh above, because `MeasureRow`
    // may have reduced it for the former size.
    ItemWidth = 0;
    LayRow();
  });
}

// --- The story ---

Routine PaintingTruckGame::Story() {
  co_await Field->ShowSky();
  PlaySound("PaintingSound/qiche_01", kQuiet);
  co_await Field->DriveIn();
  if (!rules_.levelOne) HasLead = rules_.hand.Spend();

  while (!toAsk_.empty()) {
    DealMessage();
    co_await PlayRound();
    // The page must stay until `PlayRound` is over, as the reminder and `Judge` read it. It must
    // be gone before `LoadTruck`, which knows the last round by the empty list.
    toAsk_.pop_back();
    co_await LoadTruck();
  }

  co_await Celebrate();
  co_await Field->Play("5_tiaoshangche");
  co_await Field->Board();
  PlaySound("PaintingSound/PlanFly", kQuiet);
  co_await Field->TakeOff();
}

std::vector<int> PaintingTruckGame::PagesOfRound() const {
  std::vector<int> pages = WrongOnes(toAsk_.back(), pages_, rules_.pictures - 1, PagesAreTwins);
  // When there is no wrong picture to be had, page 0 joins the right one, so that level one still
  // shows two cards.
  if (pages.empty() && rules_.levelOne) {
    PrintError("Item count too Big");
    pages.push_back(0);
  }
  pages.push_back(toAsk_.back());
  return Shuffle(pages);
}

// Pictures that would fill the module's width shrink; their places don't.
void PaintingTruckGame::MeasureRow(float pictureWidth) {
  ItemWidth = pictureWidth * scale_ * kSlotToPicture;
  const int rounds = std::min<int>(pages_.size(), kRounds);
  // For a module 1080 wide with three pictures, the room is 360. A picture 200 wide at scale 1.4
  // takes a place of 336, and with the space 386, so the scale drops to (360 / 1.2 - 50) / 200 =
  // 1.25, while `ItemWidth` stays 336.
  const float room = object->Size().x / std::min<int>(rounds, rules_.pictures);
  if (!rules_.levelOne && room <= ItemWidth + kItemMiddleSpace)
    scale_ = (room / kSlotToPicture - kItemMiddleSpace) / pictureWidth;
}

void PaintingTruckGame::DealMessage() {
  const std::vector<int> pages = PagesOfRound();
  cards_.clear();
  pop_ = 1;
  for (const int page : pages) {
    FreightCard* card = FreightCard::Make(Field->Rail->Rect);
    card->Show(PictureOf(page));
    card->Index = page;
    // A twin of the page asked for counts as right too. `right_` starts as the page's own card,
    // for the hand to show, and `Judge` replaces it with the card that was tapped.
    card->IsRight = PagesAreTwins(page, toAsk_.back());
    card->OnlyWhile = [this] { return TakesMoves(); };
    card->ClickAction = {this, [this, card](JustClickBase*) { Judge(*card); }};
    if (page == toAsk_.back()) right_ = card;
    cards_.emplace_back(card);
  }
  LayRow();
}

void PaintingTruckGame::LayRow() {
  for (size_t place = 0; place < cards_.size(); ++place) {
    const Ref<FreightCard> card = cards_[place].Get();
    // A card that has left the rail is not pulled back, and the others keep their places because
    // the count still includes it.
    if (!card || card->object->Parent() != Field->Rail->Rect) continue;
    if (ItemWidth == 0) MeasureRow(card->object->Size().x);
    const float pitch = ItemWidth + kItemMiddleSpace * (rules_.levelOne ? scale_ : 1);
    // The height is reckoned at full pop, so that a popped card stands on the belt: 200 high at
    // scale 1, its middle is at 46 and its lower edge at 46 - 110 = -64.
    const float middle = kBelt + kPopScale * scale_ * card->object->Size().y / 2;
    card->object->SetLocalPosition({pitch * FromMiddle(place, cards_.size()), middle, 0});
    card->object->SetLocalScale(scale_ * (card->CanClick ? pop_ : 1));
  }
}

Routine PaintingTruckGame::PlayRound() {
  SpeakTheSentence();
  co_await Field->RailIn();
  // The exchange lets the hand appear in one round at most.
  if (std::exchange(HasLead, false)) TapHandOn(right_->object, rules_.levelOne ? 0 : 3);
  co_await PopUp();
  if (!rules_.levelOne) co_await TeacherQuiet();
  co_await WaitForMove({.after = {.remind = 5}, .heldWhileSheSpeaks = true, .remind = [this] {
                          SpeakTheSentence();
                        }});
}

Routine PaintingTruckGame::PopUp() {
  PlaySound("ZiboRun_GameSound/BT01", kQuiet);
  for (FreightCard* card : cards_) {
    card->Highlight->Start();
    // From here on the cards can be tapped, and `LayRow` applies `pop_` to those that can.
    card->CanClick = true;
  }
  co_await Over(kPopSeconds, [this](float share) {
    pop_ = Lerp(1.0f, kPopScale, Eased(Ease::OutElastic, share));
    LayRow();
  });
}

// Only the right tap is a move: after a wrong one the wait goes on.
void PaintingTruckGame::Judge(FreightCard& card) {
  // The tap is reported before it is judged, so wrong ones are sent as well.
  UserDataManager::S().SendSelectWordToTruck(LineTapped(card.Index, toAsk_.back()),
                                             LineOf(toAsk_.back()), UserDataManager::TimeStamp());
  if (card.IsRight) {
    right_ = &card;
    card.CanClick = false;
    card.Highlight->Stop();
    MakeMove();
    return;
  }
  if (!rules_.levelOne) StopHand();
  RestartIdleClock();
  card.Dim(scale_);
  PlaySound("PaintingSound/001a_o", kQuiet);
  Field->PlayThenIdle("7_tuocuo");
}

Routine PaintingTruckGame::LoadTruck() {
  const bool last = toAsk_.empty();
  if (!rules_.levelOne) PlaySound("PaintingSound/003PERFECT", kQuiet);
  // The reaction starts here and runs beside the loading; it is awaited at the end, except in the
  // last round without `levelOne`, which goes straight on to `Celebrate`.
  const Turn reaction = ReactTo(true);
  if (!last) Field->PlayThenIdle("3_huanhu1");
  if (last && !rules_.levelOne) Field->Play("4_huanhu2");

  const RoutineHandle flight = Tell(Field->Load(right_, rules_.pileStep, kFlightSeconds));
  // In level one the picture lands before the rail leaves; otherwise the two overlap.
  if (rules_.levelOne) co_await flight;
  co_await Field->RailOut();
  if (!last || rules_.levelOne) co_await reaction;
}

Routine PaintingTruckGame::Celebrate() {
  Field->EffectGo->SetActive(true);
  ThrowConfetti(object);
  if (rules_.levelOne) {
    Field->Play("4_huanhu2", true);
    co_await PlayCheer(0.5f);
    co_await Seconds(2);
  } else {
    PlaySound("PaintingSound/004huanhu", kQuiet);
    PlaySound("PaintingSound/002BYEBYE", kQuiet);
  }
}

void PaintingTruckGame::SpeakTheSentence() {
  // Once the last page is done there is nothing left to say, and `back()` needs a list that isn't
  // empty.
  if (!toAsk_.empty()) SayPage(toAsk_.back());
}

void PaintingTruckGame::ListAnswers(Answers& answers) const {
  if (!TakesMoves()) return;
  // A card tapped rightly has lost `CanClick`, so it is no longer offered.
  for (const FreightCard* card : cards_)
    if (card->CanClick) answers.Tap(card->object, card->IsRight);
}

}  // namespace nimbra
