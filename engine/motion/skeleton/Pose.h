#pragma once

#include <map>
#include <vector>

#include "engine/motion/skeleton/Rig.h"

namespace engine {

// A rig at one moment of an animation. It depends on nothing that an animation did before, so only
// the moments that somebody looks at are ever worked out.
class Pose {
 public:
  struct PosedBone {
    BonePlace local;
    Affine world;  // in the skeleton's space
  };
  struct PosedSlot {
    const Attachment* attachment = nullptr;
    Color color;
    std::vector<float> deform;  // x and y for each pull; empty: none
  };

  explicit Pose(const Rig& rig);

  void Take(const SkeletonAnimation* animation, float time);  // null: the resting pose
  // From the next `Take` on a bone is also moved and scaled so, whatever the animation does.
  void Shift(int bone, Vec2 move, Vec2 scale);
  // The vertices of a slot's attachment, in the skeleton's space.
  void Vertices(const PosedSlot& slot, std::vector<Vec2>& points) const;
  Rect Bounds() const;

  const Rig& rig;
  std::vector<PosedBone> bones;
  std::vector<PosedSlot> slots;
  std::vector<int> drawOrder;

 private:
  void Rest();
  void Animate(const SkeletonAnimation& animation, float time);
  void Deform(const SkeletonAnimation::DeformKeys& keys, float time);
  void PlaceBones();
  void PlaceBonesFrom(size_t first);
  void Solve(const Reach& reach);

  struct Shifted {
    Vec2 move, scale;
  };

  std::vector<Reach> reaches_;
  std::map<int, Shifted> shifts_;
  bool stale_ = false;
  const SkeletonAnimation* animation_ = nullptr;
  float time_ = 0;
};

}  // namespace engine
