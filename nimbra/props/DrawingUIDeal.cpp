/*
 * Decides when a veil is finished. Enough rubbed area, a lifted finger and the running clock all
 * lead to the same test in UpDeal, which restarts the clock and reports.
 */
#include "nimbra/props/DrawingUIDeal.h"

namespace nimbra {
namespace {

constexpr float _percentArea = 0.55f;
constexpr float _firstTime = 10;   // from then on, lifting the finger finishes it
constexpr float _secondTime = 20;  // it finishes by itself

}  // namespace

void DrawingUIDeal::Init(Callback<bool, bool> upDeal, Callback<> downDeal) {
  _upDeal = std::move(upDeal);
  DownDeal = std::move(downDeal);
  InitBase();
}

float DrawingUIDeal::AreaToRub() const { return _percentArea * AllArea(); }

void DrawingUIDeal::OnUpdate() {
  if (IsFinish) return;
  _recordTime += Now().delta;
  if (_recordTime > _secondTime) UpDeal();
}

void DrawingUIDeal::DealTexture2D(Vec2 point) {
  if (IsFinish) return;
  DrawingUIBase::DealTexture2D(point);
  if (CurrentArea() > AreaToRub()) UpDeal();
}

void DrawingUIDeal::UpDeal() {
  if (IsFinish) return;
  // Lifted after 12 seconds, the finger finishes it whatever the area; after 8 with too little
  // rubbed, it goes on and the clock starts again at 0.
  IsFinish = CurrentArea() >= AreaToRub() || _recordTime >= _firstTime;
  _recordTime = 0;
  _upDeal(IsFinish, CurrentArea() > AreaToRub());
}

}  // namespace nimbra
