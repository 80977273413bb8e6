/*
 * Uncovers a picture from the left by widening a mask, with the paper's edge and the crayon placed
 * to match. All of it follows from one number, drawn_, which SetDrawn() alone changes. Show()
 * starts a new sheet, DrawUpTo() animates towards a share, and GrowInto() moves the whole sheet
 * onto another object.
 */
#include "nimbra/modules/vocabulary/words/Sketch.h"

#include <numbers>

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "nimbra/lesson/parts/WordPicture.h"

namespace nimbra {
namespace {

constexpr float kStrokes = 9;  // up and down, over the whole sheet
// Before the first letter is read, so that the sheet isn't bare.
constexpr float kBeginning = 0.12f, kBeginningSeconds = 1.6f;
constexpr float kLowest = -0.42f, kHighest = 0.1f;  // of the height, off the word above

}  // namespace

void Sketch::Describe(Fields& fields) {
  fields("Picture", Picture)("Drawn", Drawn)("Edge", Edge)("Crayon", Crayon);
}

void Sketch::Show(int word) {
  // GrowInto() may still be running, and has left the sheet moved and scaled.
  Tween::KillAll(object);
  object->SetActive(true);
  object->SetAnchoredPosition(Vec2(0));
  object->SetLocalScale(1);
  Picture->ShowStill(word);
  // Must come before DrawUpTo(), which never goes back behind what is drawn.
  SetDrawn(0);
  DrawUpTo(kBeginning, kBeginningSeconds);
}

void Sketch::Leave() {
  object->SetActive(false);
  Picture->Clear();
}

void Sketch::DrawUpTo(float share, float seconds) {
  drawing_.Stop();
  const float from = drawn_;
  // From 0.5, a call for 0.3 stays at 0.5.
  drawing_ = StartRoutine(
      Over(seconds, [=, this](float part) { SetDrawn(std::max(from, Lerp(from, share, part))); }));
}

void Sketch::SetDrawn(float share) {
  drawn_ = share;
  const Vec2 size = object->Size();
  // The edge's width is added so that it has passed the whole sheet at 1: with 400 and 40 the mask
  // ends at 440.
  Drawn->SetWidth(share * (size.x + Edge->Size().x));
  Edge->SetActive(share < 1);
  Crayon->SetActive(share < 1);
  // One full wave takes a ninth of the sheet; the crayon starts at its highest point.
  const float wave = std::cos(share * kStrokes * 2 * std::numbers::pi_v<float>);
  const float height = Lerp(kLowest, kHighest, (wave + 1) / 2);
  Crayon->SetLocalPosition(Vec3(Vec2(share - 0.5f, height) * size, 0));
}

void Sketch::GrowInto(const SceneObject& place, float seconds) {
  Tween::Move(object, place.Position(), seconds).With(Ease::Linear);
  Tween::Scale(object, place.Size().x / object->Size().x, seconds).With(Ease::Linear);
}

}  // namespace nimbra
