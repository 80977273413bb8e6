/*
 * Enlarges the meshes drawn below a turning sheet towards its right edge, as perspective would.
 * Apply hangs a modifier on the graphics, and each modifier reads the sheet's rotation for itself
 * in Modify. There the triangles are first cut into pieces, then the vertices are moved in the
 * sheet's own space and brought back.
 */
#include "nimbra/lesson/book/TurnedSheet.h"

#include <array>

namespace nimbra {
namespace {

constexpr float kNearness = 0.09f;  // of a sheet's edge when it points at the child
constexpr int kHalvings = 2;        // of a triangle's sides, so that its texture bends along
constexpr float kStraight = 150;    // units; a letter or an eye does without

using Triangle = std::array<Vertex, 3>;

Vertex Between(const Vertex& a, const Vertex& b) {
  return {(a.position + b.position) / 2.0f, (a.uv + b.uv) / 2.0f, Lerp(a.color, b.color, 0.5f)};
}

bool IsSmall(const Triangle& triangle) {
  const auto& [a, b, c] = triangle;
  return glm::distance(a.position, b.position) < kStraight &&
         glm::distance(b.position, c.position) < kStraight;
}

void AddPieces(const Triangle& whole, int halvings, Mesh& mesh) {
  const auto& [a, b, c] = whole;
  if (halvings == 0)
    return mesh.AddTriangle(mesh.AddVertex(a), mesh.AddVertex(b), mesh.AddVertex(c));
  const Vertex ab = Between(a, b), bc = Between(b, c), ca = Between(c, a);
  for (const Triangle& piece : {Triangle{a, ab, ca}, {ab, b, bc}, {ca, bc, c}, {ab, bc, ca}})
    AddPieces(piece, halvings - 1, mesh);
}

}  // namespace

void TurnedSheet::Apply(SceneObject* sheet) {
  for (const Graphic* graphic : sheet->FindAllBelow<Graphic>())
    graphic->object->Add<TurnedSheet>()->Sheet = sheet;
}

void TurnedSheet::Modify(Mesh& mesh) {
  // The sine of the turn about the vertical axis: 0 when flat, 1 at a right angle. A flat sheet,
  // or one turned the other way, keeps its mesh.
  const float turned = -(Sheet->LocalRotation() * Vec3(1, 0, 0)).z;
  if (turned < 0.01f) return;

  const Mesh flat = mesh;
  mesh.Clear();
  mesh.pixelsPerUnit = flat.pixelsPerUnit;
  auto part = flat.parts.begin();
  for (size_t first = 0; first + 3 <= flat.indices.size(); first += 3) {
    // Parts that begin at or before this triangle are put into use before its pieces are added, so
    // these keep their texture and blend.
    for (; part != flat.parts.end() && part->firstIndex <= first; ++part)
      mesh.Use(part->texture, part->blend);
    const auto corner = [&](size_t i) { return flat.vertices[flat.indices[first + i]]; };
    const Triangle whole{corner(0), corner(1), corner(2)};
    AddPieces(whole, IsSmall(whole) ? 0 : kHalvings, mesh);
  }

  const Mat4 toSheet = glm::inverse(Sheet->WorldMatrix()) * object->WorldMatrix();
  const Mat4 back = glm::inverse(toSheet);
  const Rect sheet = Sheet->LocalRect();
  const float middle = (sheet.min.y + sheet.max.y) / 2;
  for (Vertex& vertex : mesh.vertices) {
    Vec3 place = toSheet * glm::vec4(vertex.position, 1);
    // At the right edge and a right angle this is 1 / 0.91, about 1.1; at x = 0 it is 1, so the
    // sheet's origin must lie on its left edge.
    const float growth = 1 / (1 - kNearness * turned * place.x / sheet.max.x);
    place.x *= growth;
    place.y = middle + (place.y - middle) * growth;
    vertex.position = back * glm::vec4(place, 1);
  }
}

}  // namespace nimbra
