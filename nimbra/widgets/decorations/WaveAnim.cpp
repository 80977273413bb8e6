/*
 * Moves two layers down and up without end: each leg is a tween whose completion starts the
 * opposite leg.
 */
#include "nimbra/widgets/decorations/WaveAnim.h"

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"

namespace nimbra {
namespace {

// A layer 200 high with a share of 0.1 ends 20 lower.
Vec3 Lowered(const SceneObject& layer, float share) {
  return layer.LocalPosition() - Vec3(0, layer.Size().y * share, 0);
}

}  // namespace

void WaveAnim::Describe(Fields& fields) {
  fields("WaveTop", WaveTop)("WaveMiddle", WaveMiddle)("WaveDown", Optional(WaveDown));
  fields("TopPercent", TopPercent)("MiddlePercent", MiddlePercent);
}

void WaveAnim::OnStart() {
  // Both ends are read once, before anything moves, so the legs keep returning to the same places.
  _topPos = WaveTop->LocalPosition();
  _topTargetPos = Lowered(*WaveTop, TopPercent);
  _middlePos = WaveMiddle->LocalPosition();
  _middleTargetPos = Lowered(*WaveMiddle, MiddlePercent);
  TopWaveForward();
  MiddleWaveBack();
}

void WaveAnim::Leg(SceneObject* layer, Vec3 to, float seconds, void (WaveAnim::*next)()) {
  Tween::MoveLocal(layer, to, seconds).With(Ease::InOutSine).Then(this, [=, this] {
    (this->*next)();
  });
}

}  // namespace nimbra
