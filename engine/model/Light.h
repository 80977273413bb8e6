#pragma once

#include <array>

#include "engine/core/Component.h"
#include "engine/draw/Camera.h"

namespace engine {

// Lights the meshes of its layers. A layer without any light gets a soft one from the camera.
class Light final : public Component {
 public:
  enum class Kind {
    Directional,  // shines along its object's z axis
    Point,        // fades out at `range`
    Ambient,      // from all sides
  };

  void Describe(Fields& fields) override;

  Kind kind = Kind::Directional;
  Color color = kWhite;
  float intensity = 1;
  float range = 10;
  LayerMask layers;

 private:
  void OnEnable() override;
  void OnDisable() override;
};

// All the light that falls on one layer. Lamps beyond the first four are left out.
struct Lighting {
  static constexpr int kLamps = 4;

  Lighting(int layer, const Camera& camera);

  Vec3 ambient{0};
  std::array<Vec3, kLamps> colors{};
  std::array<Vec4, kLamps> places{};  // a point and its range, or the way to the light and 0
};

}  // namespace engine
