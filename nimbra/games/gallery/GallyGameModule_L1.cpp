#include "nimbra/games/gallery/GallyGameModule_L1.h"

#include "engine/core/Fields.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/games/kit/PageAsking.h"

namespace nimbra {
namespace {

constexpr size_t kPictures = 4;
constexpr float kMoveSpeed = 144;
constexpr float kNoActionTime = 6;
constexpr Color kRightColor = Color::FromBytes(0xa9, 0xff, 0x86);

}  // namespace

void GallyGameModule_L1::Describe(Fields& fields) {
  GalleryWalk::Describe(fields);
  fields("Row", Row);
}

void GallyGameModule_L1::OnInit() {
  GalleryWalk::OnInit();
  HasLead = HandBudget{"GalleryGame_LV1", 6}.Spend();
  toAsk_ = DrawPages(ReadAloud(PagePool({.coversInRange = true})), kPictures);
  EndUnless(kPictures, "page besides the cover", toAsk_.size(), Spoken::BothSentences);

  for (const int page : toAsk_) {
    GalleryFrame& frame = HangNextInRow(page, FirstWordOf(page));
    frame.ShowWord();
    frame.CanClick = true;
    frame.ClickAction = {this, [this, &frame](JustClickBase*) { ClickItem(frame); }};
  }
}

Routine GallyGameModule_L1::Story() {
  co_await WalkIn(Ease::Linear);
  co_await Introduce();
  while (!toAsk_.empty()) co_await SpeakAndSelect();
  co_await WalkOut(Ease::Linear);
}

Routine GallyGameModule_L1::SpeakAndSelect() {
  // The hand needs a picture that stays in view for a while.
  AskFor(HasLead ? RandomInt(1, 3) : RandomInt(0, toAsk_.size()));
  co_await ReadAsked();
  WalkOn(kMoveSpeed);

  const auto showHand = [this] { TapHandOn(wanted_->object); };
  for (;;) {
    const bool handAtOnce = std::exchange(HasLead, false);
    if (handAtOnce) showHand();
    co_await WaitForMove({.after = {.showHand = handAtOnce ? 0 : kNoActionTime, .once = true},
                          .heldWhileSheSpeaks = true,
                          .showHand = showHand});
    errorCor.Stop();
    Settle();
    if (*Move()) break;
    errorCor = Tell(ErrorDeal());
  }

  Zibbo->PlayThenLoop("excited", "idle");
  PlaySound(kRightSound, kQuiet);
  co_await ReactTo(true);
}

Routine GallyGameModule_L1::ErrorDeal() {
  if (!IsTeacherSpeaking()) ReadAskedAgain();
  co_await Zibbo->Play("sad");
  WalkOn(kMoveSpeed);
}

void GallyGameModule_L1::ClickItem(GalleryFrame& frame) {
  const bool right = IsRight(frame.Index);
  if (!MakeMove(right)) return;
  PlaySound(kTapSound, kQuiet);
  Report(frame);
  if (right) Find(frame, kRightColor);
  frame.Pop();
}

}  // namespace nimbra
