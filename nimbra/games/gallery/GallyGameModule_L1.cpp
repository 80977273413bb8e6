#include "nimbra/games/gallery/GallyGameModule_L1.h"

#include "nimbra/framework/Extends.h"
#include "nimbra/learner/UserDataManager.h"

namespace nimbra {
namespace {

constexpr size_t kPictures = 4;
constexpr float kMoveSpeed = 144;
constexpr float kNoActionTime = 6;
constexpr Color kRightColor = Color::FromBytes(0xa9, 0xff, 0x86);

}  // namespace

void GallyGameModule_L1::OnInit() {
  GalleryWalk::OnInit();
  HasLead = HandBudget{"GalleryGame_LV1", 6}.Spend();
  useIndex = AtMost(kPictures, Shuffle(PagePool({.coversInRange = true})));
  EndUnless(kPictures, "page besides the cover", useIndex.size(), Spoken::BothSentences);

  for (const int page : useIndex) {
    GalleryFrame& frame = HangNextInRow(page, FirstWordOf(page));
    frame.ShowWord();
    frame.CanClick = true;
    frame.ClickAction = {this, [this, &frame](JustClickBase*) { ClickItem(frame); }};
  }
}

Routine GallyGameModule_L1::Story() {
  co_await WalkIn(Ease::Linear);
  co_await Introduce();
  while (!useIndex.empty()) co_await SpeakAndSelect();
  co_await WalkOut(Ease::Linear);
}

Routine GallyGameModule_L1::SpeakAndSelect() {
  // The hand needs a picture that stays in view for a while.
  const auto next = useIndex.begin() + (HasLead ? RandomInt(1, 3) : RandomInt(0, useIndex.size()));
  asked_ = *next;
  useIndex.erase(next);
  co_await ReadAsked();
  WalkOn(kMoveSpeed);

  const auto showHand = [this] { TapHandOn(FrameOf(asked_).object); };
  for (;;) {
    const bool handAtOnce = std::exchange(HasLead, false);
    if (handAtOnce) showHand();
    co_await WaitForMove({.after = {.showHand = handAtOnce ? 0 : kNoActionTime, .once = true},
                          .heldWhileSheSpeaks = true,
                          .showHand = showHand});
    errorCor.Stop();
    Settle();
    if (Move() == asked_) break;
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
  if (!MakeMove(frame.Index)) return;
  PlaySound(kTapSound, kQuiet);
  if (frame.Index == asked_) frame.MarkFound(kRightColor);
  UserDataManager::S().SendGallery(LineOf(frame.Index), LineOf(asked_));
  frame.Pop();
}

}  // namespace nimbra
