#pragma once

#include "engine/core/Fields.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Where a word that was washed away waits. Above its parent's middle it is in the sea, and bobs
// and tilts with the water.
class SandBeachPoint_LV final : public Component {
 public:
  struct Water {
    float rise = 0;
    float progress = 0;  // from 0 at its highest to 1 at its lowest
  };

  void Describe(Fields& fields) override { fields("IsUpSea", IsUpSea)("RotateAngle", RotateAngle); }

  void RecordPos() {
    _oldPos = object->AnchoredPosition();
    CanMove = object->LocalPosition().y > 0;
  }
  void PointUpdate(Water upper, Water lower) {
    if (!CanMove) return;
    const Water water = IsUpSea ? upper : lower;
    object->SetAnchoredPosition(_oldPos + Vec2(0, water.rise));
    object->SetLocalEuler({0, 0, Lerp(RotateAngle.x, RotateAngle.y, water.progress)});
  }

 private:
  bool IsUpSea = false;
  Vec2 RotateAngle{-10, 20};
  bool CanMove = false;
  Vec2 _oldPos{0};
};

}  // namespace nimbra
