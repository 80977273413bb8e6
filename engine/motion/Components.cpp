/*
 * Hands the motion components, named as type arguments, to the table of component types in a
 * single call.
 */
#include "engine/motion/Animator.h"
#include "engine/motion/Body2D.h"
#include "engine/motion/BoneFollower.h"
#include "engine/motion/ParticleEmitter.h"
#include "engine/motion/SkeletonView.h"
#include "engine/screen/ComponentTypes.h"

namespace engine {

void AddMotionComponents(ComponentTypes& types) {
  types.Add<Animator, SkeletonView, BoneFollower, ParticleEmitter, Body2D>();
}

}  // namespace engine
