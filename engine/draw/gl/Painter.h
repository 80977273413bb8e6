#pragma once

#include <span>
#include <vector>

#include "engine/draw/Scenery.h"
#include "engine/draw/gl/Batches.h"

namespace engine {

// Draws flat things, through their masks.
class Painter {
 public:
  explicit Painter(Gpu& gpu) : gpu_(gpu), batches_(gpu), maskBatches_(gpu) {}

  // Returns the pixels that it may have touched.
  PixelBox Paint(const Scenery& scenery, std::span<const Scenery::Item> items,
                 const Surface& surface, const Mat4& worldToClip);
  // Lays a colour, or a texture times that colour, over the whole viewport: all of the texture, or
  // any other part, also beyond its edges.
  void Cover(const Surface& surface, Color color, const std::shared_ptr<Texture>& texture = {},
             bool opaque = false, Rect part = kWholeTexture);

 private:
  struct OpenMask {
    int index;
    ClipArea clip;
  };

  PixelBox AddGraphic(Graphic& graphic, const Scenery::Placing& placing, const ClipArea& clip);
  const ClipArea& ClipOf(const Scenery& scenery, int mask);
  ClipArea Narrowed(const ClipArea& outer, const Scenery::MaskItem& mask);

  // The steps from a mesh to batches.
  void BeginMesh(const Mat4& toClip);
  PixelBox Project(const Mat4& toClip, Color tint, Vec2 uvOffset = {});
  void AddMesh(Batches& batches, const Brush& common, const PixelBox& bounds);
  Brush BrushFor(Brush brush, const Mesh::Part& part, std::span<const uint32_t> indices,
                 const PixelBox& bounds);
  int HalvingsFor(const Texture& texture, std::span<const uint32_t> indices) const;
  Vec2 ToPixel(Vec4 clip) const;

  Gpu& gpu_;
  Batches batches_;
  Batches maskBatches_;
  Surface surface_;
  Mat4 worldToClip_{1};
  std::vector<OpenMask> openMasks_;                   // from the whole viewport inwards
  std::vector<std::shared_ptr<Coverage>> coverages_;  // one for each depth of nesting
  Mesh mesh_;
  std::vector<BrushVertex> projected_;
};

}  // namespace engine
