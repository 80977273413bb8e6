/*
 * Builds the mesh of a sprite as up to nine slices or as tiles, then cuts it down to the filled
 * part. `Slices` works out the lines between the slices, and both drawing and the press test rely
 * on it, so that a press reads the alpha of the pixel that is drawn there. It is worked out anew
 * at each call, from the object's present size.
 */
#include "engine/draw/Image.h"

#include <array>
#include <numbers>

#include "engine/core/Fields.h"

namespace engine {
namespace {

// The four lines that part a sliced sprite along one axis: where they lie and what they show.
struct Lines {
  std::array<float, 4> at;
  std::array<float, 4> uv;

  float UvAt(float place) const {
    // A place outside the lines counts to the nearest outer cell. A cell without length yields its
    // first uv instead of dividing by zero.
    const int cell = place < at[1] ? 0 : place <= at[2] ? 1 : 2;
    const float length = at[cell + 1] - at[cell];
    return Lerp(uv[cell], uv[cell + 1], length != 0 ? (place - at[cell]) / length : 0);
  }
};

// The points on one side of a line.
struct HalfPlane {
  Vec2 point;
  Vec2 inward;
};

// The filled part of a rectangle as convex pieces, each within all of its half planes.
std::vector<std::vector<HalfPlane>> FilledPieces(const Rect& rect, Image::Fill fill, float amount) {
  const Vec2 fromMin = rect.min + rect.Size() * amount, fromMax = rect.max - rect.Size() * amount;
  if (fill == Image::Fill::Left) return {{{fromMin, {-1, 0}}}};
  if (fill == Image::Fill::Right) return {{{fromMax, {1, 0}}}};
  if (fill == Image::Fill::Bottom) return {{{fromMin, {0, -1}}}};
  if (fill == Image::Fill::Top) return {{{fromMax, {0, 1}}}};

  const float turn = fill == Image::Fill::Clockwise ? 1 : -1;
  const float angle = amount * 2 * std::numbers::pi_v<float>;
  const HalfPlane firstHalf{rect.Center(), {turn, 0}}, secondHalf{rect.Center(), {-turn, 0}};
  // The hand starts at the top. Clockwise at 0.25 the angle is 90 degrees and this keeps what lies
  // above the centre; with the right half, that leaves the upper right quarter.
  const HalfPlane behindHand{rect.Center(), {-turn * std::cos(angle), std::sin(angle)}};
  if (amount <= 0.5f) return {{firstHalf, behindHand}};
  // More than half is not convex, so it takes two pieces. They don't overlap, or a translucent
  // image would be drawn twice there.
  return {{firstHalf}, {secondHalf, behindHand}};
}

// Cuts a mesh of quads down to the pieces.
void KeepOnly(const std::vector<std::vector<HalfPlane>>& pieces, Mesh& mesh) {
  const std::vector<Vertex> quads = std::exchange(mesh.vertices, {});
  mesh.indices.clear();
  // Relies on four vertices for each quad, in order, which holds for what `AddSlices` and
  // `AddTiles` add.
  for (auto quad = quads.begin(); quad != quads.end(); quad += 4) {
    for (const std::vector<HalfPlane>& piece : pieces) {
      std::vector<Vertex> polygon(quad, quad + 4);
      for (const auto& [point, inward] : piece) CutAlong(polygon, point, inward);
      mesh.AddPolygon(polygon);
    }
  }
}

}  // namespace

struct Image::Grid {
  Lines x, y;
};

void Image::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields("sprite", sprite)("preserveAspect", preserveAspect)("borderScale", borderScale);
  fields.Choice("fill", fill,
                {"none", "left", "right", "bottom", "top", "clockwise", "counterClockwise"});
  fields("fillAmount", fillAmount)("hideEmpty", hideEmpty)("tiled", tiled)("hollow", hollow);
  fields("hitThreshold", hitThreshold);
}

void Image::SetNativeSize() {
  // `Slices` lets the picture stick out by the overhang on each side, so the object itself is
  // smaller by that much.
  if (sprite) object->SetSize(sprite->Size() - 2 * sprite->overhang);
}

