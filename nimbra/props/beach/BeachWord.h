#pragma once

#include <string>

#include "nimbra/props/Drag_LV.h"
#include "nimbra/props/beach/SandBeachPoint_LV.h"

namespace nimbra {

class BeachSlot;

// A word of a sentence. It lies on its slot, is washed to a point, rides there, and is dragged
// back.
class BeachWord final : public Drag_LV {
 public:
  struct Manner {
    float heldScale = 1.5f;
    bool jumpsToFinger = false;  // at the press already
    float flightSeconds = 1;
    bool fliesEvenly = false;  // otherwise it rushes, and is near its point early
  };

  std::string text;
  Manner manner;
  Ref<BeachSlot> Slot;
  Ref<SandBeachPoint_LV> Point;  // none: it stays in the sentence

  void LieOn(BeachSlot& slot);
  void MoorAt(float x, float scale);  // waits there, at its point's height
  RoutineHandle WashAway();           // to its mooring; takes presses once it has arrived
  // What it takes there, before scaling.
  static constexpr float kHeightAfloat = 96;
  float WidthAfloat() const;
  void FloatBack();

  BeachSlot* EqualSlotUnderFinger() const;
  float DistanceTo(const BeachSlot& slot) const;

 private:
  void OnPressed(PointerEvent& event) override;
  void OnCutOff() override { FloatBack(); }
  void OnLateUpdate() override;
  Routine MoveTo_MovePos();
  Vec3 Mooring() const;

  bool rides_ = false;
  float afloat_ = 1;  // its scale there
  float _dis_X = 0;
};

}  // namespace nimbra
