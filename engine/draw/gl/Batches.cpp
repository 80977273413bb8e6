/*
 * Collects triangles by brush and draws them with few GL calls. Callers add vertices first, then
 * triangles that refer to them; `BatchFor` joins a quad to an earlier batch where this cannot
 * change what lies on top. `Draw` has `TakeWhatIsSeen` drop hidden batches and ready the brushes,
 * then uploads one vertex and one index buffer and draws range by range. If a brush is not ready,
 * nothing is drawn and the collected work is dropped.
 */
#include "engine/draw/gl/Batches.h"

#include <algorithm>
#include <cstddef>

#include "engine/core/Stage.h"
#include "engine/draw/DecodingCrew.h"
#include "engine/draw/gl/Gpu.h"

namespace engine {
namespace {

// Looking further back costs more than the draw call that it might save.
constexpr size_t kMostBoundsCompared = 512;

// The software rasteriser cuts longer calls in the middle of a quad, and then no longer sees that
// they are rectangles, for which it has a fast way.
constexpr size_t kMostIndicesInACall = 160 * 6;

// It also keeps 64 KB for each call until it has drawn them all.
constexpr int kMostCallsKept = 8;

// With a buffer bound, GL reads its pointer arguments as byte offsets into that buffer.
const void* AtByte(size_t offset) { return reinterpret_cast<const void*>(offset); }

void DescribeAttribute(GLuint location, int floats, size_t offset) {
  glEnableVertexAttribArray(location);
  glVertexAttribPointer(location, floats, GL_FLOAT, GL_FALSE, sizeof(BrushVertex), AtByte(offset));
}

template <class T>
void Fill(GLenum buffer, const std::vector<T>& values) {
  glBufferData(buffer, values.size() * sizeof(T), values.data(), GL_STREAM_DRAW);
}

}  // namespace

Batches::Batches(Gpu& gpu) : gpu_(gpu) {
  glGenVertexArrays(1, &layout_);
  glGenBuffers(1, &vertexBuffer_);
  glGenBuffers(1, &indexBuffer_);
  glBindVertexArray(layout_);
  glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer_);
  // The vertex array remembers this binding, so `Draw` gets the index buffer by binding the layout
  // alone. The array buffer is not remembered and must be bound again for the upload.
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer_);
  DescribeAttribute(0, 4, offsetof(BrushVertex, clip));
  DescribeAttribute(1, 2, offsetof(BrushVertex, uv));
  DescribeAttribute(2, 2, offsetof(BrushVertex, local));
  DescribeAttribute(3, 4, offsetof(BrushVertex, color));
  glBindVertexArray(0);
}

Batches::~Batches() {
  glDeleteVertexArrays(1, &layout_);
  glDeleteBuffers(1, &vertexBuffer_);
  glDeleteBuffers(1, &indexBuffer_);
}

uint32_t Batches::AddVertices(std::span<const BrushVertex> vertices) {
  vertices_.insert(vertices_.end(), vertices.begin(), vertices.end());
  // The place of the first new vertex, to be passed to `AddTriangles`; it holds until `Draw`
  // clears the vertices.
  return static_cast<uint32_t>(vertices_.size() - vertices.size());
}

void Batches::AddTriangles(const Brush& brush, std::span<const uint32_t> indices,
                           uint32_t firstVertex, const PixelBox& bounds, bool fills) {
  Batch& batch = BatchFor(brush, bounds);
  // Only what fills its bounds with a solid brush may hide others, and only inside its clip box.
  if (fills && brush.solid) batch.filled.push_back(bounds.Within(brush.clip.box));
  batch.bounds.push_back(bounds);
  for (uint32_t index : indices) batch.indices.push_back(firstVertex + index);
}

Batches::Batch& Batches::BatchFor(const Brush& brush, const PixelBox& bounds) {
  const auto overlaps = [&](const PixelBox& other) { return !bounds.Within(other).IsEmpty(); };
  size_t compared = 0;
  // Searches from the newest batch back. Equality is tested before overlap, since triangles within
  // one batch keep their order anyway. For brushes A, B, A, the last quad joins the first batch if
  // it touches nothing in B; otherwise it would slip beneath B, so a new batch begins.
  for (auto batch = batches_.rbegin(); batch != batches_.rend(); ++batch) {
    if (batch->brush == brush) return *batch;
    compared += batch->bounds.size();
    if (compared > kMostBoundsCompared) break;
    if (std::any_of(batch->bounds.rbegin(), batch->bounds.rend(), overlaps)) break;
  }
  return batches_.emplace_back(brush);
}

