#pragma once

#include <vector>

#include "engine/core/Math.h"
#include "engine/model/Poser.h"

namespace engine {

class SphereCollider;

// Lets the bones below its object lag behind and swing back: hair, tails, ribbons. They are its
// own: no clip should turn them.
class SpringBone final : public Poser {
 public:
  SpringBone() : Poser(Turn::Springs) {}
  void Describe(Fields& fields) override;

  float updateRate = 30;    // steps a second
  float damping = 0.5f;     // the share of its speed that a bone loses in a step
  float elasticity = 0.6f;  // the share of the way back that it goes in a step
  float stiffness = 0.5f;   // at 1 it can't leave its place; at 0 by twice its length
  Refs<SphereCollider> colliders;

 private:
  struct Bone {
    Ref<SceneObject> object;
    int parent;  // in `bones_`; -1 for the root
    Quat restRotation;
    Vec3 rest{0};  // these three in the world
    Vec3 place{0};
    Vec3 before{0};
  };

  void Pose() override;
  void Gather(SceneObject& object, int parent);
  void Step();
  void Hold(Bone& bone) const;

  std::vector<Bone> bones_;
  double simulated_ = 0;  // the time that the bones have reached
};

}  // namespace engine
