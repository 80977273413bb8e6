#pragma once

#include "engine/core/Math.h"

namespace engine {

class SceneObject;

// A component that knows how much room its content needs.
class Measurable {
 public:
  virtual Vec2 PreferredSize() const = 0;

 protected:
  ~Measurable() = default;
};

// What the object's first enabled `Measurable` says; without one, the size that it has.
Vec2 PreferredSizeOf(const SceneObject& object);

}  // namespace engine
