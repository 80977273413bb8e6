/*
 * Puts children one after another along `axis_`, and aligns each by itself across it. Measuring
 * and placing both take the lengths from `SizeOf`, so the line that is aligned as a whole is as
 * long as the children laid in it.
 */
#include "engine/ui/layout/LinearLayout.h"

#include "engine/core/Fields.h"

namespace engine {

void LinearLayout::Describe(Fields& fields) {
  LayoutGroup::Describe(fields);
  fields("spacing", spacing)("fitChildren", fitChildren)("stretch", stretch);
}

Vec2 LinearLayout::SizeOf(const SceneObject& child) const {
  return fitChildren ? PreferredSizeOf(child) : child.Size();
}

Vec2 LinearLayout::PreferredSize() const {
  const int across = 1 - axis_;
  Vec2 total(0);
  float gap = 0;
  for (const SceneObject* child : Members()) {
    const Vec2 size = SizeOf(*child);
    // The first child adds no gap: three of 100 with a spacing of 10 make 320.
    total[axis_] += std::exchange(gap, spacing) + size[axis_];
    total[across] = std::max(total[across], size[across]);
  }
  return total + padding.Sum();
}

void LinearLayout::PlaceChildren() {
  const int across = 1 - axis_;
  const Rect room = Room();
  const Rect line = align.Place(PreferredSize() - padding.Sum(), room);
  // With y up, a column starts at the top and counts down.
  const float forward = axis_ == 0 ? 1 : -1;
  float along = axis_ == 0 ? line.min.x : line.max.y;
  for (SceneObject* child : Members()) {
    Vec2 size = SizeOf(*child);
    if (stretch) size[across] = room.Size()[across];
    const Rect aligned = align.Place(size, room);
    Vec2 topLeft(aligned.min.x, aligned.max.y);
    topLeft[axis_] = along;
    Place(*child, topLeft, size);
    along += forward * (size[axis_] + spacing);
  }
}

}  // namespace engine
