#include "nimbra/games/puzzle/WedgeImage.h"

#include "engine/core/Fields.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Texture.h"

namespace nimbra {
namespace {

constexpr float kDegreesPerSide = 3;

Vec2 Outward(Vec2 from, Vec2 to) { return glm::normalize(Vec2(to.y - from.y, from.x - to.x)); }

}  // namespace

void WedgeImage::Describe(Fields& fields) {
  RawImage::Describe(fields);
  fields("Radius", Radius)("Rim", Rim);
}

// Counter-clockwise, around the disc's centre.
std::vector<Vec2> WedgeImage::Outline() const {
  const int sides = static_cast<int>(std::ceil(Degrees / kDegreesPerSide));
  std::vector<Vec2> corners;
  for (int i = 0; i <= sides; ++i) {
    const float angle = glm::radians(From + Degrees * i / sides);
    corners.push_back(Radius * Vec2(std::cos(angle), std::sin(angle)));
  }
  Degrees < 360 ? corners.push_back(Vec2(0)) : corners.pop_back();
  return corners;
}

void WedgeImage::BuildMesh(Mesh& mesh) {
  const Vec2 size = texture ? Vec2(texture->Size()) : Vec2(1);
  const Vec2 toUv = Vec2(1, -1) * std::min(size.x, size.y) / size / (2 * Radius);
  const auto vertex = [&](Vec2 at, float alpha) {
    return Vertex{Vec3(Centre + at, 0), 0.5f + at * toUv, color.WithAlpha(color.a * alpha)};
  };

  // A fringe of one pixel smooths the edge.
  const std::vector<Vec2> corners = Outline();
  const size_t count = corners.size();
  std::vector<Vertex> solid, fringe;
  for (size_t i = 0; i < count; ++i) {
    const Vec2 before = Outward(corners[(i + count - 1) % count], corners[i]);
    const Vec2 after = Outward(corners[i], corners[(i + 1) % count]);
    const Vec2 out = (before + after) / (1 + glm::dot(before, after));
    solid.push_back(vertex(corners[i] + out * Rim, 1));
    fringe.push_back(vertex(corners[i] + out * (Rim + 1 / mesh.pixelsPerUnit), 0));
  }
  mesh.Use(texture);
  mesh.AddPolygon(solid);
  for (size_t i = 0, last = count - 1; i < count; last = i++)
    mesh.AddQuad(solid[last], solid[i], fringe[i], fringe[last]);
}

bool WedgeImage::Covers(Vec2 point) const {
  const Vec2 at = point - Centre;
  const float angle = std::fmod(glm::degrees(std::atan2(at.y, at.x)) - From + 720, 360.0f);
  return glm::length(at) <= Radius && angle <= Degrees;
}

}  // namespace nimbra
