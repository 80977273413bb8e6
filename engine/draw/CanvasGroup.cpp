/*
 * Answers whether an object may react by walking from it up to the root, until an enabled group
 * that is not interactable says no.
 */
#include "engine/draw/CanvasGroup.h"

#include "engine/core/Fields.h"

namespace engine {

void CanvasGroup::Describe(Fields& fields) {
  fields("alpha", alpha)("interactable", interactable)("raycast", raycast);
}

bool CanvasGroup::AllowsInteraction(const SceneObject& object) {
  const CanvasGroup* group = object.Get<CanvasGroup>();
  if (group && group->Enabled() && !group->interactable) return false;
  return !object.Parent() || AllowsInteraction(*object.Parent());
}

}  // namespace engine
