/*
 * Adds the passing time to a phase while running and turns its sine into the graphic's alpha.
 * Start and Stop show their result at once, without waiting for an update.
 */
#include "nimbra/props/Pulse.h"

#include "engine/core/Fields.h"
#include "engine/draw/Graphic.h"

namespace nimbra {

void Pulse::Describe(Fields& fields) {
  fields("Speed", Speed)("FromFull", FromFull)("RealTime", RealTime)("Running", running_);
}

void Pulse::Start() {
  running_ = true;
  phase_ = 0;
  Show();
}

void Pulse::Stop() {
  running_ = false;
  Show();
}

void Pulse::OnUpdate() {
  if (!running_) return;
  phase_ += Speed * (RealTime ? Now().realDelta : Now().delta);
  Show();
}

void Pulse::Show() {
  // At phase 1 the swell is about 0.84, so FromFull gives 0.16.
  const float swell = std::abs(std::sin(phase_));
  if (const auto graphic = object->Get<Graphic>())
    graphic->SetAlpha(!running_ ? 0 : FromFull ? 1 - swell : swell);
}

}  // namespace nimbra
