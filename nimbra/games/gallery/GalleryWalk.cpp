#include "nimbra/games/gallery/GalleryWalk.h"

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "engine/io/Format.h"
#include "engine/motion/Tween.h"
#include "engine/screen/Screen.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/games/kit/PageAsking.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/book/PageWords.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/ContentRules.h"
#include "nimbra/props/ShowSoftly.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

constexpr float kZibboOnPhone = 1.5f;
constexpr float kWalkSeconds = 2;
constexpr float kWalkOnSeconds = 1.4f;
constexpr float kSettleSeconds = 0.5f;
constexpr int kInView = 3;         // pictures
constexpr float kUntilHop = 0.9f;  // of "walk_to_idle"
constexpr float kSlotToPicture = 1.3f;
// A page's figures are decoded at twice the size if one that is tapped grows much beyond this.
constexpr float kPictureHeight = 312;

}  // namespace

void GalleryWalk::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("Zibbo", Zibbo)("Row", Optional(Row))("Walls", Walls)("StartPos", StartPos)("EndPos",
                                                                                     EndPos);
  fields("toRight", _toRight)("Visitors", Visitors)("Line", Optional(Line));
}

void GalleryWalk::StartLesson() {
  const float width = object->Size().x;
  FitToScreen(this, [this, width] {
    Zibbo->object->SetLocalScale(OnPad() ? 1 : kZibboOnPhone);
    const float before = Rail().LocalScale().x, now = object->Size().x / width;
    Rail().SetLocalScale(now);  // three pictures are seen at a time
    Rail().SetAnchoredPosition(Rail().AnchoredPosition() * Vec2(now / before, 1));
    for (GalleryFrame* frame : frames_) SetHeight(*frame);
  });
  if (_toRight) {
    for (EndlessStrip* wall : Walls) {
      const Vec2 oneTile{wall->object->Child(0)->Size().x, 0};
      wall->object->SetAnchoredPosition(wall->object->AnchoredPosition() - oneTile);
    }
  }
  GameModule::StartLesson();
}

void GalleryWalk::ListAnswers(Answers& answers) const {
  if (!TakesMoves()) return;
  for (const GalleryFrame* frame : frames_)
    if (frame->CanClick) answers.Tap(frame->object, IsRight(frame->Index));
}

// --- The pictures ---

std::string GalleryWalk::FirstWordOf(int page) {
  return std::string(Trim(FirstWordOn(page).word()));
}

GalleryFrame& GalleryWalk::Hang(int page, std::string word, SceneObject* row, float x,
                                float width) {
  const Ref<SceneObject> picture = Instantiate("LessonModule/Gallery/Frame", row);
  picture->SetLocalPosition({x, 0, 0});
  const float scale = width / picture->Size().x;
  picture->SetLocalScale(scale);
  GalleryFrame& frame = *frames_.emplace_back(picture->Get<GalleryFrame>());
  frame.Show(page, PictureOf(page), std::move(word),
             ContentRules::ParsePoint(FirstWordOn(page).position()));
  frame.Enliven(figures_);
  SetHeight(frame);
  return frame;
}

// The same on any screen.
void GalleryWalk::SetHeight(GalleryFrame& frame) const {
  frame.SetHeight(kPictureHeight / (Rail().LocalScale().x * frame.object->LocalScale().x));
}

GalleryFrame& GalleryWalk::HangNextInRow(int page, std::string word) {
  const float slot = Row->Pitch = object->Size().x / 3;
  const int place = std::ssize(frames_) - 1;
  const float x =
      slot * (_toRight && place > 1 ? -place : place);  // they wait where they come from
  return Hang(page, std::move(word), Row->object, x, slot / kSlotToPicture);
}

GalleryFrame& GalleryWalk::FrameOf(int page) const {
  return **std::ranges::find(frames_, page, [](const GalleryFrame* frame) { return frame->Index; });
}

bool GalleryWalk::IsRight(int page) const { return PagesAreTwins(page, asked_); }

void GalleryWalk::AskFor(size_t turn) {
  asked_ = toAsk_.at(turn);
  toAsk_.erase(toAsk_.begin() + turn);
  wanted_ = &FrameOf(asked_);
  if (!wanted_->IsFound()) return;
  for (GalleryFrame* twin : frames_)
    if (IsRight(twin->Index) && !twin->IsFound()) wanted_ = twin;
}

void GalleryWalk::Find(GalleryFrame& frame, Color color) {
  frame.MarkFound(color);
  wanted_ = &frame;
}

void GalleryWalk::Report(const GalleryFrame& frame) const {
  UserDataManager::S().SendGallery(LineTapped(frame.Index, asked_), LineOf(asked_));
}

