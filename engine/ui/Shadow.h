#pragma once

#include "engine/draw/Graphic.h"

namespace engine {

// Draws the graphic of its object a second time, shifted and in one colour, behind itself.
class Shadow : public MeshModifier {
 public:
  void Describe(Fields& fields) override;

  Color color = kBlack.WithAlpha(0.25f);
  Vec2 offset{0, -4};

  void Modify(Mesh& mesh) override;
};

}  // namespace engine
