#pragma once

#include "engine/ui/layout/LayoutGroup.h"

namespace engine {

// Children in one line.
class LinearLayout : public LayoutGroup {
 public:
  void Describe(Fields& fields) override;

  float spacing = 0;
  bool fitChildren = false;  // each gets its preferred size; else it keeps its own
  bool stretch = false;      // each fills the group across the line

  Vec2 PreferredSize() const override;

 protected:
  explicit LinearLayout(int axis) : axis_(axis) {}

 private:
  void PlaceChildren() override;
  Vec2 SizeOf(const SceneObject& child) const;

  int axis_;
};

// From left to right.
class HorizontalLayout : public LinearLayout {
 public:
  HorizontalLayout() : LinearLayout(0) {}
};

// From top to bottom.
class VerticalLayout : public LinearLayout {
 public:
  VerticalLayout() : LinearLayout(1) {}
};

}  // namespace engine