Image::Grid Image::Slices() const {
  // Without a sprite a default one takes its place, so that the same steps serve a plain
  // rectangle.
  const Sprite plain;
  const Sprite& shown = sprite ? *sprite : plain;
  Rect rect = preserveAspect ? RectShapedLike(shown.Size()) : object->LocalRect();
  const Rect& uv = shown.region;
  const Vec2 low(shown.border.x, shown.border.y), high(shown.border.z, shown.border.w);

  // Both axes shrink alike, so that a round corner stays round.
  float scale = borderScale;
  for (int axis : {0, 1}) {
    const float borders = low[axis] + high[axis] - 2 * shown.overhang;
    // Borders of 40 and 40 on a width of 60 give 0.75. The height can then only lower that
    // further, as the scale so far is the upper limit. The inner `max` keeps the limits of `clamp`
    // in order when `borderScale` is negative.
    if (borders > 0) scale = std::clamp(rect.Size()[axis] / borders, 0.0f, std::max(scale, 0.0f));
  }
  rect = {rect.min - shown.overhang * scale, rect.max + shown.overhang * scale};
  const Vec2 innerMin = rect.min + low * scale, innerMax = rect.max - high * scale;
  // The lower limit avoids a division by zero for a sprite without size.
  const Vec2 uvPerUnit = uv.Size() / glm::max(shown.Size(), 1e-3f);
  const Vec2 uvLow = low * uvPerUnit, uvHigh = high * uvPerUnit;
  // Places count upwards but v counts downwards, so the bottom line gets the greatest v.
  return {{{rect.min.x, innerMin.x, innerMax.x, rect.max.x},
           {uv.min.x, uv.min.x + uvLow.x, uv.max.x - uvHigh.x, uv.max.x}},
          {{rect.min.y, innerMin.y, innerMax.y, rect.max.y},
           {uv.max.y, uv.max.y - uvLow.y, uv.min.y + uvHigh.y, uv.min.y}}};
}

void Image::AddSlices(const Grid& grid, Mesh& mesh) const {
  const auto& [x, y] = grid;
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      const Rect cell{{x.at[column], y.at[row]}, {x.at[column + 1], y.at[row + 1]}};
      // Without borders the outer cells are empty, and one quad remains.
      if (cell.Size().x <= 0 || cell.Size().y <= 0) continue;
      if (hollow && row == 1 && column == 1) continue;
      mesh.AddQuad(cell, {{x.uv[column], y.uv[row + 1]}, {x.uv[column + 1], y.uv[row]}}, color);
    }
  }
}

void Image::AddTiles(const Rect& rect, Mesh& mesh) const {
  constexpr float kMostTilesInARow = 128;
  const float area = rect.Size().x * rect.Size().y;
  // Written as a negation so that NaN is turned away too; an infinite area would make the count of
  // tiles meaningless.
  if (!(rect.Size().x > 0 && area > 0 && std::isfinite(area))) return;
  // Tiles grow rather than exceed 128 in a row: a sprite 10 wide on a width of 2560 is drawn 20
  // wide.
  const Vec2 size = glm::max(sprite->Size(), rect.Size() / kMostTilesInARow);
  const glm::ivec2 count = glm::ceil(rect.Size() / size);
  const Rect& uv = sprite->region;
  for (int i = 0; i < count.x * count.y; ++i) {
    const Vec2 min = rect.min + size * Vec2(i % count.x, i / count.x);
    const Rect tile{min, glm::min(min + size, rect.max)};
    // The last tile of a row or column is cut, not squeezed: tiles of 100 on a width of 250 end
    // with one 50 wide that shows the left half of the sprite.
    const Vec2 shown = uv.Size() * tile.Size() / size;
    mesh.AddQuad(tile, {{uv.min.x, uv.max.y - shown.y}, {uv.min.x + shown.x, uv.max.y}}, color);
  }
}

void Image::BuildMesh(Mesh& mesh) {
  if ((hideEmpty && !sprite) || (fill != Fill::None && fillAmount <= 0)) return;
  const Grid grid = Slices();
  // The outer lines include the overhang, so the fill is measured over all that is drawn.
  const Rect rect{{grid.x.at[0], grid.y.at[0]}, {grid.x.at[3], grid.y.at[3]}};
  mesh.Use(sprite ? sprite->texture : nullptr);
  if (tiled && sprite) {
    AddTiles(rect, mesh);
  } else {
    AddSlices(grid, mesh);
  }
  // Comes last, since it cuts the finished quads. From 1 on, the mesh is whole already.
  if (fill != Fill::None && fillAmount < 1) KeepOnly(FilledPieces(rect, fill, fillAmount), mesh);
}

bool Image::Covers(Vec2 point) const {
  if (!Graphic::Covers(point)) return false;
  // Tiles repeat the sprite, so the lines of the slices would not lead to the right pixel; a tiled
  // image is hit anywhere in its rectangle.
  if (hitThreshold <= 0 || tiled || !sprite || !sprite->texture) return true;
  const auto [x, y] = Slices();
  return sprite->texture->AlphaAt({x.UvAt(point.x), y.UvAt(point.y)}) >= hitThreshold;
}

}  // namespace engine
