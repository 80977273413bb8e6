/*
 * Turns the voice level into the heights of the bars, anew with each update.
 */
#include "nimbra/sound/SoundVolume.h"

#include "engine/core/Fields.h"

namespace nimbra {

void SoundVolume::Describe(Fields& fields) { fields("dots", Optional(dots))("Value", Value); }

void SoundVolume::OnUpdate() {
  const double angle = 10 * Now().time;
  for (size_t i = 0; i < dots.size(); ++i) {
    const float swing = i == 1 ? std::sin(angle) : std::cos(angle);
    // At a `Value` of 100 the height swings between 20 and 100; at 0 it rests at 20.
    if (dots[i]) dots[i]->SetHeight(Value * (40 * swing + 40) / 100 + 20);
  }
}

}  // namespace nimbra
