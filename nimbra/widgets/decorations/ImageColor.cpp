/*
 * Runs a colour fade as a short-lived component on the image's object. `BeginColor` adds it or
 * reuses a running one, and `Fade` removes it when the colour is reached.
 */
#include "nimbra/widgets/decorations/ImageColor.h"

namespace nimbra {
namespace {

constexpr Color kLightGreen = Color::FromBytes(0x85, 0xF1, 0x77);
constexpr Color kLightYellow = Color::FromBytes(0xFF, 0xE2, 0x84);
constexpr double kFadeSeconds = 1;
constexpr float kGapClosedPerSecond = 3;

}  // namespace

ImageColor* ImageColor::BeginColor(Image* image, ColorResult type) {
  SceneObject& thing = *Ref(image)->object;
  if (ImageColor* running = thing.Get<ImageColor>()) {
    // A success fade is not cut short; it is told to go on to yellow afterwards.
    if (type == ColorResult::NONE && running->type == ColorResult::SUCCESS) {
      running->fadesBack_ = true;
      return running;
    }
    running->Destroy();
  }
  ImageColor* flash = thing.Add<ImageColor>();
  flash->type = type;
  return flash;
}

Routine ImageColor::Fade() {
  co_await FadeTo(type == ColorResult::SUCCESS ? kLightGreen : kLightYellow);
  if (fadesBack_) co_await FadeTo(kLightYellow);
  Destroy();
}

Routine ImageColor::FadeTo(Color target) {
  const Ref<Image> image = object->Get<Image>();
  for (const double start = Now().time; Now().time - start < kFadeSeconds;) {
    // Each frame closes a share of the remaining gap, 0.3 of it at a delta of 0.1, so the exact
    // target is set after the loop.
    image->color = Lerp(image->color, target, kGapClosedPerSecond * Now().delta);
    co_await NextFrame();
  }
  image->color = target;
}

}  // namespace nimbra
