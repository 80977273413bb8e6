#pragma once

#include "engine/draw/Graphic.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Leaves of the picture on its object what a brush has painted: broad strokes back and forth, each
// below the last. Its strokes reach over the picture's edge, so that lies within a mask.
class BrushStrokes final : public MeshModifier {
 public:
  float Share = 1;  // painted

  Vec2 Tip() const;  // of the brush, in the object's space
  void Modify(Mesh& mesh) override;

 private:
  struct Stroke {
    Vec2 from{0}, along{0};
    float length = 0, half = 0;  // half its width
  };

  Stroke StrokeAt(int number) const;
};

}  // namespace nimbra
