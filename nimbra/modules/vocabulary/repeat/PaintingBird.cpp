#include "nimbra/modules/vocabulary/repeat/PaintingBird.h"

#include <cmath>
#include <numbers>

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"

namespace nimbra {
namespace {

constexpr float kSeconds = 1.5f;
constexpr Vec2 kTurn{0.93f, 0.85f};  // where it turns back, as shares of the drawing
constexpr float kHeight = 80;        // the way back is an arch of twice this height

}  // namespace

void PaintingBird::Describe(Fields& fields) { fields("Flying", Flying)("Feet", Feet); }

Routine PaintingBird::Fly(SceneObject& drawing) {
  SceneObject& bird = *Flying->object;
  const Rect area = drawing.LocalRect();
  const Vec3 perch = bird.Parent()->ToLocal(Feet->Position());
  const Vec3 turn =
      bird.Parent()->ToLocal(drawing.ToWorld(Vec3(area.min + kTurn * area.Size(), 0)));
  const Vec3 size = bird.LocalScale();

  SkeletonView& perched = *object->Get<SkeletonView>();
  perched.Play("away", true);
  bird.SetLocalPosition(perch);
  bird.SetActive(true);
  bird.MoveToLast();
  Flying->Play("fly", true);
  co_await Over(kSeconds, [&](float share) {
    const float angle = 2 * std::numbers::pi_v<float> * share;
    const Vec3 straight = Lerp(perch, turn, (1 - std::cos(angle)) / 2);
    const float side = std::sin(angle);  // above 0 on its way out
    bird.SetLocalPosition(straight + Vec3(0, kHeight * side * (side - 1), 0));
    // It looks where it flies, and turns round quickly.
    const float face = std::clamp(8 * std::cos(angle / 2), -1.0f, 1.0f);
    bird.SetLocalScale({face * size.x, size.y, 1});
  });
  bird.SetLocalScale(size);
  bird.SetActive(false);
  perched.PlayThenLoop("cheer", "idle");
}

}  // namespace nimbra
