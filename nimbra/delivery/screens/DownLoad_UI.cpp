/*
 * Animates a waiting screen and draws its progress line. OnCreate starts the two flights and the
 * endless routine, which fits the parts to the canvas at the end of the first frame and then
 * scrolls the layers. Until that fitting the full length of the line is zero, so SetLineWidth
 * gives it no width.
 */
#include "nimbra/delivery/screens/DownLoad_UI.h"

#include "engine/core/Fields.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/UIManager.h"

namespace nimbra {
namespace {

constexpr float kShortestLine = 40;

// Sets only the scale and leaves the size alone: an object 200 wide that should appear 100 wide
// gets a scale of 0.5.
void ScaleToWidth(SceneObject& object, float width) {
  object.SetLocalScale(width / object.Size().x);
}

// Changes the size itself in proportion: 200 by 100 brought to a width of 50 becomes 50 by 25.
void ResizeToWidth(SceneObject& object, float width) {
  object.SetSize(object.Size() * (width / object.Size().x));
}

void Shift(SceneObject& object, float x) {
  object.SetLocalPosition(object.LocalPosition() + Vec3(x, 0, 0));
}

}  // namespace

void DownLoad_UI::Describe(Fields& fields) {
  fields("TwoTeacher", TwoTeacher)("Col", Col)("moveTime", moveTime);
  fields("Phone", Phone)("Phone_End", Phone_End)("Teacher", Teacher)("Teacher_End", Teacher_End);
  fields("EndPhoneRect", EndPhoneRect)("DownImageRect", DownImageRect)("BGRect", BGRect);
  fields("FillImage_rect", FillImage_rect)("Line01", Line01)("Line02", Line02)("Line03", Line03);
}

void DownLoad_UI::OnCreate() {
  FillImage_rect->SetWidth(0);
  scrolling_ = StartRoutine(Animate());
  Tween::Move(Phone, Phone_End->Position(), moveTime);
  Tween::Move(Teacher, Teacher_End->Position(), moveTime);
}

void DownLoad_UI::FitToCanvas() {
  const float maxWidth = UIManager::S().GetCanvas()->object->Size().x;
  ScaleToWidth(*Phone, 0.088f * maxWidth);
  ResizeToWidth(*EndPhoneRect, 0.098f * maxWidth);
  ScaleToWidth(*DownImageRect, 0.432f * maxWidth);
  for (const Ref<Image>& teacher : TwoTeacher) ResizeToWidth(*teacher->object, 0.234f * maxWidth);
  ResizeToWidth(*BGRect, maxWidth);
  allLength_ = 0.93f * DownImageRect->Size().x;
}

Routine DownLoad_UI::Animate() {
  std::array<Layer, 3> layers{{{Line01, -1, 28}, {Line02, 1, 40}, {Line03, 1, 24}}};
  co_await EndOfFrame();
  FitToCanvas();
  for (float time = 0;; co_await EndOfFrame()) {
    // The last pass ends with the time beyond moveTime, so the fade does not stop short of its
    // second colour.
    if (time <= moveTime) {
      time += Now().delta;
      for (const Ref<Image>& teacher : TwoTeacher) {
        teacher->color = Lerp(Col[0], Col[1], time / moveTime);
      }
    }
    for (Layer& layer : layers) layer.Scroll(Now().delta);
  }
}

void DownLoad_UI::Layer::Scroll(float seconds) {
  if (tiles.empty()) return;
  const float tileWidth = tiles[0]->Size().x;
  const float step = tileWidth / secondsPerTile * seconds;
  travelled += step;
  // Each tile width travelled sends the next tile to the back of the row. With three tiles of 100
  // and direction 1, tile 0 jumps by -300 on the first call, tile 1 at 100, tile 2 at 200 and tile
  // 0 again at 300.
  if (travelled >= tileWidth * wrapped) {
    Shift(*tiles[wrapped++ % tiles.size()], -direction * tileWidth * tiles.size());
  }
  // Moving the parent carries the whole row, so single tiles move only when they wrap.
  Shift(*tiles[0]->Parent(), direction * step);
}

void DownLoad_UI::SetLineWidth(float per) {
  // The upper bound is applied last: for a length of 400, a share of 0.05 gives 40 and one of 1.2
  // gives 400.
  FillImage_rect->SetWidth(std::min(std::max(allLength_ * per, kShortestLine), allLength_));
}

}  // namespace nimbra
