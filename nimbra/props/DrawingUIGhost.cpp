/*
 * Lays a darkness over the room that the finger opens, with a torch shown where it rubs. Init
 * leaves the room lit, TurnOff darkens it within a second and then permits rubbing, and ClearDirty
 * brings the light back.
 */
#include "nimbra/props/DrawingUIGhost.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"

namespace nimbra {
namespace {

constexpr int kSpotRadius = 25;

}  // namespace

void DrawingUIGhost::Describe(Fields& fields) {
  DrawingUIBase::Describe(fields);
  fields("torch", torch_)("shades", shades_);
}

void DrawingUIGhost::Init() {
  ClickColor = kTransparent;
  ResetColor = kBlack;
  InitBase();
}

void DrawingUIGhost::ResetMainTexture() {
  DrawingUIBase::ResetMainTexture();
  // The base has just tinted the cover black; this hides it until TurnOff.
  image->color = ClickColor;
  shades_->alpha = 0;
}

void DrawingUIGhost::ClearDirty(float pro) {
  DrawingUIBase::ClearDirty(pro);
  shades_->alpha = 0;  // the light falls on the ghosts first
}

void DrawingUIGhost::DealTexture2D(Vec2 point) {
  DrawingUIBase::DealTexture2D(point);
  torch_->SetLocalPosition({point, 0});
  torch_->SetActive(true);
}

void DrawingUIGhost::UpDeal() { torch_->SetActive(false); }

// Opens a small spot without the torch; its cells count as rubbed, like the finger's.
void DrawingUIGhost::DealDrawRoad(Vec2 point) { Stamp(point, kSpotRadius); }

Routine DrawingUIGhost::TurnOff(Callback<> done) {
  co_await Over(1, [this](float share) {
    image->color = Lerp(ClickColor, ResetColor, share);
    shades_->alpha = share;
  });
  done();
  IsFinish = false;
}

}  // namespace nimbra
