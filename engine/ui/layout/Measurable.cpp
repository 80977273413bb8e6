/*
 * Finds an object's preferred size by casting across from each component, as `Measurable` is not
 * itself a `Component`; their order decides between several.
 */
#include "engine/ui/layout/Measurable.h"

#include "engine/core/SceneObject.h"

namespace engine {

Vec2 PreferredSizeOf(const SceneObject& object) {
  for (const auto& component : object.Components()) {
    const auto* measurable = dynamic_cast<const Measurable*>(component.get());
    if (measurable && component->Enabled()) return measurable->PreferredSize();
  }
  return object.Size();
}

}  // namespace engine
