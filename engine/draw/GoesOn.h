#pragma once

#include "engine/draw/Graphic.h"

namespace engine {

// For an image that some screens are larger than: its picture goes on, up to the edges of the
// object around it. To the left and right its mirror image does, and above and below its outermost
// rows of pixels, like a clear sky, a floor, or stripes on a wall. That costs no memory, and the
// image keeps its size, so whatever is placed on it stays there.
//
//   <Image name="Land" size="2340,1440" sprite="Map/Land"><GoesOn below="mirrored"/></Image>
class GoesOn final : public MeshModifier {
 public:
  enum class Way { Plain, Mirrored };

  void Describe(Fields& fields) override;

  Way above = Way::Plain, below = Way::Plain;

  Rect Reach() const;  // what the picture fills, in the image's own space

  void Modify(Mesh& mesh) override;
};

}  // namespace engine
