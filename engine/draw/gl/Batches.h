#pragma once

#include <span>
#include <vector>

#include "engine/draw/gl/Brush.h"

namespace engine {

// Gathers triangles and draws them with few calls: they join an earlier call with the same brush
// whenever nothing that was added in between lies under them. What lies wholly behind
// an opaque rectangle is left out, so that its picture is not even decoded.
class Batches {
 public:
  explicit Batches(Gpu& gpu);
  Batches(const Batches&) = delete;
  ~Batches();

  uint32_t AddVertices(std::span<const BrushVertex> vertices);  // returns the index of the first
  // `indices` count from `firstVertex`; `bounds` holds every pixel that they may touch, and with
  // `fills` they touch all of these.
  void AddTriangles(const Brush& brush, std::span<const uint32_t> indices, uint32_t firstVertex,
                    const PixelBox& bounds, bool fills);

  bool Uses(const Coverage& coverage, const PixelBox& box) const;

  void Draw(const Surface& surface);  // and forgets them

 private:
  struct Batch {
    Brush brush;
    std::vector<uint32_t> indices;
    std::vector<PixelBox> bounds;
    std::vector<PixelBox> filled;
  };
  Batch& BatchFor(const Brush& brush, const PixelBox& bounds);

  std::vector<Batch> TakeWhatIsSeen();
  std::vector<Batch> LeaveForNextFrame();

  Gpu& gpu_;
  GLuint layout_ = 0;
  GLuint vertexBuffer_ = 0;
  GLuint indexBuffer_ = 0;
  std::vector<BrushVertex> vertices_;
  std::vector<Batch> batches_;
};

}  // namespace engine
