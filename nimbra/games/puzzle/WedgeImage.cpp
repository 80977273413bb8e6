/*
 * Draws a slice of a disc as a textured polygon with a soft edge, and tests points against it.
 * Outline gives BuildMesh the bare shape, to which Rim is then added; Covers works from the angles
 * alone and leaves Rim out.
 */
#include "nimbra/games/puzzle/WedgeImage.h"

#include "engine/core/Fields.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Texture.h"
#include "nimbra/props/jigsaw/Outline.h"

namespace nimbra {
namespace {

constexpr float kDegreesPerSide = 3;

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
  // A slice closes through the centre: 90 degrees give 31 points on the arc and this one. A full
  // disc's last point repeats its first, so 120 remain.
  Degrees < 360 ? corners.push_back(Vec2(0)) : corners.pop_back();
  return corners;
}

void WedgeImage::BuildMesh(Mesh& mesh) {
  const Vec2 size = texture ? Vec2(texture->Size()) : Vec2(1);
  // Radius must not be zero. For a 200 by 100 texture, u runs from 0.25 to 0.75 across the disc
  // and v from 0 to 1, downwards.
  const Vec2 toUv = Vec2(1, -1) * std::min(size.x, size.y) / size / (2 * Radius);
  const std::vector<Vec2> outline = Outline();
  const auto corners = [&](float rim, float alpha) {
    std::vector<Vertex> vertices;
    for (const Vec2 at : Grown(outline, rim))
      vertices.push_back(
          {Vec3(Centre + at, 0), 0.5f + at * toUv, color.WithAlpha(color.a * alpha)});
    return vertices;
  };

  // A fringe of one pixel smooths the edge.
  const std::vector<Vertex> solid = corners(Rim, 1);
  mesh.Use(texture);
  mesh.AddPolygon(solid);
  AddStrip(mesh, solid, corners(Rim + 1 / mesh.pixelsPerUnit, 0));
}

bool WedgeImage::Covers(Vec2 point) const {
  const Vec2 at = point - Centre;
  // Adding 720 keeps the dividend positive, as fmod would keep a minus sign. With From at 90, a
  // point at -170 degrees gives 460, and so 100 into the slice.
  const float angle = std::fmod(glm::degrees(std::atan2(at.y, at.x)) - From + 720, 360.0f);
  return glm::length(at) <= Radius && angle <= Degrees;
}

}  // namespace nimbra
