#pragma once

#include "engine/draw/Graphic.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Leaves of the picture on its object what a brush has painted: broad strokes back and forth, each
// below the last. Its strokes reach over the picture's edge, so that lies within a mask.
//
//   <BrushStrokes/>
//   <BrushStrokes Count="1" FromRight="true"/>   a single sweep
class BrushStrokes final : public MeshModifier {
 public:
  void Describe(Fields& fields) override;

  float Share = 1;  // painted
  int Count = 6;
  bool FromRight = false;  // the first of them

  Vec2 Tip() const;  // of the brush, in the object's space
  void Modify(Mesh& mesh) override;

 private:
  struct Stroke {
    Vec2 from{0}, along{0};
    float length = 0, half = 0;  // half its width
    float tip = 0;               // how long its round end is
  };

  Stroke StrokeAt(int number) const;
};

}  // namespace nimbra
