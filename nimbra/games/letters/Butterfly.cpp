/*
 * Shows a butterfly of one kind, lets it say goodbye and flies it out along a wave. Hatch comes
 * first, since it sets the kind from which Named makes animation names such as "fla_Red".
 */
#include "nimbra/games/letters/Butterfly.h"

#include <numbers>

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"

namespace nimbra {
namespace {

constexpr float kWaveRadians = 3 * std::numbers::pi;  // a second
constexpr float kWaveHeight = 127;

}  // namespace

void Butterfly::Describe(Fields& fields) {
  fields("ButterflySpine", ButterflySpine)("EffectXingxing", EffectXingxing);
  fields("ButterflyOutPos", ButterflyOutPos)("ButterflySpeed", ButterflySpeed);
}

void Butterfly::Hatch(Kind kind) {
  kind_ = kind;
  object->SetActive(true);
  for (const Kind any : {Red, Blue}) EffectXingxing[any]->SetActive(any == kind);
  ButterflySpine->Play(Named("fla_"), true);
}

Completion Butterfly::SayGoodbye() {
  return ButterflySpine->PlayThenLoop(Named("say_"), Named("fla_"));
}

Routine Butterfly::FlyAway() {
  const Vec2 home = object->AnchoredPosition();
  // Both positions are in the same parent's space. A way of 600 at a speed of 100 takes 6 seconds.
  const float way = object->LocalPosition().x - ButterflyOutPos->LocalPosition().x;
  const float seconds = way / ButterflySpeed;
  co_await Over(seconds, [&](float share) {
    // Starts at 0, so there is no jump on leaving, and swings up to 127 and back in 2/3 of a
    // second.
    const float lift = kWaveHeight * (1 - std::cos(kWaveRadians * seconds * share)) / 2;
    object->SetAnchoredPosition(home + Vec2(-way * share, lift));
  });
  // Hidden first, so that its return to the start is not seen.
  object->SetActive(false);
  object->SetAnchoredPosition(home);
}

}  // namespace nimbra
