#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

class Texture;

enum class Blend { Normal, Additive, Multiply, Screen };

struct Vertex {
  Vec3 position{0};  // in the object's own space
  Vec2 uv{0};        // (0, 0) is the texture's top left
  Color color;
};

// Triangles, drawn in order and seen from both sides.
struct Mesh {
  // The triangles from `firstIndex` up to the next part's share a texture.
  struct Part {
    size_t firstIndex = 0;
    std::shared_ptr<Texture> texture;  // null: plain colour
    Blend blend = Blend::Normal;
  };

  // What is added from now on is drawn with this; at first, with plain colour.
  void Use(const std::shared_ptr<Texture>& texture, Blend blend = Blend::Normal);

  uint32_t AddVertex(const Vertex& vertex);  // returns its index
  void AddTriangle(uint32_t a, uint32_t b, uint32_t c);
  void AddQuad(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d);  // all round
  void AddQuad(const Rect& rect, const Rect& uv, Color color);  // `uv.min` lies at the top left
  void AddPolygon(const std::vector<Vertex>& corners);          // a convex one
  void Clear();

  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<Part> parts;

  // Given to whoever builds the mesh: about how many pixels one of its units will cover.
  float pixelsPerUnit = 1;
};

// Leaves of a convex polygon of one colour what lies on the `inward` side of a line through
// `point`.
void CutAlong(std::vector<Vertex>& polygon, Vec2 point, Vec2 inward);

inline constexpr Rect kWholeTexture{Vec2(0), Vec2(1)};

}  // namespace engine
