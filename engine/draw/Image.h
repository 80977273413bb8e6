#pragma once

#include <memory>

#include "engine/draw/Graphic.h"
#include "engine/draw/Sprite.h"

namespace engine {

// Shows a sprite in its rectangle, or plain colour without one. A sprite with borders is sliced.
class Image : public Graphic {
 public:
  // Where the part that is shown starts; the round ones start at the top.
  enum class Fill { None, Left, Right, Bottom, Top, Clockwise, CounterClockwise };

  void Describe(Fields& fields) override;

  std::shared_ptr<Sprite> sprite;
  bool hideEmpty = false;  // without a sprite nothing is seen
  bool preserveAspect = false;
  float borderScale = 1;  // of the slice borders; they also shrink where they would not fit
  bool tiled = false;     // the whole sprite, in its own size, side by side from the bottom left
  bool hollow = false;    // only the borders of a sliced sprite
  Fill fill = Fill::None;
  float fillAmount = 1;    // 0..1
  float hitThreshold = 0;  // presses pass through where the sprite's alpha is below this

  void SetNativeSize();

  void BuildMesh(Mesh& mesh) override;
  bool Covers(Vec2 point) const override;

 private:
  struct Grid;
  Grid Slices() const;
  void AddSlices(const Grid& grid, Mesh& mesh) const;
  void AddTiles(const Rect& rect, Mesh& mesh) const;
};

}  // namespace engine
