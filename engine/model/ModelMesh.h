#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

class Assets;
class Texture;

struct MeshMaterial {
  enum class Alpha { Opaque, Mask, Blend };
  enum class Wrap { Repeat, Clamp, Mirror };  // the texture beyond 0..1

  std::shared_ptr<Texture> texture;
  Alpha alpha = Alpha::Opaque;
  float cutoff = 0.5f;  // of a mask
  bool twoSided = false;
  bool unlit = false;
  Wrap wrapU = Wrap::Repeat, wrapV = Wrap::Repeat;
};

// Triangles of one material. Every index in it has been checked.
struct MeshPart {
  struct Point {
    Vec3 position{0};
    Vec3 normal{0};
  };
  struct Paint {
    Vec4 color{1};  // as on the screen, with the material's own colour in it
    Vec2 uv{0};
  };
  struct Influence {
    std::array<uint16_t, 4> joints{};
    Vec4 weights{0};
  };
  struct Shift {
    uint32_t point;
    Point by;
  };

  std::vector<Point> points;
  std::vector<Paint> paints;               // one a point
  std::vector<Influence> influences;       // one a point, or none
  std::vector<std::vector<Shift>> shapes;  // for each shape, the points that it moves
  std::vector<uint32_t> triangles;
  MeshMaterial material;
};

struct ModelMesh {
  // The first mesh of a model.
  static std::shared_ptr<ModelMesh> Load(Assets& assets, const std::string& path);

  std::vector<std::shared_ptr<const MeshPart>> parts;
  std::vector<std::string> shapeNames;
  std::vector<float> restWeights;  // 0..100, one a shape
  std::vector<Mat4> inverseBinds;  // one a joint; none without a skin
};

}  // namespace engine
