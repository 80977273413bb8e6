#include "nimbra/props/DrawingUIGhost.h"

#include "engine/draw/RawImage.h"

namespace nimbra {
namespace {

constexpr int kSpotRadius = 25;

}  // namespace

void DrawingUIGhost::Init() {
  ClickColor = kTransparent;
  ResetColor = kBlack;
  InitBase();
}

void DrawingUIGhost::ResetMainTexture() {
  DrawingUIBase::ResetMainTexture();
  image->color = ClickColor;
}

void DrawingUIGhost::DealDrawRoad(Vec2 point) { Stamp(point, kSpotRadius); }

Routine DrawingUIGhost::TurnOff(Callback<> done) {
  co_await Over(1, [this](float share) { image->color = Lerp(ClickColor, ResetColor, share); });
  done();
  IsFinish = false;
}

}  // namespace nimbra
