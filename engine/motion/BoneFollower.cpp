/*
 * Copies a bone's place from the parent's skeleton view to its object late in each update; without
 * a view or such a bone, the object stays put.
 */
#include "engine/motion/BoneFollower.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"

namespace engine {

void BoneFollower::Describe(Fields& fields) {
  fields("bone", bone)("turns", turns)("scales", scales);
}

void BoneFollower::OnLateUpdate() {
  SkeletonView* view = object->Parent() ? object->Parent()->Get<SkeletonView>() : nullptr;
  const std::optional<Mat4> found = view ? view->BoneMatrix(bone) : std::nullopt;
  if (!found) return;
  const Mat4& place = *found;
  object->SetLocalPosition(place[3]);
  // The first column is the bone's x axis: (0, 1) gives 90 degrees.
  if (turns) object->SetLocalEuler({0, 0, glm::degrees(std::atan2(place[0].y, place[0].x))});
  if (scales) object->SetLocalScale({glm::length(place[0]), glm::length(place[1]), 1});
}

}  // namespace engine
