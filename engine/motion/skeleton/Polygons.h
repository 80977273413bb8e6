#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/draw/Mesh.h"

namespace engine {

// The triangles that fill an outline which does not cross itself, as indices of its corners.
std::vector<int> Triangulate(std::span<const Vec2> outline);

// Cuts off what of a convex polygon lies outside the triangle.
void CutToTriangle(std::vector<Vertex>& polygon, const std::array<Vec2, 3>& triangle);

}  // namespace engine
