#include "nimbra/games/gallery/GalleryGameModule_3Selects.h"

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/book/PageWords.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

constexpr size_t kPictures = 3;
constexpr float kPicturesInView = 3.5f;
constexpr float kPitch = 1.1f;    // in pictures
constexpr float kInFrame = 0.9f;  // so that the frames, which reach beyond them, leave a gap
constexpr float kSlideSeconds = 3;
constexpr IdleHelp kIdleHelp{.remind = 4, .answer = 12};
constexpr Color kErrorColor = Color::FromBytes(144, 144, 144);
constexpr Color kHideColor = Color::FromBytes(255, 255, 255, 84);
constexpr int kTapsInAnHour = 3600;

// Of the utterance.
std::string WordIdOf(int page) { return std::string(Trim(FirstWordOn(page).pronunciation())); }

}  // namespace

void GalleryGameModule_3Selects::Describe(Fields& fields) {
  GalleryWalk::Describe(fields);
  fields("Panels", Panels);
}

void GalleryGameModule_3Selects::OnInit() {
  GalleryWalk::OnInit();
  pageIndexs = Shuffle(PagePool({.needsWords = true}));
  std::erase_if(pageIndexs, [this](int page) {
    return !LectureDataParser::TryGetAnimoji(LessonData->config(), WordIdOf(page));
  });
  EndUnless(1, "page with a word to tap", pageIndexs.size(), Spoken::BothSentences);
  if (!pageIndexs.empty()) SetItemContent(pageIndexs[0], 0);
}

Routine GalleryGameModule_3Selects::Story() {
  co_await WalkIn(Ease::Linear);
  co_await Introduce();
  HasLead = HandBudget{"GalleryGameModule_3Selects", 4}.Spend();
  co_await PlayRound();
  for (size_t round = 1; round < pageIndexs.size(); ++round) {
    co_await LoopPanelMove(pageIndexs[round]);
    co_await PlayRound();
  }
}

// A new panel with that page, and the first others of the playing order. Those that have its word,
// too, come only when the rest don't suffice.
void GalleryGameModule_3Selects::SetItemContent(int page, float x) {
  asked_ = page;
  std::vector<int> shown = UnlikeFirst(pageIndexs, PagesAreTwins);
  std::erase(shown, page);
  std::ranges::stable_partition(shown, [this](int other) { return !IsRight(other); });
  shown = AtMost(kPictures - 1, std::move(shown));
  shown.push_back(page);

  panel_ = SceneObject::Make("Panel", Panels);
  panel_->SetLocalPosition({x, 0, 0});
  frames_.clear();
  const float width = RailWidth() / kPicturesInView;
  for (const int one : Shuffle(shown)) {
    const float slot = FromMiddle(frames_.size(), shown.size());
    GalleryFrame& frame =
        Hang(one, FirstWordOf(page), panel_, slot * width * kPitch, kInFrame * width);
    frame.ClickAction = {this, [this, &frame](JustClickBase*) { ClickItemDeal(frame); }};
  }
}

Routine GalleryGameModule_3Selects::PlayRound() {
  co_await SayAskedWord();
  for (GalleryFrame* frame : frames_) frame->CanPlay(true);
  if (std::exchange(HasLead, false)) {
    Lead().Follow(FrameOf(asked_).object);
    Lead().StartLead(kTapsInAnHour);  // it stays until the child taps
  }
  co_await WaitForMove({.after = kIdleHelp,
                        .heldWhileSheSpeaks = true,
                        .remind = [this] { SayAskedWord(); },
                        .answer = [this] { ClickItemDeal(FrameOf(asked_)); }});

  Zibbo->PlayThenLoop("excited", "speak_idle");
  PlaySound(kRightSound, kQuiet);
  co_await ReactTo(true);
}

Turn GalleryGameModule_3Selects::SayAskedWord() { return SayUtterance(WordIdOf(asked_)); }

bool GalleryGameModule_3Selects::IsRight(int page) const {
  const std::string picture = LessonContent().GetStoryPagePicFinalUrl(page);
  return page == asked_ || HasWord(page, FirstWordOf(asked_)) ||
         (!picture.empty() && picture == LessonContent().GetStoryPagePicFinalUrl(asked_));
}

// Only the right tap is a move: after a wrong one the wait and its clock go on.
void GalleryGameModule_3Selects::ClickItemDeal(GalleryFrame& frame) {
  PlaySound(kTapSound, kQuiet);
  StopHand();
  frame.CanPlay(false);
  frame.Swell();
  if (!IsRight(frame.Index)) {
    Zibbo->PlayThenLoop("sad", "speak_idle");
    return frame.SetColor(kErrorColor);
  }

  frame.MarkFound();
  for (GalleryFrame* other : frames_)
    if (std::exchange(other->CanClick, false)) other->SetColor(kHideColor);  // wrong ones stay grey
  MakeMove();
}

Routine GalleryGameModule_3Selects::LoopPanelMove(int page) {
  const float width = RailWidth();
  const Ref<SceneObject> old = panel_;
  SetItemContent(page, width);
  co_await Zibbo->Play("turn_around");

  WalkOn(object->Size().x / kSlideSeconds);
  Tween::MoveLocal(old, {-width, 0, 0}, kSlideSeconds).With(Ease::Linear);
  co_await Tween::MoveLocal(panel_, Vec3(0), kSlideSeconds).With(Ease::Linear);
  Scroll(0);
  old->Destroy();
  Zibbo->PlayThenLoop("turn_around02", "speak_idle");
}

}  // namespace nimbra
