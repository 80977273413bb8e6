#pragma once

#include "nimbra/props/DragObjectBase.h"

namespace nimbra {

// A candy on the table. The mascot gapes while it is carried, and eats it if it is dropped on his
// head; either way it is back on its plate.
class CandyDrag final : public DragObjectBase {
 public:
  void Describe(Fields& fields) override;
  void OnEndDrag(PointerEvent& event) override;

 private:
  void OnCreate() override;
  std::optional<Rect> Bounds() const override { return {}; }

  int CandyIndex = 0;
  Vec3 _oldPos{0};
};

}  // namespace nimbra
