#pragma once

#include <array>
#include <vector>

#include "engine/draw/RawImage.h"
#include "nimbra/Engine.h"

namespace nimbra {

// A jigsaw's piece, or the hollow that it leaves: a rectangle with knobs, which reach beyond it.
class JigsawImage final : public RawImage {
 public:
  // One that lies astray is so small that its knobs stay within the slot.
  enum class Look { Hollow, Loose, Astray, Home };
  // What each side has, from the lower one counter-clockwise: 1 for a knob, -1 for a notch.
  using Knobs = std::array<int, 4>;

  void Describe(Fields& fields) override;

  Look look = Look::Home;
  float hint = 0;  // of a hollow: how much of its piece's picture it shows

  // A loose one also takes presses in the square around it, for a finger to get hold of a narrow
  // piece, but takes nothing from these.
  Refs<JigsawImage> Others;

  void CutOut(const Knobs& knobs);  // in its present size

  void BuildMesh(Mesh& mesh) override;
  bool Covers(Vec2 point) const override;

 private:
  float DistanceTo(Vec3 place) const;  // from its rectangle
  void AddLayer(Mesh& mesh, float grow, float fringe, Vec2 shift, Color color) const;

  std::vector<Vec2> outline_;  // around the rectangle's middle
  std::vector<int> triangles_;
};

}  // namespace nimbra
