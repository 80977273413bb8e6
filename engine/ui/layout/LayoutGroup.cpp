/*
 * Holds what the layouts share: which children count, the room inside the padding, and how a child
 * is put down by its top left corner. Heirs supply `PlaceChildren` and call these from it.
 */
#include "engine/ui/layout/LayoutGroup.h"

#include "engine/core/Fields.h"
#include "engine/core/World.h"

namespace engine {

void ReadField(LayoutGroup::Padding& value, std::string_view text, const FieldContext& context) {
  Vec4 sides;
  ReadField(sides, text, context);
  value = {sides[0], sides[1], sides[2], sides[3]};
}

void LayoutGroup::Describe(Fields& fields) { fields("padding", padding)("align", align); }

void LayoutGroup::Arrange() {
  object->RequestLayout();
  World::Current().SettleLayout();
  if (!Enabled()) PlaceChildren();
}

std::vector<SceneObject*> LayoutGroup::Members() const {
  std::vector<SceneObject*> members = object->Children();
  std::erase_if(members, [](const SceneObject* child) {
    return !child->IsActive() || child->Get<IgnoreLayout>();
  });
  return members;
}

Rect LayoutGroup::Room() const {
  const Vec2 size = object->Size();
  // A group of 300 by 200 with a padding of 10 all round gives (10, -190) to (290, -10).
  return {{padding.left, padding.bottom - size.y}, {size.x - padding.right, -padding.top}};
}

void LayoutGroup::Place(SceneObject& child, Vec2 topLeft, Vec2 size) {
  child.SetAnchors(kTopLeft.share, kTopLeft.share);
  child.SetSizeDelta(size);
  // The position is that of the pivot, so a centred one lies half the size to the right and down.
  child.SetAnchoredPosition(topLeft + size * (child.Pivot() - kTopLeft.share));
}

}  // namespace engine
