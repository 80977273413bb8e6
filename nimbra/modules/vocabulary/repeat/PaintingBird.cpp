/*
 * Sends a second figure of the bird from the perch to the drawing, keeps its brush on the moving
 * end of the strokes and brings it home, while the perched one shows an empty perch. Positions are
 * converted to the space of the flying bird's parent, so that they can be subtracted from one
 * another.
 */
#include "nimbra/modules/vocabulary/repeat/PaintingBird.h"

#include "engine/core/Fields.h"
#include "engine/motion/Ease.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/lesson/parts/BrushStrokes.h"

namespace nimbra {
namespace {

constexpr float kTakeOff = 0.3f;  // of the time, until its brush is where the colours are
constexpr float kPast = 330;      // beyond the drawing's edge, where it turns back
constexpr float kTurnSeconds = 0.2f, kHomeSeconds = 0.8f;

}  // namespace

void PaintingBird::Describe(Fields& fields) {
  fields("Flying", Flying)("Feet", Feet)("Tip", Tip)("Strokes", Strokes);
}

Routine PaintingBird::Fly(float seconds) {
  SceneObject& bird = *Flying->object;
  const SceneObject& room = *bird.Parent();
  const Vec3 perch = room.ToLocal(Feet->Position());
  const Vec3 size = bird.LocalScale();

  SkeletonView& perched = *object->Get<SkeletonView>();
  perched.Play("away", true);
  bird.SetLocalPosition(perch);
  bird.SetActive(true);
  bird.MoveToLast();
  Flying->Play("fly", true);
  // Measured with the bird at the perch and its flight begun, this is the way from its position to
  // the brush.
  const Vec3 brush = room.ToLocal(Tip->Position()) - perch;
  co_await Over(seconds, [&](float share) {
    const Vec3 painted = room.ToLocal(Strokes->object->ToWorld(Vec3(Strokes->Tip(), 0)));
    // At 0.15 of the time it is halfway to the strokes, and from 0.3 on it stays with them.
    bird.SetLocalPosition(Lerp(perch, painted - brush, std::min(share / kTakeOff, 1.0f)));
  });

  const Vec3 edge = bird.LocalPosition(), turn = edge - Vec3(kPast, 0, 0);
  co_await Over(kTurnSeconds, [&](float share) {
    bird.SetLocalPosition(Lerp(edge, turn, Eased(Ease::OutQuad, share)));
  });
  bird.MoveToFirst();  // behind the card
  // Mirrored for the way back; the stored size undoes this at the end.
  bird.SetLocalScale({-size.x, size.y, 1});
  co_await Over(kHomeSeconds, [&](float share) {
    bird.SetLocalPosition(Lerp(turn, perch, Eased(Ease::InOutQuad, share)));
  });
  bird.SetLocalScale(size);
  bird.SetActive(false);
  perched.PlayThenLoop("cheer", "idle");
}

}  // namespace nimbra
