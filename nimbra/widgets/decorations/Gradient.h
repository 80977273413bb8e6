#pragma once

#include <string_view>
#include <vector>

#include "engine/draw/Graphic.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Colours and alphas along 0..1, each with keys of its own in rising order. Between keys they
// blend; beyond the outer ones they stay.
struct ColorGradient {
  // In a screen's file: "0.5: #ff8694".
  template <class T>
  struct Key {
    float time = 0;
    T value{};
  };

  Color Evaluate(float time) const;

  std::vector<Key<Color>> colorKeys{{0, kBlack}, {1, kWhite}};  // their own alphas do not count
  std::vector<Key<float>> alphaKeys;                            // none: opaque
};

// Dyes the corners of its object's graphic from one side of it to the other.
class Gradient : public MeshModifier {
 public:
  enum class Type { Horizontal, Vertical };
  enum class Blend { Override, Add, Multiply };

  void Describe(Fields& fields) override;

  Type GradientType = Type::Horizontal;  // from the left, or from the bottom
  Blend BlendMode = Blend::Multiply;
  float Offset = 0;
  ColorGradient EffectGradient;

  void Modify(Mesh& mesh) override { ModifyMesh(mesh); }
  void ModifyMesh(Mesh& mesh) const;
  Color BlendColor(Color own, Color gradient) const;
};

}  // namespace nimbra
