#pragma once

#include <vector>

#include "engine/draw/RawImage.h"
#include "nimbra/Engine.h"

namespace nimbra {

// A slice of a round picture, as of a cake. The disc shows the middle square of the texture.
class WedgeImage final : public RawImage {
 public:
  void Describe(Fields& fields) override;

  float Radius = 100;
  float From = 0, Degrees = 360;  // half the disc at most, or all of it
  Vec2 Centre{0};                 // of the disc, in the object's space
  float Rim = 0;                  // by which it reaches further on every side

  void BuildMesh(Mesh& mesh) override;
  bool Covers(Vec2 point) const override;

 private:
  std::vector<Vec2> Outline() const;
};

}  // namespace nimbra
