/*
 * Turns a rectangle with knobs and notches into an outline and triangles, draws it in layers and
 * tells which presses fall on it. CutOut has to run again whenever the object's size changes,
 * since outline_ and triangles_ are kept from one cut to the next. BuildMesh stacks its layers
 * from that one outline, each grown by another amount, and look decides which layers there are and
 * how large they come out.
 */
#include "nimbra/props/jigsaw/JigsawImage.h"

#include <numbers>

#include "engine/core/Fields.h"
#include "engine/draw/Mesh.h"
#include "engine/motion/skeleton/Polygons.h"
#include "nimbra/props/jigsaw/Outline.h"

namespace nimbra {
namespace {

constexpr float kKnobRadius = 0.11f;  // of the shorter side
constexpr float kNeck = 0.45f;        // how far its middle stands out, in radiuses
constexpr int kKnobSides = 14;

constexpr float kLooseScale = 0.95f;
// In a square slot of 100, a knob reaches 50 + 1.45 * 11 = 66 from the middle; at this scale that
// is 48, within the slot's 50 before the rim is added.
constexpr float kAstrayScale = 0.73f;  // facing knobs do not touch
constexpr float kRim = 5;
constexpr float kShadow = 8;
constexpr Color kShadowColor = Color::FromBytes(84, 52, 20, 90);
constexpr float kSeam = 3;
constexpr Color kSeamColor = Color::FromBytes(220, 180, 124, 255);

// From one corner to the next, without the latter.
void AddSide(std::vector<Vec2>& outline, Vec2 from, Vec2 to, int knob, float radius) {
  outline.push_back(from);
  if (knob == 0) return;
  const Vec2 along = glm::normalize(to - from);
  const Vec2 out = Vec2(along.y, -along.x) * static_cast<float>(knob);
  // The arc starts and ends this far below the knob's middle, where kNeck + sin(angle) is 0, so
  // both ends lie on the side itself. The opening is 1.79 radiuses wide and the knob 2, which
  // makes the neck.
  const float below = std::asin(kNeck);
  for (int i = 0; i <= kKnobSides; ++i) {
    const float angle = std::numbers::pi_v<float> + below -
                        (std::numbers::pi_v<float> + 2 * below) * i / kKnobSides;
    outline.push_back((from + to) / 2.0f +
                      radius * (along * std::cos(angle) + out * (kNeck + std::sin(angle))));
  }
}

}  // namespace

void JigsawImage::Describe(Fields& fields) {
  RawImage::Describe(fields);
  fields.Choice("look", look, {"Hollow", "Loose", "Astray", "Home"});
}

void JigsawImage::CutOut(const Knobs& knobs) {
  const Vec2 half = object->Size() / 2.0f;
  // Counter-clockwise from the lower left, which matches the order of Knobs and the direction that
  // Grown needs.
  const Vec2 corners[] = {-half, {half.x, -half.y}, half, {-half.x, half.y}};
  outline_.clear();
  for (int side = 0; side < 4; ++side) {
    AddSide(outline_, corners[side], corners[(side + 1) % 4], knobs[side],
            2 * kKnobRadius * std::min(half.x, half.y));
  }
  triangles_ = Triangulate(outline_);
}

void JigsawImage::BuildMesh(Mesh& mesh) {
  const float pixel = 1 / mesh.pixelsPerUnit;
  if (look == Look::Loose || look == Look::Astray) {
    // The shadow is solid up to 1 beyond the outline and has faded out at 9, so its blur is
    // centred on the rim's edge at 5.
    AddLayer(mesh, kRim - kShadow / 2, kShadow, {0, -kShadow}, kShadowColor);
    AddLayer(mesh, kRim, pixel, Vec2(0), kWhite);
  }
  // This sheet fills the whole cell and the next layer is 3 smaller all round, so a line in the
  // seam's colour stays visible.
  if (look == Look::Hollow) AddLayer(mesh, pixel / 2, 0, Vec2(0), kSeamColor);
  const bool hollow = look == Look::Hollow;
  if (!hollow) mesh.Use(texture);
  // Those at home overlap a little, or the tray would shine through their seams.
  const float grow = look == Look::Home ? pixel / 2 : look == Look::Hollow ? -kSeam : 0;
  AddLayer(mesh, grow, look == Look::Home ? 0 : pixel, Vec2(0), color);
  if (!hollow || hint == 0) return;
  mesh.Use(texture);
  AddLayer(mesh, grow, 0, Vec2(0), kWhite.WithAlpha(hint));
}

bool JigsawImage::Covers(Vec2 point) const {
  if (RawImage::Covers(point)) return true;
  const Rect rect = object->LocalRect();
  const Vec2 size = rect.Size(), off = glm::abs(point - (rect.min + rect.max) / 2.0f);
  // The square has the longer side: a loose piece of 60 by 200 is also taken up to 100 to the left
  // or right of its middle, not just 30.
  if (look != Look::Loose || std::max(off.x, off.y) > std::max(size.x, size.y) / 2) return false;
  const Vec3 place = object->ToWorld({point, 0});
  const float distance = DistanceTo(place);
  return std::ranges::none_of(Others, [&](const JigsawImage* other) {
    return other->object->LocalRect().Contains(other->object->ToLocal(place)) ||
           (other->look == Look::Loose && other->DistanceTo(place) < distance);
  });
}

// Measured in world units, so that pieces of different scale can be compared; 0 inside the
// rectangle.
float JigsawImage::DistanceTo(Vec3 place) const {
  const Rect rect = object->LocalRect();
  const Vec2 nearest = glm::clamp(Vec2(object->ToLocal(place)), rect.min, rect.max);
  return glm::distance(object->ToWorld({nearest, 0}), place);
}

void JigsawImage::AddLayer(Mesh& mesh, float grow, float fringe, Vec2 shift, Color color) const {
  const Rect rect = object->LocalRect();
  const Vec2 middle = (rect.min + rect.max) / 2.0f;
  const float scale = look == Look::Loose ? kLooseScale : look == Look::Astray ? kAstrayScale : 1;
  const auto corners = [&](float by, float alpha) {
    std::vector<Vertex> vertices;
    // Divided by the scale here and multiplied by it below, a rim of 5 stays 5 on a piece of any
    // look. The share of the picture comes from the unscaled corner, so knobs show what lies
    // beyond the cell.
    for (const Vec2 at : Grown(outline_, by / scale)) {
      const Vec2 share = at / object->Size();
      vertices.push_back(
          {Vec3(middle + at * scale + shift, 0),
           Vec2(uvRect) + Vec2(0.5f + share.x, 0.5f - share.y) * Vec2(uvRect.z, uvRect.w),
           color.WithAlpha(color.a * alpha)});
    }
    return vertices;
  };

  const std::vector<Vertex> solid = corners(grow, 1);
  const uint32_t first = mesh.vertices.size();
  for (const Vertex& corner : solid) mesh.AddVertex(corner);
  // Growing keeps the number and order of the corners, so the triangles of the cut serve every
  // layer.
  for (size_t i = 0; i < triangles_.size(); i += 3)
    mesh.AddTriangle(first + triangles_[i], first + triangles_[i + 1], first + triangles_[i + 2]);
  if (fringe > 0) AddStrip(mesh, solid, corners(grow + fringe, 0));
}

}  // namespace nimbra
