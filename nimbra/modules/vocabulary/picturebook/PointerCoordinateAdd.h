#pragma once

#include <memory>

#include "engine/ui/Pointer.h"
#include "nimbra/Engine.h"

namespace engine {
class Texture;
}

namespace nimbra {

class PageFinger;

// Lies over a page, takes the presses on the solid part of its image, and shows where to tap.
class PointerCoordinateAdd final : public Component, public PressHandler {
 public:
  void Describe(Fields& fields) override;

  Callback<Vec2> ClickAction;  // with the press in shares of the page, from its top left

  void SetMask(std::shared_ptr<Texture> mask);  // without one it takes no presses
  Vec3 GetPosInPage(float xpercent, float ypercent) const;

  void SetPos(Vec2 position, Vec2 pageSize);  // of the finger
  Vec3 PointPos() const;
  void ShowFinger();  // it taps three times, and goes
  void HidFinger();
  bool GetPointInDis(Vec2 screenPoint) const;  // near the finger

 private:
  void OnPointerDown(PointerEvent& event) override;

  Ref<PageFinger> Finger;
};

}  // namespace nimbra
