/*
 * Rubs a cover away under a finger. Presses and drags become stamps, which mark cells in the
 * buffer, count them and queue them; the late update then paints the queue into the texture, a
 * limited number a frame. The count and IsRubbed can therefore be ahead of what is seen. InitBase
 * has to come first, and nothing is drawn until IsFinish is cleared.
 */
#include "nimbra/props/DrawingUIBase.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/draw/Texture.h"

namespace nimbra {
namespace {

constexpr int TheScale = 4;               // units for a cell
constexpr int max_process_pixel = 10000;  // cells that are drawn in a frame
constexpr float kSoftRim = 7;             // cells around a stamp that let some light through

}  // namespace

void DrawingUIBase::Describe(Fields& fields) { fields("image", image)("Radius", Radius); }

void DrawingUIBase::InitBase() {
  size_ = image->object->Size();
  // An image of 1002 by 600 units gets 250 by 150 cells; the 2 units left over belong to none. The
  // minimum of 1 keeps the texture from being empty.
  cells_ = glm::max(glm::ivec2(size_) / TheScale, 1);
  ResetMainTexture();
}

void DrawingUIBase::ResetMainTexture() {
  buffer.assign(static_cast<size_t>(cells_.x) * cells_.y, false);
  undrawn_.clear();
  _currentArea = 0;
  image->texture = std::make_shared<Texture>(cells_, ResetColor);
  image->color = ResetColor;
}

// Changes the tint alone, so the rubbed cells and their count stay until ResetMainTexture.
void DrawingUIBase::ClearDirty(float pro) { image->color = Lerp(kWhite, ClickColor, pro); }

// --- The finger ---

void DrawingUIBase::OnPointerDown(PointerEvent& event) {
  if (!CanDown) return;
  // Comes before the test, so that the callback can still change IsFinish for this very press.
  DownDeal();
  if (IsFinish) return;
  rubbing_ = true;
  if (const std::optional<Vec2> point = event.LocalPoint(*image->object))
    DealTexture2D(lastPoint = *point);
}

void DrawingUIBase::OnDrag(PointerEvent& event) {
  if (!rubbing_) return;
  // Finished in mid-drag: the rub ends here as if the finger were lifted, and the real lift then
  // finds rubbing_ cleared and doesn't call UpDeal again.
  if (IsFinish) return OnPointerUp(event);
  const std::optional<Vec2> point = event.LocalPoint(*image->object);
  if (!point || !image->object->LocalRect().Contains(*point)) return;
  const float distance = glm::distance(lastPoint, *point);
  if (distance <= Radius / 3) return;

  // A quick finger leaves no gaps.
  const int step = static_cast<int>(Radius / 3);
  // With a Radius of 100 the step is 33, so a distance of 250 gives 7 steps: six stamps from 33 to
  // 198, then the one at the finger. A Radius below 3 makes the step 0, which must not become a
  // divisor.
  const int steps = distance > Radius / 2 && step > 0 ? static_cast<int>(distance) / step : 0;
  for (int i = 1; i < steps; ++i)
    DealTexture2D(glm::trunc(Lerp(lastPoint, *point, i * step / distance)));
  DealTexture2D(lastPoint = *point);
}

void DrawingUIBase::OnPointerUp(PointerEvent&) {
  if (std::exchange(rubbing_, false)) UpDeal();
}

// --- The cells ---

// The cells stretch with the image when the screen changes its shape.
glm::ivec2 DrawingUIBase::FromCorner(Vec2 point) const {
  // Moves the origin from the image's middle to its lower left corner, in the units of the layout.
  // Laid out 1000 wide and now 2000, a point at 400 becomes 200 + 500 = 700.
  return point * (size_ / glm::max(image->object->Size(), 1.0f)) + Vec2(glm::ivec2(size_) / 2);
}

int DrawingUIBase::CellAt(glm::ivec2 fromCorner) const {
  const glm::ivec2 cell = fromCorner / TheScale;
  const bool inside = cell.x >= 0 && cell.y >= 0 && cell.x < cells_.x && cell.y < cells_.y;
  return inside ? cell.y * cells_.x + cell.x : -1;
}

bool DrawingUIBase::IsRubbed(Vec2 point) const {
  const int cell = CellAt(FromCorner(point));
  return cell >= 0 && buffer[cell];
}

void DrawingUIBase::Stamp(Vec2 point, int radius) {
  const glm::ivec2 centre = FromCorner(point);
  for (int y = -radius; y < radius; ++y) {
    const int reach = static_cast<int>(std::sqrt(radius * radius - y * y));
    // From the cell of the row's first point to that of its last.
    const glm::ivec2 first = (centre + glm::ivec2(-reach, y)) / TheScale;
    const int last = (centre.x + std::min(reach, radius - 1)) / TheScale;
    if (first.y < 0 || first.y >= cells_.y) continue;
    for (int x = std::max(first.x, 0); x <= std::min(last, cells_.x - 1); ++x) {
      const int cell = first.y * cells_.x + x;
      // Several unit rows fall into one row of cells, and stamps overlap. Without this test a cell
      // would be counted and queued again, and the area would come out too large.
      if (buffer[cell]) continue;
      buffer[cell] = true;
      undrawn_.push_back(cell);
      ++_currentArea;
    }
  }
  SoftenRim(centre, radius);
}

// Only what is seen: cells of the rim don't count as rubbed. Without it the edge would be steps.
void DrawingUIBase::SoftenRim(glm::ivec2 centre, int radius) {
  const Vec2 middle = Vec2(centre) / static_cast<float>(TheScale);
  const float edge = static_cast<float>(radius) / TheScale;
  const glm::ivec2 first = glm::max(glm::ivec2(middle - edge - kSoftRim), 0);
  const glm::ivec2 end = glm::min(glm::ivec2(middle + edge + kSoftRim) + 1, cells_);
  for (int y = first.y; y < end.y; ++y) {
    const int row = cells_.y - 1 - y;
    Pixels& pixels = image->texture->Edit(row, 1);
    for (int x = first.x; x < end.x; ++x) {
      // 0 at the brush's edge, 1 where the rim ends. A radius of 100 is 25 cells, so a cell 28.5
      // away gets 0.5. Unrubbed cells inside the edge fall below 0, which smoothstep takes as 0.
      const float share = (glm::distance(Vec2(x, y) + 0.5f, middle) - edge) / kSoftRim;
      if (share >= 1 || buffer[y * cells_.x + x]) continue;
      uint8_t& alpha = pixels.At(x, row).a;
      const float seen = glm::smoothstep(0.0f, 1.0f, share);
      // The minimum lets overlapping rims lighten a cell further but never darken it again.
      alpha = std::min(alpha, Rgba::From(Lerp(ClickColor, ResetColor, seen)).a);
    }
  }
}

void DrawingUIBase::OnLateUpdate() {
  const Rgba rubbed = Rgba::From(ClickColor);
  for (int drawn = 0; drawn < max_process_pixel && !undrawn_.empty(); ++drawn) {
    const int cell = undrawn_.front();
    undrawn_.pop_front();
    const int row = cells_.y - 1 - cell / cells_.x;  // a texture's rows run from the top
    image->texture->Edit(row, 1).At(cell % cells_.x, row) = rubbed;
  }
}

}  // namespace nimbra
