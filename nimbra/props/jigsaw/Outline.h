#pragma once

#include <span>
#include <vector>

#include "engine/draw/Mesh.h"
#include "nimbra/Engine.h"

namespace nimbra {

// The same outline, moved outward by so much on every side. It runs counter-clockwise.
std::vector<Vec2> Grown(std::span<const Vec2> outline, float by);

// A strip between two outlines of equally many corners.
void AddStrip(Mesh& mesh, std::span<const Vertex> inner, std::span<const Vertex> outer);

}  // namespace nimbra
