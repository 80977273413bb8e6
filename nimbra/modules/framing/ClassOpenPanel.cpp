/*
 * Shows a cover and then clears it away piece by piece. Present stores the page, the text and the
 * action, and has the decorations scaled a frame later. UIAnim starts all the tweens at once with
 * staggered delays; the book's is the last, and its end leads to UIAnimComplete, which calls the
 * action. So Present has to come before UIAnim.
 */
#include "nimbra/modules/framing/ClassOpenPanel.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Extends.h"

namespace nimbra {
namespace {

struct Decoration {
  // A pointer to the member, so that one table serves Arrange and UIAnim for whichever panel they
  // run on.
  Ref<SceneObject> ClassOpenPanel::*object;
  Vec3 wayOut;  // in world units
  float delay;
};

constexpr Decoration kDecorations[] = {
    {&ClassOpenPanel::_rightUp, {10, 10, 0}, 0.8f},
    {&ClassOpenPanel::_leftUp, {-10, 10, 0}, 0.9f},
    {&ClassOpenPanel::_up, {0, 10, 0}, 1.0f},
    {&ClassOpenPanel::_leftDown, {-10, -10, 0}, 1.1f},
    {&ClassOpenPanel::_rightDown, {10, -10, 0}, 1.2f},
    {&ClassOpenPanel::_down, {0, -10, 0}, 1.3f},
};
constexpr Vec3 kBookWayOut{0, -10, 0};
// With fadeOut at 0.5 the last decoration is gone after 1.8 seconds, the book after 2.2. A longer
// delay in the table above must leave the book last, since its end closes the panel.
constexpr float kBookDelay = 1.7f;
// Short enough for the guests to reach the book before the first decoration leaves at 0.8.
constexpr float kHideSeconds = 0.4f;

}  // namespace

void ClassOpenPanel::Describe(Fields& fields) {
  fields("_page", _page)("_info", _info)("_book", _book)("Curious", Curious)("Opening", Opening);
  fields("_up", _up)("_leftUp", _leftUp)("_rightUp", _rightUp);
  fields("_down", _down)("_leftDown", _leftDown)("_rightDown", _rightDown);
  fields("ScalRect", ScalRect)("fadeOut", fadeOut);
}

void ClassOpenPanel::Present(std::shared_ptr<Texture> page, const std::string& info,
                             Callback<> action) {
  _page->texture = std::move(page);
  _info->SetText(info);
  _action = std::move(action);
  // By the next frame whoever opened the panel has given it its place.
  Delay(0, [this] { Arrange(); });
}

void ClassOpenPanel::Arrange() {
  const float scale = ScaleToFit(ScalRect->Size(), object->Size());
  for (const Decoration& decoration : kDecorations)
    (this->*decoration.object)->SetLocalScale(scale);
}

void ClassOpenPanel::UIAnim() {
  // Stopped first, since an animator that still drives the guests would work against the tweens
  // below.
  Curious->SetEnabled(false);
  for (SceneObject* guest : Curious->object->Children())
    Tween::Move(guest, _book->Position(), kHideSeconds);
  Opening->Play("Open");
  for (const auto& [piece, wayOut, delay] : kDecorations)
    Tween::MoveBy(this->*piece, wayOut, fadeOut).After(delay).With(Ease::Linear);
  Tween::MoveBy(_book, kBookWayOut, fadeOut)
      .After(kBookDelay)
      .With(Ease::InOutSine)
      .Then(this, [this] { UIAnimComplete(); });
}

void ClassOpenPanel::UIAnimComplete() {
  // The action runs before the panel is told to close.
  _action();
  Close();
}

}  // namespace nimbra
