#pragma once

#include "nimbra/props/DrawingUIBase.h"

namespace nimbra {

// A veil that is finished when more than half of it is gone, or the child has rubbed long enough.
class DrawingUIDeal final : public DrawingUIBase {
 public:
  // `upDeal` hears of every test: whether it is finished, and whether by the child's work.
  void Init(Callback<bool, bool> upDeal, Callback<> downDeal);

 private:
  void OnUpdate() override;
  void DealTexture2D(Vec2 point) override;
  void UpDeal() override;
  float AreaToRub() const;

  Callback<bool, bool> _upDeal;
  float _recordTime = 0;  // since the last test
};

}  // namespace nimbra
