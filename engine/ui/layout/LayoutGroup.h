#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/ui/Alignment.h"
#include "engine/ui/layout/Measurable.h"

namespace engine {

// Places the active children of its object, and anchors them to its top left. Switched off or
// destroyed, it leaves them where they are.
class LayoutGroup : public Component, public Measurable {
 public:
  struct Padding {
    float left = 0, bottom = 0, right = 0, top = 0;

    Vec2 Sum() const { return {left + right, bottom + top}; }
  };

  void Describe(Fields& fields) override;

  // Call `Arrange` after changing these, or a field of an heir, in code.
  Padding padding;  // in a screen's file one number, or "left,bottom,right,top"
  Alignment align;

  // Places the children now. A change of the children or of a size does so by itself.
  void Arrange();

 protected:
  virtual void PlaceChildren() = 0;

  std::vector<SceneObject*> Members() const;
  // Both in a space whose origin is the group's top left corner, with y up.
  Rect Room() const;
  static void Place(SceneObject& child, Vec2 topLeft, Vec2 size);

 private:
  void OnLayout() final { PlaceChildren(); }
};
void ReadField(LayoutGroup::Padding& value, std::string_view text, const FieldContext&);

// Keeps an object out of its parent's layout: a background, a badge.
class IgnoreLayout : public Component {};

}  // namespace engine