bool Batches::Uses(const Coverage& coverage, const PixelBox& box) const {
  return std::any_of(batches_.begin(), batches_.end(), [&](const Batch& batch) {
    const ClipArea& clip = batch.brush.clip;
    // Coverage is compared by address, not by content.
    return clip.coverage.get() == &coverage && !clip.box.Within(box).IsEmpty();
  });
}

// The pictures that are on their way arrive first: until then they need their assets. Those that
// have come before are in use, too, and stay.
std::vector<Batches::Batch> Batches::LeaveForNextFrame() {
  Service<DecodingCrew>().TakeUntil([] { return false; });
  // The batch whose `Order` failed is still in `batches_` and is claimed too; those already moved
  // to `seen` are not.
  for (const Batch& batch : batches_) batch.brush.Claim(gpu_);
  batches_.clear();
  return {};
}

std::vector<Batches::Batch> Batches::TakeWhatIsSeen() {
  std::vector<Batch> seen;
  std::vector<std::pair<PixelBox, size_t>> covers;  // if that one of `seen` is opaque
  // Runs from the last drawn to the first, so `covers` holds only what lies on top of the current
  // batch.
  for (; !batches_.empty(); batches_.pop_back()) {
    Batch& batch = batches_.back();
    const auto isCovered = [&](const PixelBox& bounds) {
      const PixelBox box = bounds.Within(batch.brush.clip.box);
      return std::ranges::any_of(covers, [&](const auto& cover) {
        // One cover must contain the whole box; two that hide it together do not count.
        return box.Within(cover.first) == box && seen[cover.second].brush.IsOpaque(gpu_);
      });
    };
    if (std::ranges::all_of(batch.bounds, isCovered)) continue;
    if (!batch.brush.Order(gpu_)) return LeaveForNextFrame();
    // `seen.size()` is the index this batch is about to get, so this comes before the push. An
    // index also survives when `seen` grows.
    for (const PixelBox& box : batch.filled) covers.emplace_back(box, seen.size());
    seen.push_back(std::move(batch));
  }
  // Waits until all brushes are ordered, so nothing is prepared for a frame that is then left out.
  for (Batch& batch : seen) batch.brush.Prepare(gpu_);
  std::ranges::reverse(seen);
  return seen;
}

void Batches::Draw(const Surface& surface) {
  const std::vector<Batch> batches = TakeWhatIsSeen();
  // The batches are gone by now, so the vertices must go as well, and numbering starts at 0 again.
  if (batches.empty()) return vertices_.clear();
  std::vector<uint32_t> indices;
  for (const Batch& batch : batches) {
    indices.insert(indices.end(), batch.indices.begin(), batch.indices.end());
  }

  surface.Use();
  glBindVertexArray(layout_);
  glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer_);
  // Vertices of dropped batches are uploaded too, as removing them would shift the indices of the
  // rest.
  Fill(GL_ARRAY_BUFFER, vertices_);
  Fill(GL_ELEMENT_ARRAY_BUFFER, indices);
  vertices_.clear();
  const bool inSoftware = Gpu::DrawsInSoftware();
  int calls = 0;
  for (size_t first = 0; const Batch& batch : batches) {
    batch.brush.Use(gpu_);
    // `first` runs on through the shared index buffer. A batch of 2000 indices is drawn as 960,
    // 960 and 80; as 960 is a multiple of 6, no quad of six indices is split.
    for (const size_t end = first + batch.indices.size(); first < end;) {
      const size_t count = std::min(end - first, kMostIndicesInACall);
      glDrawElements(GL_TRIANGLES, count, GL_UNSIGNED_INT, AtByte(first * sizeof(uint32_t)));
      first += count;
      // Counts calls across batches and waits after each eighth, so that the memory kept for them
      // is released.
      if (inSoftware && ++calls % kMostCallsKept == 0) glFinish();
    }
  }
  glBindVertexArray(0);
}

}  // namespace engine
