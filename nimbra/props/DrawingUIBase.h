#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "engine/ui/Pointer.h"
#include "nimbra/Engine.h"

namespace engine {
class RawImage;
}

namespace nimbra {

// A cover that a finger rubs away. It is a coarse grid of cells, each a pixel of its image.
class DrawingUIBase : public Component, public PressHandler, public DragHandler {
 public:
  void Describe(Fields& fields) override;

  Ref<RawImage> image;
  float Radius = 100;               // of the brush, in the image's units
  Color ClickColor{1, 1, 1, 0};     // of a cell that is rubbed away
  Color ResetColor{1, 1, 1, 0.7f};  // of the others, and the image's tint
  bool IsFinish = true;             // or not begun: nothing is drawn
  bool CanDown = true;              // it takes presses
  Callback<> DownDeal;              // a press, before anything is drawn

  void InitBase();  // for the image's present size
  virtual void ResetMainTexture();
  virtual void ClearDirty(float pro);  // fades the whole cover away
  bool IsRubbed(Vec2 point) const;
  bool IsRubbing() const { return rubbing_ && !IsFinish; }
  Vec2 Finger() const { return lastPoint; }  // in the image, while it rubs

  bool KeepsToOneFinger() const override { return IsRubbing(); }
  void OnPointerDown(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;

 protected:
  virtual void DealTexture2D(Vec2 point) { Stamp(point, static_cast<int>(Radius)); }
  virtual void UpDeal() {}  // the finger is lifted

  void Stamp(Vec2 point, int radius);
  int AllArea() const { return static_cast<int>(buffer.size()); }
  int CurrentArea() const { return _currentArea; }

 private:
  void OnLateUpdate() override;
  void SoftenRim(glm::ivec2 centre, int radius);
  glm::ivec2 FromCorner(Vec2 point) const;
  int CellAt(glm::ivec2 fromCorner) const;  // -1 outside

  Vec2 size_{0};  // of the image, when the cells were laid out
  glm::ivec2 cells_{0};
  std::vector<bool> buffer;  // rubbed, row by row from the bottom
  std::deque<int> undrawn_;
  int _currentArea = 0;
  Vec2 lastPoint{0};
  bool rubbing_ = false;
};

}  // namespace nimbra
