/*
 * Simulates a chain of bones as points and turns the real bones to match. Pose puts the bones back
 * at rest, lets the points catch up with the clock in fixed steps, then aims each parent at its
 * child's point. The points live on between poses; the rotations are worked out anew from the rest
 * pose each time.
 */
#include "engine/model/SpringBone.h"

#include "engine/core/Clock.h"
#include "engine/core/Fields.h"
#include "engine/model/Colliders.h"

namespace engine {
namespace {

// Bones that nobody has seen for more steps than this have come to rest.
constexpr int kMostSteps = 8;

// A point exactly at `from` has no direction to go and stays.
Vec3 AtDistance(Vec3 point, Vec3 from, float distance) {
  const float present = glm::distance(point, from);
  return present > 0 ? from + (point - from) * (distance / present) : point;
}

}  // namespace

void SpringBone::Describe(Fields& fields) {
  fields("updateRate", updateRate)("damping", damping)("elasticity", elasticity);
  fields("stiffness", stiffness)("colliders", colliders);
}

// Parents are stored before their children, and the loops below count on that order.
void SpringBone::Gather(SceneObject& bone, int parent) {
  const int index = static_cast<int>(bones_.size());
  bones_.push_back({&bone, parent, bone.LocalRotation()});
  for (SceneObject* child : bone.Children()) Gather(*child, index);
}

void SpringBone::Pose() {
  const bool isNew = bones_.empty();
  if (isNew) Gather(*object, -1);
  // Once one bone is gone, the whole chain is left alone.
  if (std::ranges::any_of(bones_, [](const Bone& bone) { return !bone.object; })) return;
  for (Bone& bone : bones_) {
    bone.object->SetLocalRotation(bone.restRotation);
    bone.rest = bone.object->Position();
  }

  // The small addition keeps rounding from losing a step, as when 0.1 seconds at 30 a second come
  // to 2.9999.
  const double due = std::floor((Now().time - simulated_) * updateRate + 1e-3);
  if (isNew || due > kMostSteps) {
    for (Bone& bone : bones_) bone.place = bone.before = bone.rest;
    simulated_ = Now().time;
  } else if (due > 0) {
    for (int i = 0; i < due; ++i) Step();
    // Only whole steps are booked: after 0.05 seconds at 30 a second one step runs, and the other
    // half step waits for the next pose.
    simulated_ += due / updateRate;
  }

  // Each bone turns towards the place of its only child.
  for (const Bone& bone : bones_) {
    if (bone.parent < 0 || bones_[bone.parent].object->ChildCount() != 1) continue;
    SceneObject& parent = *bones_[bone.parent].object;
    // Read afresh, because turning the bones further up has already moved this one.
    const Vec3 from = bone.object->Position() - parent.Position();
    const Vec3 to = bone.place - bones_[bone.parent].place;
    if (from == Vec3(0) || to == Vec3(0)) continue;
    parent.SetRotation(Quat(glm::normalize(from), glm::normalize(to)) * parent.Rotation());
  }
}

void SpringBone::Step() {
  for (Bone& bone : bones_) {
    // The speed is not stored; it is the way gone in the last step.
    const Vec3 speed = bone.place - bone.before;
    bone.before = bone.place;
    if (bone.parent < 0) {
      bone.place = bone.rest;
    } else {
      bone.place += speed * (1 - damping);
      Hold(bone);
    }
  }
}

// Draws a bone towards where its parent would carry it, out of the colliders, and to its length.
void SpringBone::Hold(Bone& bone) const {
  const Bone& parent = bones_[bone.parent];
  const float length = glm::distance(bone.rest, parent.rest);
  const Vec3 home = parent.place + bone.rest - parent.rest;
  bone.place = Lerp(bone.place, home, elasticity);
  // With a length of 0.1 and a stiffness of 0.5 the leash is 0.1.
  const float leash = 2 * length * (1 - stiffness);
  if (glm::distance(bone.place, home) > leash) bone.place = AtDistance(bone.place, home, leash);

  for (const auto& ball : colliders) {
    if (!ball || !ball->IsLive()) continue;
    const Vec3 center = ball->object->Position();
    const float radius = ball->radius * std::abs(ball->object->WorldScale().x);
    if (glm::distance(bone.place, center) < radius)
      bone.place = AtDistance(bone.place, center, radius);
  }
  // This comes last, so the length wins over both the leash and the colliders.
  bone.place = AtDistance(bone.place, parent.place, length);
}

}  // namespace engine
