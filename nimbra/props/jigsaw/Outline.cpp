/*
 * Moves an outline outward and joins two outlines by a strip, for the layers that JigsawImage
 * draws.
 */
#include "nimbra/props/jigsaw/Outline.h"

namespace nimbra {
namespace {

constexpr float kSharpest = 1.6f;  // how far a pointed corner moves, for each unit

Vec2 Outward(Vec2 from, Vec2 to) { return glm::normalize(Vec2(to.y - from.y, from.x - to.x)); }

}  // namespace

std::vector<Vec2> Grown(std::span<const Vec2> outline, float by) {
  const size_t count = outline.size();
  std::vector<Vec2> grown;
  for (size_t i = 0; i < count; ++i) {
    const Vec2 before = Outward(outline[(i + count - 1) % count], outline[i]);
    const Vec2 after = Outward(outline[i], outline[(i + 1) % count]);
    // Long enough to move both sides by one: at a right angle it is (1, 1), 1.41 long, which
    // kSharpest leaves whole.
    const Vec2 out = (before + after) / (1 + glm::dot(before, after));
    grown.push_back(outline[i] + out * by * std::min(1.0f, kSharpest / glm::length(out)));
  }
  return grown;
}

void AddStrip(Mesh& mesh, std::span<const Vertex> inner, std::span<const Vertex> outer) {
  // Starting with the final corner as last closes the ring.
  for (size_t i = 0, last = inner.size() - 1; i < inner.size(); last = i++)
    mesh.AddQuad(inner[last], inner[i], outer[i], outer[last]);
}

}  // namespace nimbra
