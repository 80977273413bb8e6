/*
 * Replaces a picture's mesh with the part of it that a brush has covered so far. `Share` times
 * `Count` tells how many strokes are done, and its fraction how far the current one has come.
 * StrokeAt lays out each stroke from the object's rectangle, and both Tip and Modify go by it, so
 * the brush stays with the end of the paint.
 */
#include "nimbra/lesson/parts/BrushStrokes.h"

#include "engine/core/Fields.h"
#include "engine/draw/Texture.h"

namespace nimbra {
namespace {

constexpr float kSlope = -0.16f;   // several lean, as a hand's do
constexpr float kOverlap = 1.12f;  // of a stroke with the next
constexpr float kSoftEdge = 9;
constexpr float kLongestTip = 90;
constexpr int kPieces = 16;  // of a stroke: it isn't quite straight
constexpr float kWaves = 2.2f, kWaveHeight = 0.07f;

}  // namespace

void BrushStrokes::Describe(Fields& fields) { fields("Count", Count)("FromRight", FromRight); }

BrushStrokes::Stroke BrushStrokes::StrokeAt(int number) const {
  const Rect area = object->LocalRect();
  const Vec2 size = area.Size();
  // Leaning strokes have to begin above the picture's corner and to end below the other one.
  const float slope = Count > 1 ? kSlope : 0;
  // For a picture of 500 by 400 and six strokes, the lean is 80 and the spacing 480 / 6 = 80, so
  // the first stroke's middle lies on the upper edge and the last one's on the lower.
  const float lean = std::abs(slope) * size.x, spacing = (size.y + lean) / Count;
  const float half = spacing * kOverlap / 2, tip = std::min(half, kLongestTip);
  const Vec2 middle(area.Center().x, area.max.y + lean / 2 - (number + 0.5f) * spacing);
  const bool leftwards = (number % 2 == 1) != FromRight;
  const Vec2 reach = (size.x / 2 + tip) * Vec2(1, slope) * (leftwards ? -1.0f : 1.0f);
  return {middle - reach, glm::normalize(reach), 2 * glm::length(reach), half, tip};
}

Vec2 BrushStrokes::Tip() const {
  const float done = std::clamp(Share, 0.0f, 1.0f) * Count;
  // At a share of 1, `done` equals Count; the cap keeps to the last stroke, at its full length.
  const int number = std::min(static_cast<int>(done), Count - 1);
  const Stroke stroke = StrokeAt(number);
  const Rect area = object->LocalRect();
  return glm::clamp(stroke.from + (done - number) * stroke.length * stroke.along, area.min,
                    area.max);
}

void BrushStrokes::Modify(Mesh& mesh) {
  if (Share >= 1 || mesh.vertices.size() < 3 || mesh.parts.empty()) return;
  // Copied by value, since the mesh is cleared below. Vertices 0 and 2 are taken as opposite
  // corners, from which each new point gets its uv.
  const Vertex low = mesh.vertices[0], high = mesh.vertices[2];
  const std::shared_ptr<Texture> texture = mesh.parts.back().texture;
  const Vec2 toUv = (high.uv - low.uv) / Vec2(high.position - low.position);
  const auto corner = [&](Vec2 at, float alpha) {
    const Vec2 uv = low.uv + (at - Vec2(low.position)) * toUv;
    return Vertex{Vec3(at, 0), uv, low.color.WithAlpha(low.color.a * alpha)};
  };

  mesh.Clear();
  mesh.Use(texture);
  const float done = Share * Count;
  for (int number = 0; number < done; ++number) {
    const Stroke stroke = StrokeAt(number);
    const float tip = std::min(done - number, 1.0f) * stroke.length;
    const Vec2 across(-stroke.along.y, stroke.along.x);
    std::vector<Vertex> last;
    for (int piece = 0; piece <= kPieces; ++piece) {
      // The pieces get shorter towards the tip, which is round.
      const float at = tip * std::sin(piece * glm::half_pi<float>() / kPieces);
      // Falls from 1 to 0 over the round end. Half way along it, sqrt(0.5 * 1.5) leaves about 0.87
      // of the width.
      const float round = std::min((tip - at) / stroke.tip, 1.0f);
      const float wave = 1 + kWaveHeight * std::sin(number + kWaves * at / stroke.half);
      const float half = stroke.half * wave * std::sqrt(round * (2 - round));
      const Vec2 middle = stroke.from + at * stroke.along;
      // The outer two of the four points are transparent, so the paint fades out over kSoftEdge on
      // both sides.
      const std::vector<Vertex> row{
          corner(middle + (half + kSoftEdge) * across, 0), corner(middle + half * across, 1),
          corner(middle - half * across, 1), corner(middle - (half + kSoftEdge) * across, 0)};
      for (size_t i = 1; i < row.size() && !last.empty(); ++i)
        mesh.AddQuad(last[i - 1], last[i], row[i], row[i - 1]);
      last = row;
    }
  }
}

}  // namespace nimbra
