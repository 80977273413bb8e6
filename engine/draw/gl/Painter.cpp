/*
 * Turns flat graphics into batches of triangles and draws them, cut to their masks. For an item,
 * the clip area is found first; then the graphic's mesh is built in `mesh_`, projected into
 * `projected_`, split by parts and handed to `batches_`, which are drawn at the end or when a mask
 * needs its texture anew. Masks go through the same `mesh_` and `projected_`, so a mask has to be
 * finished before the mesh of a graphic behind it is begun.
 */
#include "engine/draw/gl/Painter.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/draw/Graphic.h"
#include "engine/draw/Texture.h"
#include "engine/draw/gl/Gpu.h"

namespace engine {
namespace {

constexpr float kFaintest = 0.5f / 255;
// From this many pixels on, drawing without blending is worth a draw call of its own.
constexpr int kLargeArea = 128 * 128;
constexpr int kMostHalvings = 6;
// With more, a picture's half is stretched by a fifth at most, and takes a quarter of the memory.
constexpr float kMostTexelsInAPixel = 2.8f;

float Area(Vec2 a, Vec2 b, Vec2 c) {
  return std::abs((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x));
}

// Whether the sides of a quad run along the pixels.
bool IsUpright(std::span<const BrushVertex> corners) {
  for (size_t i = 0; i < 4; ++i) {
    const Vec4 side = glm::abs(corners[i].clip - corners[(i + 1) % 4].clip);
    if (std::min(side.x, side.y) > 1e-5f || side.w > 1e-5f) return false;
  }
  return true;
}

// Turns one plain quad into one whose sides fade out over a pixel.
void Feather(Mesh& mesh) {
  const Vec3 center = (mesh.vertices[0].position + mesh.vertices[2].position) / 2.0f;
  for (uint32_t i = 0; i < 4; ++i) {
    const Vec3 corner = mesh.vertices[i].position;
    // At 2 pixels a unit this is a quarter of a unit: the inner corner moves in by it and the
    // outer one out by it, so the fade is one pixel wide.
    const Vec3 halfPixel = glm::sign(corner - center) * (0.5f / mesh.pixelsPerUnit);
    mesh.vertices[i].position -= halfPixel;
    mesh.AddVertex({corner + halfPixel, {}, kTransparent});
    // The outer corners get the numbers 4 to 7, which holds only for a mesh of four vertices. The
    // remainder closes the ring: after corner 3 comes 0 again.
    mesh.AddTriangle(i, 4 + i, 4 + (i + 1) % 4);
    mesh.AddTriangle(i, 4 + (i + 1) % 4, (i + 1) % 4);
  }
}

bool IsPlainQuad(const Mesh& mesh) {
  return mesh.vertices.size() == 4 && mesh.indices.size() == 6 &&
         (mesh.parts.empty() || !mesh.parts.back().texture);
}

}  // namespace

PixelBox Painter::Paint(const Scenery& scenery, std::span<const Scenery::Item> items,
                        const Surface& surface, const Mat4& worldToClip) {
  surface_ = surface;
  worldToClip_ = worldToClip;
  // The bottom entry has to be there: it ends the recursion in `ClipOf` for masks that lie in no
  // other.
  openMasks_ = {{Scenery::kUnmasked, {surface.viewport}}};
  PixelBox touched;
  for (const auto& [graphic, placing] : items) {
    if (placing.alpha < kFaintest) continue;
    Guarded([&] {
      touched = touched.With(AddGraphic(*graphic, placing, ClipOf(scenery, placing.mask)));
    });
  }
  batches_.Draw(surface);
  mesh_.Clear();
  return touched;
}

void Painter::Cover(const Surface& surface, Color color, const std::shared_ptr<Texture>& texture,
                    bool opaque, Rect part) {
  surface_ = surface;
  mesh_.Clear();
  mesh_.Use(texture);
  if (surface.topFirst) std::swap(part.min.y, part.max.y);
  mesh_.AddQuad({Vec2(-1), Vec2(1)}, part, color);
  const PixelBox bounds = Project(Mat4(1), kWhite);
  if (bounds.IsEmpty()) return;
  // Without halvings: a pixel takes the mean of four texels by itself.
  const Brush brush{.texture = texture,
                    .clip = {surface.viewport},
                    .color = projected_[0].color,
                    .solid = color.a == 1,
                    .opaque = opaque};
  batches_.AddTriangles(brush, mesh_.indices, batches_.AddVertices(projected_), bounds, true);
  batches_.Draw(surface);
}

PixelBox Painter::AddGraphic(Graphic& graphic, const Scenery::Placing& placing,
                             const ClipArea& clip) {
  if (clip.box.IsEmpty()) return {};
  const Mat4 toClip = worldToClip_ * placing.toWorld;
  BeginMesh(toClip);
  if (!(mesh_.pixelsPerUnit > 0)) return {};
  graphic.BuildMesh(mesh_);
  for (const auto& component : graphic.object->Components()) {
    if (component.get() == &graphic || !component->IsLive()) continue;
    if (auto* modifier = dynamic_cast<MeshModifier*>(component.get())) modifier->Modify(mesh_);
  }

  const Material& material = graphic.material;
  const Color tint = graphic.tint.WithAlpha(graphic.tint.a * placing.alpha);
  const PixelBox bounds = Project(toClip, tint, material.uvOffset);
  AddMesh(batches_,
          {.clip = clip,
           .effects = material.holeRadius > 0 || material.highlight ? &graphic : nullptr,
           .blend = material.blend,
           .repeats = material.uvOffset != Vec2(0)},
          bounds);
  return bounds.Within(clip.box);
}

// --- Masks ---

const ClipArea& Painter::ClipOf(const Scenery& scenery, int mask) {
  // `openMasks_` is one path from the outermost mask inwards. If it holds 2 and 5 and mask 2 is
  // asked for, 5 is dropped; if then 7 within 2 is asked for, 2 is found again and 7 is put on
  // top.
  const auto open = std::find_if(openMasks_.begin(), openMasks_.end(),
                                 [mask](const OpenMask& each) { return each.index == mask; });
  if (open != openMasks_.end()) {
    openMasks_.erase(open + 1, openMasks_.end());
  } else {
    const Scenery::MaskItem& item = scenery.masks[mask];
    // The inner call runs first and leaves the outer mask on top, so that `Narrowed` can tell the
    // depth of the new one. `Narrowed` must not change `openMasks_`, since `outer` refers into it.
    openMasks_.push_back({mask, Narrowed(ClipOf(scenery, item.placing.mask), item)});
  }
  return openMasks_.back().clip;
}

ClipArea Painter::Narrowed(const ClipArea& outer, const Scenery::MaskItem& mask) {
  const Mat4 toClip = worldToClip_ * mask.placing.toWorld;
  BeginMesh(toClip);
  if (!(mesh_.pixelsPerUnit > 0)) return {};
  if (mask.shape) {
    mask.shape->BuildMesh(mesh_);
  } else {
    mesh_.AddQuad(mask.object->LocalRect(), kWholeTexture, kWhite);
  }
  // Only the shape matters, not the colours of its vertices. This comes before `Feather`, whose
  // outer corners have to stay transparent.
  for (Vertex& vertex : mesh_.vertices) vertex.color = kWhite;
  PixelBox box = Project(toClip, kWhite).Within(outer.box);
  if (box.IsEmpty()) return {};
  if (IsPlainQuad(mesh_)) {
    if (IsUpright(projected_)) return {box, outer.coverage};
    Feather(mesh_);
    box = Project(toClip, kWhite).Within(outer.box);
  }

  // Any other shape is drawn into a texture. Masks that lie side by side share it.
  coverages_.resize(std::max(coverages_.size(), openMasks_.size()));
  // A mask directly under the whole viewport finds one entry open and takes texture 0, one within
  // it texture 1. A nested mask therefore never writes to the texture that it reads from.
  std::shared_ptr<Coverage>& coverage = coverages_[openMasks_.size() - 1];
  const glm::ivec2 size = glm::max(surface_.viewport.max, coverage ? coverage->size : box.max);
  if (!coverage || coverage->size != size) coverage = std::make_shared<Coverage>(size);
  // Triangles that wait in `batches_` may still need this part of the texture, so they are drawn
  // before it is overwritten.
  if (batches_.Uses(*coverage, box)) batches_.Draw(surface_);

  const GpuCoverage& target = gpu_.For<GpuCoverage>(coverage);
  target.Close(box);
  // The outer coverage cuts the shape as it is drawn, so the result stands for both, and the items
  // need this one alone.
  AddMesh(maskBatches_, {.clip = {box, outer.coverage}, .opens = true}, box);
  maskBatches_.Draw({target.Framebuffer(), surface_.viewport});
  return {box, coverage};
}

// --- From a mesh to batches ---

Vec2 Painter::ToPixel(Vec4 clip) const {
  const Vec2 share = Vec2(clip) / clip.w * 0.5f + 0.5f;
  return Vec2(surface_.viewport.min) + share * Vec2(surface_.viewport.Size());
}

void Painter::BeginMesh(const Mat4& toClip) {
  mesh_.Clear();
  const Vec2 halfViewport = Vec2(surface_.viewport.Size()) / 2.0f;
  // The first two columns tell how far a step of one unit goes, and the longer counts: a scale of
  // 0.01 in a viewport 800 wide gives 4 pixels a unit. The lower limit keeps a w of 0 from
  // dividing.
  mesh_.pixelsPerUnit = std::max(glm::length(Vec2(toClip[0]) * halfViewport),
                                 glm::length(Vec2(toClip[1]) * halfViewport)) /
                        std::max(std::abs(toClip[3].w), 1e-3f);
}

// Returns the pixels whose centres the mesh may cover.
PixelBox Painter::Project(const Mat4& toClip, Color tint, Vec2 uvOffset) {
  const Vec2 first = surface_.viewport.min, last = surface_.viewport.max;
  Vec2 min = last, max = first;
  bool seen = false;
  projected_.clear();
  for (const Vertex& vertex : mesh_.vertices) {
    const Color tinted = vertex.color * tint;
    const Vec4 color = glm::clamp(Vec4(tinted.r, tinted.g, tinted.b, tinted.a), 0.0f, 1.0f);
    const Vec4 clip = toClip * Vec4(vertex.position, 1);
    // Colours leave here multiplied by their alpha: half transparent white becomes 0.5 in all four
    // channels.
    projected_.emplace_back(clip, vertex.uv + uvOffset, Vec2(vertex.position),
                            Vec4(Vec3(color) * color.a, color.a));
    seen |= color.a >= kFaintest;
    // What reaches behind the viewer may be anywhere.
    min = glm::min(min, clip.w > 0 ? ToPixel(clip) : first);
    max = glm::max(max, clip.w > 0 ? ToPixel(clip) : last);
  }
  if (!seen) return {};
  // Pixel 10 has its centre at 10.5. A span from 10.4 to 20.6 rounds to 10 and 21, which takes in
  // pixels 10 to 20; one from 10.6 would start at 11.
  return {glm::round(glm::clamp(min, first, last)), glm::round(glm::clamp(max, first, last))};
}

void Painter::AddMesh(Batches& batches, const Brush& common, const PixelBox& bounds) {
  if (bounds.Within(common.clip.box).IsEmpty()) return;
  const uint32_t firstVertex = batches.AddVertices(projected_);
  const bool fills = projected_.size() == 4 && mesh_.indices.size() == 6 && IsUpright(projected_);
  const Mesh::Part plain;
  // Round 0 takes the indices ahead of the first part, which have no texture. With parts from 6
  // and from 18 among 30 indices, the rounds draw 0 to 6, 6 to 18 and 18 to 30.
  for (size_t next = 0; next <= mesh_.parts.size(); ++next) {
    const Mesh::Part& part = next > 0 ? mesh_.parts[next - 1] : plain;
    const size_t end =
        next < mesh_.parts.size() ? mesh_.parts[next].firstIndex : mesh_.indices.size();
    if (end < part.firstIndex + 3) continue;
    const auto indices = std::span(mesh_.indices).subspan(part.firstIndex, end - part.firstIndex);
    batches.AddTriangles(BrushFor(common, part, indices, bounds), indices, firstVertex, bounds,
                         fills);
  }
}

Brush Painter::BrushFor(Brush brush, const Mesh::Part& part, std::span<const uint32_t> indices,
                        const PixelBox& bounds) {
  brush.texture = part.texture;
  if (part.blend != Blend::Normal) brush.blend = part.blend;
  if (part.texture && part.texture->smooth) brush.halvings = HalvingsFor(*part.texture, indices);

  bool solid = true;
  brush.color = projected_.at(indices[0]).color;
  for (uint32_t index : indices) {
    solid &= projected_.at(index).color.a == 1;
    if (projected_[index].color != brush.color) brush.color.reset();
  }
  // The bounds are those of the whole mesh, not of this part.
  brush.solid = solid && brush.blend == Blend::Normal && !brush.effects && !brush.clip.coverage &&
                bounds.Size().x * bounds.Size().y >= kLargeArea;
  return brush;
}

// The triangle that shows most of the texture speaks for all: a sliced picture's corner, or the
// largest of many particles. One that is drawn so small that nobody sees it doesn't.
int Painter::HalvingsFor(const Texture& texture, std::span<const uint32_t> indices) const {
  // Pairs compare by texels first. Rounding makes equal shares of the texture truly equal, so that
  // between them the larger on the screen wins.
  std::pair<float, float> best;
  for (; indices.size() >= 3; indices = indices.subspan(3)) {
    const auto &a = projected_[indices[0]], &b = projected_[indices[1]],
               &c = projected_[indices[2]];
    const float pixels = Area(ToPixel(a.clip), ToPixel(b.clip), ToPixel(c.clip));
    if (pixels < 1) continue;
    best = std::max(
        best, {std::round(Area(a.uv, b.uv, c.uv) * texture.Width() * texture.Height()), pixels});
  }
  auto [texels, pixels] = best;
  int halvings = 0;
  // A texture of 256 by 256 drawn at 64 by 64 has 16 texels for a pixel, then 4, then 1: two
  // halvings. If no triangle counted, both numbers are 0 and so is the result.
  for (; halvings < kMostHalvings && texels > kMostTexelsInAPixel * pixels; texels /= 4) ++halvings;
  return halvings;
}

}  // namespace engine
