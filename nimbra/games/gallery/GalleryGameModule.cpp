#include "nimbra/games/gallery/GalleryGameModule.h"

#include "engine/core/Fields.h"
#include "engine/io/Format.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/games/kit/PageAsking.h"

namespace nimbra {
namespace {

constexpr size_t kRounds = 4;
constexpr size_t kPictures = 5;
constexpr float kBeforeHand = 3;

}  // namespace

void GalleryGameModule::Describe(Fields& fields) {
  GalleryWalk::Describe(fields);
  fields("Row", Row)("lpSpeed", _lpSpeed).Operation("OnlySpeak", [this] { OnlySpeak(); });
}

void GalleryGameModule::OnInit() {
  GalleryWalk::OnInit();
  for (const int page : ChoosePages()) {
    GalleryFrame& frame = HangNextInRow(page, Replace(FirstWordOf(page), ".", ""));
    frame.CanClick = true;
    frame.Pressed.Add(this, [this, &frame] { ClickAction(frame); });
  }
  Require(kRounds, "page with a word to tap", toAsk_.size());
}

// Gives the pages to hang: those of a range in any order, those of the book in its own.
std::vector<int> GalleryGameModule::ChoosePages() {
  std::vector<int> pages = ReadAloud(PagePool({.needsWords = true}));
  const bool ranged = HasPagesRange() && !pages.empty();
  if (!ranged) pages = ReadAloud(PagePool({.needsWords = true, .ignoresRange = true}));

  pages = DrawPages(pages, kPictures);
  toAsk_ = AtMost(kRounds, pages);
  if (!ranged) {
    std::ranges::sort(pages);
    std::ranges::sort(toAsk_);
  }
  return pages;
}

void GalleryGameModule::StartLesson() {
  GalleryWalk::StartLesson();
  HasLead = HandBudget{"GalleryGame"}.Spend();
}

Routine GalleryGameModule::Story() {
  Print("GameStart");
  co_await WalkIn(Ease::Default);
  if (toAsk_.size() == kRounds) {
    co_await Introduce();
    while (!toAsk_.empty()) co_await PlayRound();
  }
  Print("walkout");
  Tell(JoinParty());
}

Routine GalleryGameModule::JoinParty() {
  co_await WalkToEnd(Ease::Default);
  Zibbo->Play("dance", true);
}

Routine GalleryGameModule::PlayRound() {
  // The hand needs a picture that is in view.
  AskFor(HasLead ? 0 : RandomInt(0, toAsk_.size()));
  Zibbo->Play("speak_idle", true);
  co_await ReadAsked();

  if (std::exchange(HasLead, false)) {
    TapHandOn(wanted_->object, kBeforeHand);
  } else {
    WalkOn(_lpSpeed);
  }
  co_await WaitForMove(
      {.after = {.remind = 6}, .heldWhileSheSpeaks = true, .remind = [this] { ReadAskedAgain(); }});

  sad_.Stop();
  readingEnds_ = 0;
  Settle();
  PlaySound(kRightSound, kQuiet);
  ReactTo(true);
  co_await Zibbo->PlayThenLoop("excited", "idle");
}

// Only the right tap is a move: after a wrong one the wait goes on.
void GalleryGameModule::ClickAction(GalleryFrame& frame) {
  Print("pointerPress - {0}", frame.object->name);
  frame.Pop(0.05f);
  if (!TakesMoves()) return;
  PlaySound(kTapSound, kQuiet);
  StopHand();
  Report(frame);
  if (IsRight(frame.Index)) {
    Find(frame);
    MakeMove();
  } else {
    if (!sad_.Running()) sad_ = Tell(BeSad());
    ReactTo(false);
  }
}

Routine GalleryGameModule::BeSad() {
  SetLoop(true);
  co_await Zibbo->Play("sad");
  WalkOn(_lpSpeed);
  ReadAgain();
}

void GalleryGameModule::ReadAgain() {
  if (Now().time < readingEnds_) return;
  readingEnds_ = Now().time + ReadAskedAgain().seconds;
  RestartIdleClock();
}

void GalleryGameModule::OnlySpeak() {
  if (TakesMoves()) ReadAgain();
}

}  // namespace nimbra
