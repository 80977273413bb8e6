#include "nimbra/widgets/decorations/ImageColor.h"

namespace nimbra {
namespace {

constexpr Color kLightGreen = Color::FromBytes(0x85, 0xF1, 0x77);
constexpr Color kLightYellow = Color::FromBytes(0xFF, 0xE2, 0x84);
constexpr double kFadeSeconds = 1;
constexpr float kGapClosedPerSecond = 3;

}  // namespace

ImageColor* ImageColor::BeginColor(Image* image, ColorResult type) {
  ImageColor* flash = Ref(image)->object->Add<ImageColor>();
  flash->type = type;
  return flash;
}

Routine ImageColor::Fade() {
  const Ref<Image> image = object->Get<Image>();
  const Color target = type == ColorResult::SUCCESS ? kLightGreen : kLightYellow;
  for (const double start = Now().time; Now().time - start < kFadeSeconds;) {
    image->color = Lerp(image->color, target, kGapClosedPerSecond * Now().delta);
    co_await NextFrame();
  }
  image->color = target;
  Destroy();
}

}  // namespace nimbra
