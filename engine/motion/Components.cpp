#include "engine/motion/Animator.h"
#include "engine/motion/BoneFollower.h"
#include "engine/motion/SkeletonView.h"
#include "engine/screen/ComponentTypes.h"

namespace engine {

void AddMotionComponents(ComponentTypes& types) {
  types.Add<Animator, SkeletonView, BoneFollower>();
}

}  // namespace engine
