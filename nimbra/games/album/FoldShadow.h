#pragma once

#include "engine/draw/Graphic.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Darkens its rectangle beside a line, less and less with the distance. It needs no mask.
class FoldShadow final : public Graphic {
 public:
  FoldShadow() { raycast = false; }

  // In its own space: a point of the line, and the direction in which the shadow falls.
  Vec2 point{0};
  Vec2 away{1, 0};

  void BuildMesh(Mesh& mesh) override;
};

}  // namespace nimbra
