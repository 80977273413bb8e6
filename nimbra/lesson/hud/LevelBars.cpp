/*
 * Turns a voice's level into bar heights: `Hear` just stores a target, and the update moves
 * halfway to it each time before it sizes the bars.
 */
#include "nimbra/lesson/hud/LevelBars.h"

#include "engine/core/Fields.h"
#include "engine/io/Format.h"

namespace nimbra {
namespace {

constexpr float kDot = 200;  // a bar at rest

}  // namespace

void LevelBars::Describe(Fields& fields) {
  fields("bars", bars)("quiet", quiet)("loud", loud)("wobble", wobble);
}

void LevelBars::Show(bool show) {
  shown_ = 0;
  for (SceneObject* bar : bars) bar->SetSize(Vec2(kDot));
  object->SetActive(show);
}

float LevelBars::Hear(const std::string& level) { return Hear(ParseFloat(level).value_or(0)); }

void LevelBars::OnUpdate() {
  shown_ = Lerp(shown_, target_, 0.5f);
  const float angle = static_cast<float>(10 * Now().time);
  for (size_t i = 0; i < bars.size(); ++i) {
    // At a shown level of 35 with `loud` at 35, the first bar grows by 400 to 600 and the others
    // by 200 to 400, before the sway.
    const float rise = shown_ / loud * kDot * (i == 0 ? 2 : 1);
    const float sway = wobble * (1 + (i == 0 ? std::sin(angle) : std::cos(angle)));
    bars[i]->SetHeight(shown_ > 1 ? kDot + rise + sway : kDot);
  }
}

}  // namespace nimbra
