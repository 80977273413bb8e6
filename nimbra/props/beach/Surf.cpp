/*
 * Drives the water, the swimmer and the points from one sine of `Phase`. Start records where they
 * rest and lets OnUpdate move them; BigWave then raises `swell_`, and the next pass through rest
 * calms it. The points move with the layers, so words moored to them follow.
 */
#include "nimbra/props/beach/Surf.h"

#include <numbers>

#include "engine/draw/CanvasGroup.h"

namespace nimbra {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kSpeed = 1.5f;  // of the phase

}  // namespace

void Surf::Describe(Fields& fields) {
  fields("WaterUp", WaterUp)("WaterMiddle", WaterMiddle)("WaterDown", WaterDown);
  fields("Swimmer", Swimmer)("SwimmerCalm", SwimmerCalm)("PointParent", PointParent);
  fields("LoopMoveDis", LoopMoveDis)("LoopMoveDis_Small", LoopMoveDis_Small);
  fields("UpAlpha", UpAlpha)("DownAlpha", DownAlpha);
  fields("BigScale", BigScale)("SweepPhase", SweepPhase)("Phase", Phase);
}

void Surf::Start() {
  rest_ = {WaterUp->AnchoredPosition(), WaterMiddle->AnchoredPosition(),
           WaterDown->AnchoredPosition(), Swimmer->AnchoredPosition()};
  for (SandBeachPoint_LV* point : PointParent->FindAllBelow<SandBeachPoint_LV>()) {
    point->RecordPos();
    PointList.emplace_back(point);
  }
  moves_ = true;
}

void Surf::OnUpdate() {
  if (!moves_) return;
  const float before = std::exchange(Phase, Phase + kSpeed * Now().delta);
  passedRest_ = std::floor(Phase / kPi) != std::floor(before / kPi);
  // At a multiple of pi the sine is zero, so the swell can change without a jump.
  if (passedRest_) Calm();

  const float height = std::sin(Phase);
  // At height 1 in a calm sea, the default upper water is 50 up with progress 0, and the lower 150
  // down with progress 1.
  const SandBeachPoint_LV::Water upper{LoopMoveDis_Small * swell_ * height, (1 - height) / 2};
  const SandBeachPoint_LV::Water lower{-LoopMoveDis * swell_ * height, (1 + height) / 2};
  WaterUp->SetAnchoredPosition(rest_[0] + Vec2(0, upper.rise));
  WaterMiddle->SetAnchoredPosition(rest_[1] + Vec2(0, upper.rise / 2));
  WaterDown->SetAnchoredPosition(rest_[2] + Vec2(0, lower.rise));
  Swimmer->SetAnchoredPosition(rest_[3] + Vec2(0, lower.rise / SwimmerCalm));
  WaterUp->Get<CanvasGroup>()->alpha = Lerp(UpAlpha.x, UpAlpha.y, upper.progress);
  WaterDown->Get<CanvasGroup>()->alpha = Lerp(DownAlpha.x, DownAlpha.y, lower.progress);
  for (SandBeachPoint_LV* point : PointList) point->PointUpdate(upper, lower);
}

Routine Surf::BigWave() {
  co_await Until([this] { return passedRest_ || Phase <= 0.05f * kPi; });
  // From zero the lower water goes down first. At 1.5 a second, the default sweep is reached after
  // a third of a second, and the wave ends after about 2.1.
  Phase = 0;
  swell_ = BigScale;
  co_await Until([this] { return Phase > SweepPhase; });
}

}  // namespace nimbra