void GalleryWalk::Scroll(float speed) {
  if (!_toRight) speed = -speed;
  for (EndlessStrip* wall : Walls) wall->Speed = speed;
  for (SkeletonView* visitor : Visitors) visitor->Play(speed == 0 ? "idle" : "cheer", true);
  if (Row) Row->Speed = speed;
}

Turn GalleryWalk::ReadAsked() {
  if (Line) Dissolve(Line->object);
  const Turn reading = ReadAskedAgain();
  walk_.Stop();
  walk_ = Tell(WalkToAsked(std::min(kWalkOnSeconds, 0.9f * reading.seconds)));
  return reading;
}

Turn GalleryWalk::ReadAskedAgain() {
  const Turn reading = SayPage(asked_);
  if (!Line) return reading;
  Line->object->SetActive(true);
  Line->SetText(LineOf(asked_));
  Line->StartKaraoke(reading.seconds, true);
  return reading;
}

int GalleryWalk::PlaceOfAsked() const {
  const auto along = [this](const GalleryFrame* frame) {
    return frame->object->LocalPosition().x * (_toRight ? -1 : 1);
  };
  const float asked = along(&*wanted_);
  return std::ranges::count_if(frames_,
                               [&](const GalleryFrame* frame) { return along(frame) < asked; });
}

// Always on to other pictures, but for the first one that is asked for, if it is in view. In the
// end none is cut off by the edge.
Routine GalleryWalk::WalkToAsked(float seconds) {
  int place = PlaceOfAsked();
  float way = -std::abs(Row->SinceWrap());
  const int count = std::ssize(frames_);
  for (bool stays = !std::exchange(walked_, true); !stays || place >= kInView; stays = true) {
    place = (place + count - 1) % count;
    way += Row->Pitch;
  }
  if (way <= 0) co_return;

  Zibbo->Play("walk_out", true);
  for (SkeletonView* visitor : Visitors) visitor->Play("cheer", true);
  co_await Pass(way, seconds);
  Scroll(0);
  Zibbo->Play("speak_idle", true);
}

Routine GalleryWalk::Pass(float way, float seconds) {
  float passed = 0;
  co_await Over(seconds, [&](float share) {
    const float step = way * Eased(Ease::InOutSine, share) - passed;
    passed += step;
    for (EndlessStrip* wall : Walls) wall->Advance(_toRight ? step : -step);
    Row->Advance(_toRight ? step : -step);
  });
}

void GalleryWalk::Settle() {
  Scroll(0);
  const int place = PlaceOfAsked();
  const float since = std::abs(Row->SinceWrap());
  const bool goesOn = place >= kInView || (place > 0 && since > Row->Pitch / 2);
  walk_.Stop();
  walk_ = Tell(Pass(goesOn ? Row->Pitch - since : -since, kSettleSeconds));
}

// --- Zibbo ---

Routine GalleryWalk::WalkTo(Ref<SceneObject> place, Ease ease) {
  co_await Tween::Move(Zibbo->object, place->Position(), kWalkSeconds).With(ease);
  StandAt(*Zibbo->object, *place);
}

Routine GalleryWalk::WalkIn(Ease ease) {
  Zibbo->Play("walk_in", true);
  co_await WalkTo(StartPos, ease);
  const Completion standing = Zibbo->Play("walk_to_idle");
  co_await Seconds(kUntilHop);
  PlaySound("ZiboRun_GameSound/BGM_hl_tiao", kQuiet);
  co_await standing;
}

Routine GalleryWalk::Introduce() {
  Zibbo->Play("speak", true);
  const RoutineHandle show = Tell(ShowPictures());
  co_await PlaySound("GallerySpeak", 0.5f);
  show.Stop();
  Zibbo->Play("speak_idle", true);
}

// What he speaks of: first all of them, then how one is chosen.
Routine GalleryWalk::ShowPictures() {
  const size_t count = std::min<size_t>(kInView, frames_.size());
  for (size_t i = 0; i < count; ++i) {
    frames_[i]->Hop();
    co_await Seconds(0.5);
  }
  co_await Seconds(0.4);
  GalleryFrame& middle = *frames_[count / 2];
  for (;; co_await Seconds(1)) middle.Hop();
}

Routine GalleryWalk::WalkOut(Ease ease) {
  co_await WalkToEnd(ease);
  Zibbo->object->SetActive(false);
}

Routine GalleryWalk::WalkToEnd(Ease ease) {
  if (Line) ShowSoftly(*Line->object, false);
  Zibbo->Play("walk_out", true);
  co_await WalkTo(EndPos, ease);
}

void GalleryWalk::WalkOn(float speed) {
  walk_.Stop();
  Zibbo->Play("walk_out", true);
  Scroll(speed);
}

}  // namespace nimbra
