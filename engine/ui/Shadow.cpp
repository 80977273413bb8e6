/*
 * Doubles the mesh in place and relies on the order of drawing: the first half is shifted and
 * recoloured, the second stays as it was.
 */
#include "engine/ui/Shadow.h"

#include "engine/core/Fields.h"

namespace engine {

void Shadow::Describe(Fields& fields) { fields("color", color)("offset", offset); }

void Shadow::Modify(Mesh& mesh) {
  // What is there becomes the shadow, and a copy of it is drawn afterwards.
  const auto vertexCount = static_cast<uint32_t>(mesh.vertices.size());
  const size_t indexCount = mesh.indices.size();
  const size_t partCount = mesh.parts.size();
  // Copies of indices that lie before the first part would otherwise run on in the last one.
  if (partCount > 0 && mesh.parts[0].firstIndex > 0) mesh.Use(nullptr);
  for (size_t i = 0; i < partCount; ++i) {
    Mesh::Part part = mesh.parts[i];
    part.firstIndex += indexCount;
    mesh.parts.push_back(std::move(part));
  }
  for (size_t i = 0; i < indexCount; ++i) mesh.indices.push_back(mesh.indices[i] + vertexCount);
  for (uint32_t i = 0; i < vertexCount; ++i) {
    mesh.vertices.push_back(mesh.vertices[i]);
    // Taken only after the push, which may move the vertices to new memory.
    Vertex& shadow = mesh.vertices[i];
    shadow.position += Vec3(offset, 0);
    shadow.color = color.WithAlpha(color.a * shadow.color.a);
  }
}

}  // namespace engine
