#pragma once

#include "engine/core/Component.h"

namespace engine {

// Fades or locks its object and all below it. Groups within groups multiply.
class CanvasGroup final : public Component {
 public:
  void Describe(Fields& fields) override;

  float alpha = 1;           // counts as 0 below 0 and as 1 above 1
  bool interactable = true;  // false: widgets take presses but don't react
  bool raycast = true;       // false: presses pass through

  // False if a group at or above the object is not interactable.
  static bool AllowsInteraction(const SceneObject& object);
};

}  // namespace engine
