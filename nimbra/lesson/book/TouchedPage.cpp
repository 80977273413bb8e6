#include "nimbra/lesson/book/TouchedPage.h"

#include <cmath>
#include <numbers>

#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Input.h"
#include "engine/ui/Pointer.h"
#include "nimbra/effects/EffectManager.h"

namespace nimbra {
namespace {

constexpr char kFigure[] = "figure";  // how the bones begin that stand on a page's shadows
constexpr float kHopSeconds = 0.7f;
constexpr float kCrouch = 0.25f;  // the share of that in which it gathers its strength
constexpr float kHeight = 130;

// Goes on while the page is hidden, or the figure would come back in the air.
void Hop(SkeletonView* figures, int bone) {
  Tween::Value(figures, 0, 1, kHopSeconds, [figures, bone](float share) {
    const float crouch = std::sin(std::min(share / kCrouch, 1.0f) * std::numbers::pi_v<float>);
    const float air = std::max(share - kCrouch, 0.0f) / (1 - kCrouch);
    const float height = 4 * air * (1 - air);
    const float stretch = 0.12f * height - 0.18f * crouch;
    figures->ShiftBone(bone, {0, kHeight * height}, {1 - stretch / 2, 1 + stretch});
  }).With(Ease::Linear);
}

}  // namespace

void TouchedPage::OnUpdate() {
  const Input& input = Service<Input>();
  if (!input.WentDown() || Now().scale == 0) return;
  const PointerEvent touch{.position = input.Position()};
  const std::optional<Vec2> point = touch.LocalPoint(*object);
  if (!point || !object->LocalRect().Contains(*point)) return;

  EffectManager::S().PlayEffect("FX_sahua", object, Vec3(*point, 0));
  for (SkeletonView* figures : object->FindAllBelow<SkeletonView>(Among::Shown)) {
    const Vec2 place = figures->object->ToLocal(object->ToWorld(Vec3(*point, 0)));
    if (const int bone = figures->BoneAround(place, kFigure); bone >= 0) Hop(figures, bone);
  }
}

}  // namespace nimbra
