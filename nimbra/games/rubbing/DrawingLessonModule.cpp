/*
 * Takes the pages of a lesson through one loop: a page slides in veiled, a demonstration plays,
 * rubbing or time ends the wait, the veil clears, the line comes out below, the page is read and
 * both leave. Story keeps this order by awaiting each step. DrawingUI reports back through two
 * callbacks: a press ends the demonstration, and a finish becomes the move that Story waits for.
 * SetTextureRect fits page and strip to texture and screen, and the strip's later motion starts
 * from the place it leaves in _textBgOldPos.
 */
#include "nimbra/games/rubbing/DrawingLessonModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/book/PageWords.h"
#include "nimbra/props/Confetti.h"
#include "nimbra/props/NowAndThen.h"
#include "nimbra/props/PictureShape.h"

namespace nimbra {
namespace {

constexpr float ClearDirtyTime = 0.4f;
constexpr float TextDownTime = 0.8f;  // of a page's way in or out
constexpr float kStripTilt = -30;
constexpr float kFollows = 0.5f;      // of the brush's way to the finger, in a frame
constexpr float kBesideLine = 0.93f;  // the page's scale, so that it keeps clear of the buttons
constexpr float kRise = 0.7f;         // of what the line sinks: drawings hang above the page
enum Finish { kByTime, kByRubbing };

}  // namespace

void DrawingLessonModule::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("LineMove", LineMove)("PageRect", PageRect)("PageTexture", PageTexture);
  fields("Figures", Figures)("DrawingUI", DrawingUI)("TextBgRect", TextBgRect);
  fields("DrawingSpine", DrawingSpine)("Brush", Brush)("Effect", Effect)("Painter", Painter);
}

void DrawingLessonModule::OnInit() {
  GameModule::OnInit();
  _pageList = Shuffle(PagePool({.distinct = true, .coversInRange = true}));
  EndUnless(1, "page besides the cover", _pageList.size(), Spoken::BothSentences);
  FitToScreen(this, [this] { SetTextureRect(); });
  // A report without a finish makes no move, so Story goes on waiting. Story reacts with praise
  // only to kByRubbing.
  const auto upDeal = [this](bool finish, bool positive) {
    if (finish) MakeMove(positive ? kByRubbing : kByTime);
  };
  DrawingUI->Init({this, upDeal}, {this, [this] { DownDeal(); }});
}

void DrawingLessonModule::SetTextureRect() {
  const Vec2 share{0.9f, OnPad() ? 0.9f : 0.7f};
  const Vec2 room = kPageUnits * ScaleToFit(kPageUnits, share * object->Size());
  PageRect->SetSize(FitPicture(PageTexture->texture.get(), room));
  TextBgRect->SetWidth(room.x - 50);
  // Lines up the lower edges of strip and page: heights of 100 and 700 give -300, and both end at
  // -350.
  const Vec3 place{0, (TextBgRect->Size().y - PageRect->Size().y) / 2, 0};
  // Moves by the difference, not to the place itself, so a strip that is already out keeps its
  // distance when the layout is worked out again.
  Shift(TextBgRect, place - std::exchange(_textBgOldPos, place));
  DrawingUI->Radius = 0.12f * PageRect->Size().y;
}

// --- The story ---

Routine DrawingLessonModule::Story() {
  for (const int page : _pageList) {
    co_await ComeIn(page);
    demonstration_ = Tell(Demonstrate());
    co_await WaitForMove();

    ThrowConfetti(object);
    // The reaction is awaited after the veil has cleared, so the slow reading doesn't start before
    // it is over.
    const Turn praise = Move() == kByRubbing ? ReactTo(true) : Turn();
    co_await ClearTextureDirty(page);
    co_await praise;
    co_await SayPageSlowly(page);
    // Compares page numbers, so it relies on the list holding no page twice. The painter's delay
    // of 0.8 seconds ends within GoOut, which takes 1.2.
    if (page == _pageList.back()) {
      Effect->SetActive(true);
      Delay(TextDownTime, [this] { Cheer(); });
    }
    co_await GoOut();
  }
}

Routine DrawingLessonModule::ComeIn(int page) {
  PageTexture->texture = PictureOf(page);
  // Needs the new texture in place, since the page's size is fitted to it.
  SetTextureRect();
  DrawingUI->InitBase();
  TextBgRect->FindBelow<Text>()->SetText(Trim(LineOf(page)));
  co_await Over(TextDownTime, [this](float share) {
    PageRect->SetLocalPosition({Lerp(object->Size().x, 0.0f, LineMove.Evaluate(share)), 0, 0});
  });
}

Routine DrawingLessonModule::Demonstrate() {
  DrawingSpine->object->SetActive(true);
  co_await PointNowAndThen(DrawingSpine);
}

