#pragma once

#include "nimbra/props/TouchItem.h"

namespace nimbra {

// An item that stays between two points of the world, and whose kind tells whether it has matched.
class DragBaseLobby : public TouchItem {
 public:
  int TheIndex = 0;  // matches a target's
  Callback<bool> matchCallBack;

  virtual void Init(Callback<bool> callBack) { matchCallBack = std::move(callBack); }
  void SetConrolPos(Vec3 leftDown, Vec3 rightUp) { bounds_ = Rect{leftDown, rightUp}; }

 protected:
  std::optional<Rect> Bounds() const override { return bounds_; }

 private:
  std::optional<Rect> bounds_;
};

}  // namespace nimbra
