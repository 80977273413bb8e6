/*
 * Animates a won candy in two separate stretches. ShowCandy fills the pictures and runs UIAnim,
 * which brings everything in; UIAnim1 has to be called on its own, and leads into UIAnim2 when its
 * move is over. Both stretches drive the background and the counter through UIAnimUpdate2, with a
 * value that rises to 1 and later falls to 0.
 */
#include "nimbra/playground/home/CandyPanel.h"

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/Tween.h"

namespace nimbra {
namespace {

constexpr float fadeIn = 0.5f;
constexpr float fadeOut = 0.25f;
constexpr float kLag = 0.1f;
constexpr Ease kEase = Ease::InOutSine;

}  // namespace

void CandyPanel::Describe(Fields& fields) {
  fields("candyBG", _candyBG)("candy", _candy)("candyIcon", _candyIcon)("iconGroup", _iconGroup);
  fields("iconFrom", _iconFrom)("iconTo", _iconTo)("candyTo1", _candyTo1)("candyTo2", _candyTo2);
  fields("content", _contentGO);
}

void CandyPanel::ShowCandy(std::shared_ptr<Texture> bg, std::shared_ptr<Texture> candy,
                           std::shared_ptr<Sprite> icon) {
  const Vec2 canvas = object->Size();
  _candyBG->object->SetSize(canvas * Vec2(0.615f, 0.89f));
  SceneObject& counter = *_iconGroup->object;
  // Scales both sides alike until the height is 0.105 of the canvas: on a canvas 1000 high, a
  // counter of 200 by 50 grows 2.1 times, to 420 by 105.
  if (counter.Size().y != canvas.y)
    counter.SetSize(counter.Size() * (0.105f * canvas.y / counter.Size().y));
  _candyBG->texture = std::move(bg);
  _candy->texture = std::move(candy);
  _candyIcon->sprite = std::move(icon);
  UIAnim();
}

void CandyPanel::UIAnim() {
  // Hides everything at once, before the tweens take their first step.
  UIAnimUpdate(0);
  Tween::Move(_iconGroup->object, _iconFrom->Position(), fadeIn).From().After(kLag).With(kEase);
  Tween::Value(this, 0, 1, fadeIn, [this](float value) { UIAnimUpdate(value); }).With(kEase);
}

void CandyPanel::UIAnim1() {
  Tween::Move(_candy->object, _candyTo1->Position(), 0.5f).After(2).With(kEase).Then(this, [this] {
    UIAnim2();
  });
}

void CandyPanel::UIAnim2() {
  SceneObject* candy = _candy->object;
  // Freed from its old parent without a jump, the candy no longer follows what happens to that
  // parent.
  candy->SetParent(object, Keep::World);
  Tween::Scale(candy, 0.1f, fadeOut).After(kLag).With(kEase);
  Tween::Move(candy, _candyTo2->Position(), 1.5f * fadeOut).After(kLag).With(kEase);
  Tween::Move(_iconGroup->object, _iconTo->Position(), fadeOut).With(kEase);
  // UIAnimUpdate would also set the candy's scale and so disturb the tween that shrinks it.
  Tween::Value(this, 1, 0, fadeOut, [this](float value) { UIAnimUpdate2(value); })
      .After(kLag)
      .With(kEase);
}

void CandyPanel::UIAnimUpdate(float value) {
  UIAnimUpdate2(value);
  _candy->SetAlpha(value);
  _candy->object->SetLocalScale(value);
}

void CandyPanel::UIAnimUpdate2(float value) {
  _candyBG->SetAlpha(value);
  _candyBG->object->SetLocalScale(value);
  _iconGroup->alpha = value;
}

void CandyPanel::FadeOut() {
  Tween::Move(_contentGO, {Vec2(object->Position()) - Vec2(10, 0), 0}, 1);
}

}  // namespace nimbra