void DrawingLessonModule::OnLateUpdate() {
  // Has to be read before the brush is switched on. In its first frame the brush jumps to the
  // finger; after that it closes half the gap in a frame, 100 units to 50 and then 25.
  const bool appears = DrawingUI->IsRubbing() && !Brush->IsActive();
  Brush->SetActive(DrawingUI->IsRubbing());
  const Vec3 finger = DrawingUI->object->ToWorld(Vec3(DrawingUI->Finger(), 0));
  Brush->SetPosition(appears ? finger : Lerp(Brush->Position(), finger, kFollows));
}

// The first press on a page already rubs.
void DrawingLessonModule::DownDeal() {
  // Later presses on the same page find the demonstration stopped and change nothing here.
  if (!demonstration_.Running()) return;
  demonstration_.Stop();
  DrawingSpine->object->SetActive(false);
  DrawingUI->IsFinish = false;
}

Routine DrawingLessonModule::ClearTextureDirty(int page) {
  co_await Over(ClearDirtyTime, [this](float share) { DrawingUI->ClearDirty(share); });
  Figures->SetActive(true);
  if (Figures) figures_.Enliven(*PageTexture, *Figures, page);
  TextBgRect->SetActive(!Trim(LineOf(page)).empty());
  // Undoes the tilt that GoOut left on the strip for the page before.
  TextBgRect->SetLocalRotation(kNoRotation);
  // The strip starts no wider than the page less 50, so it is hidden behind it: a page of 800 and
  // a strip of 1000 give 0.75.
  const float behindPage = std::min((PageRect->Size().x - 50) / TextBgRect->Size().x, 1.0f);
  co_await Over(ClearDirtyTime, [&](float share) {
    const float way = Clamp01(LineMove.Evaluate(share));
    // A strip 120 high sinks by 50 while the page rises by 35, which leaves 20 units of the
    // strip's height out of the reckoning.
    const Vec3 apart{0, (TextBgRect->Size().y - 20) / 2 * way, 0};
    PageRect->SetLocalPosition(kRise * apart);
    PageRect->SetLocalScale(Lerp(1.0f, kBesideLine, way));
    TextBgRect->SetLocalPosition(_textBgOldPos - apart);
    TextBgRect->SetLocalScale(Lerp(behindPage, 1.0f, way));
  });
}

// He comes as the last page leaves, and stays.
void DrawingLessonModule::Cheer() {
  Painter->SetActive(true);
  Tween::Scale(Painter, 0, 0.35f).From().With(Ease::OutBack);
}

// The strip tilts and falls off the screen; half way down, the page sets off to the left.
Routine DrawingLessonModule::GoOut() {
  const Vec2 strip = TextBgRect->Size();
  const Vec3 from = TextBgRect->LocalPosition();
  // A quarter of the strip's length is half of it times the sine of the 30 degree tilt: that much
  // of it reaches up once it hangs askew.
  const Vec3 to{0, -0.5f * object->Size().y - 0.25f * strip.x - 0.32719472f * strip.y - 100, 0};
  const Vec3 page = PageRect->LocalPosition();
  co_await Over(1.5f * TextDownTime, [&](float share) {
    // Runs from 0 to 1.5, so that two motions of length 1 overlap: the strip falls from 0 to 1,
    // the page leaves from 0.5 to 1.5. The curve is asked outside 0 to 1 as well and has to hold
    // its end values there.
    const float time = 1.5f * share;
    // The curve played backwards: if it slows down towards its end, the fall starts slowly and
    // speeds up.
    const float fall = 1 - LineMove.Evaluate(1 - time);
    TextBgRect->SetLocalPosition(Lerp(from, to, fall));
    TextBgRect->SetLocalEuler({0, 0, Lerp(0.0f, kStripTilt, fall)});
    PageRect->SetLocalPosition(
        Lerp(page, page - Vec3(object->Size().x, 0, 0), LineMove.Evaluate(time - 0.5f)));
  });
  TextBgRect->SetActive(false);
  PageRect->SetLocalPosition({object->Size().x, 0, 0});  // or it would cross the leaving module
  PageRect->SetLocalScale(1);
  PageTexture->texture = nullptr;
  Figures->DestroyChildren();
  Figures->SetActive(false);
}

void DrawingLessonModule::ListAnswers(Answers& answers) const {
  if (!TakesMoves()) return;
  const Vec2 reach = 0.4f * PageRect->Size();
  std::vector<Vec2> zigzag;
  for (const float y : {0.9f, 0.3f, -0.3f, -0.9f}) {
    // The size grows by two a row, so the side changes each time: the first row runs from left to
    // right, the second back, and the stroke covers the page without a jump.
    const float side = zigzag.size() % 4 == 0 ? -1 : 1;
    zigzag.insert(zigzag.end(), {reach * Vec2(side, y), reach * Vec2(-side, y)});
  }
  answers.Stroke(DrawingUI->object, zigzag);
  answers.Stroke(DrawingUI->object, {-0.3f * reach, 0.3f * reach}, false);
}

}  // namespace nimbra
