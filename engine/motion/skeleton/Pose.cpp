/*
 * Poses a rig for one moment and works out where its bones and vertices are. Take starts from the
 * resting values, lets the animation's keys change them, adds the shifts and then turns local
 * places into places in the skeleton's space. The reaches bend local rotations one after another,
 * and bones are placed again after each. Attachment pointers lead into the rig, which is held by
 * reference, so it must outlive the pose and its attachments must stay where they are.
 */
#include "engine/motion/skeleton/Pose.h"

#include <numeric>

namespace engine {
namespace {

using Mat2 = glm::mat2;

constexpr float kTiny = 1e-5f;

Vec2 Direction(float degrees) {
  return {std::cos(glm::radians(degrees)), std::sin(glm::radians(degrees))};
}
float AngleOf(Vec2 direction) { return glm::degrees(std::atan2(direction.y, direction.x)); }
Vec2 Left(Vec2 direction) { return {-direction.y, direction.x}; }
Vec2 Unit(Vec2 v) { return glm::length(v) > kTiny ? glm::normalize(v) : Vec2(1, 0); }

// The axes of a bone in the skeleton's space, with as much of its parent's as it takes over.
Mat2 Axes(Bone::Inherit inherit, const Mat2& parent, BonePlace local) {
  const float area = glm::determinant(parent);
  switch (inherit) {
    case Bone::Inherit::Normal:
      return parent * Mat2(local.Matrix());
    case Bone::Inherit::OnlyTranslation:
      return Mat2(local.Matrix());
    case Bone::Inherit::NoRotationOrReflection: {
      const Vec2 x = Unit(parent[0]);
      const Mat2 turn(x, Left(x));
      const float width = std::max(glm::length(parent[0]), kTiny);
      const Mat2 stretch(width, 0, 0, std::abs(area) / width);
      // Turned into the frame of the parent's x axis, stretched there and turned back. A parent
      // turned by 90 degrees with scales 2 and 3 thus makes a bone along x three times as long,
      // but does not turn it.
      return turn * stretch * glm::transpose(turn) * Mat2(local.Matrix());
    }
    default: {
      // The bone's own rotation goes through the parent here and is taken out of local, a copy, so
      // that it does not count twice. Scale and shear remain for the matrix below.
      const Vec2 x = Unit(parent * Direction(std::exchange(local.rotation, 0)));
      const bool mirrored = inherit == Bone::Inherit::NoScale && area < 0;
      return Mat2(x, mirrored ? -Left(x) : Left(x)) * Mat2(local.Matrix());
    }
  }
}

void TurnToward(float& degrees, float goal, float mix) {
  // The remainder lies between -180 and 180, so the turn takes the shorter way: from 170 to -170
  // with a mix of 0.5 gives 180, not 0.
  degrees += std::remainder(goal - degrees, 360.0f) * mix;
}

}  // namespace

Affine BonePlace::Matrix() const {
  const Vec2 right = Direction(rotation + shearX);
  const Vec2 up = Left(shearX == shearY ? right : Direction(rotation + shearY));
  return {right * scaleX, up * scaleY, Vec2(x, y)};
}

Pose::Pose(const Rig& rig)
    : rig(rig), bones(rig.bones.size()), slots(rig.slots.size()), drawOrder(rig.slots.size()) {
  Rest();
  PlaceBones();
}

void Pose::Take(const SkeletonAnimation* animation, float time) {
  // Shift marks the pose as stale, since the same animation and time would otherwise return here
  // without it.
  if (animation == animation_ && time == time_ && !std::exchange(stale_, false)) return;
  animation_ = animation;
  time_ = time;
  Rest();
  if (animation) Animate(*animation, time);
  for (const auto& [bone, shift] : shifts_) {
    BonePlace& local = bones[bone].local;
    local.x += shift.move.x;
    local.y += shift.move.y;
    local.scaleX *= shift.scale.x;
    local.scaleY *= shift.scale.y;
  }
  PlaceBones();
}

void Pose::Shift(int bone, Vec2 move, Vec2 scale) {
  stale_ = true;
  if (move == Vec2(0) && scale == Vec2(1)) {
    shifts_.erase(bone);
  } else {
    shifts_[bone] = {move, scale};
  }
}

void Pose::Rest() {
  for (size_t i = 0; i < bones.size(); ++i) bones[i].local = rig.bones[i].rest;
  for (size_t i = 0; i < slots.size(); ++i) {
    const Slot& slot = rig.slots[i];
    slots[i].attachment = slot.attachment < 0 ? nullptr : &slot.attachments[slot.attachment];
    slots[i].color = slot.color;
    slots[i].deform.clear();
  }
  reaches_ = rig.reaches;
  std::iota(drawOrder.begin(), drawOrder.end(), 0);
}

void Pose::Animate(const SkeletonAnimation& animation, float time) {
  for (const auto& [bone, property, line] : animation.bones) {
    const std::optional<float> value = line.At(time);
    if (!value) continue;
    float& posed = bones[bone].local.*property;
    const bool isScale = property == &BonePlace::scaleX || property == &BonePlace::scaleY;
    // Keys are relative to rest: a resting scale of 2 with a key of 1.5 gives 3, a rotation of 30
    // with a key of 10 gives 40.
    posed = isScale ? posed * *value : posed + *value;
  }
  for (const auto& [slot, channel, line] : animation.colors) {
    if (const std::optional<float> value = line.At(time)) slots[slot].color.*channel = *value;
  }
  // Must come before the deforms, which apply only to the attachment that is shown.
  for (const auto& [slot, shown] : animation.attachments) {
    if (const int* index = shown.At(time)) {
      slots[slot].attachment = *index < 0 ? nullptr : &rig.slots[slot].attachments[*index];
    }
  }
  for (const auto& [reach, mix, bendPositive] : animation.reaches) {
    if (const std::optional<float> value = mix.At(time)) reaches_[reach].mix = *value;
    if (const int* positive = bendPositive.At(time)) reaches_[reach].bendPositive = *positive;
  }
  for (const auto& keys : animation.deforms) Deform(keys, time);
  if (const std::vector<int>* order = animation.drawOrders.At(time); order && !order->empty()) {
    drawOrder = *order;
  }
}

void Pose::Deform(const SkeletonAnimation::DeformKeys& keys, float time) {
  PosedSlot& slot = slots[keys.slot];
  if (!slot.attachment || slot.attachment->deformsLike != keys.attachment) return;
  const std::optional<float> at = keys.line.At(time);
  if (!at || !std::isfinite(*at)) return;

  const size_t last = keys.shapes.size() - 1;
  // At 1.25 the second shape weighs 0.75 and the third 0.25. A curve that swings below 0 carries
  // on past the first shape, while one above the last stays there, as both weights then fall on
  // it.
  const size_t before = static_cast<size_t>(std::clamp<float>(*at, 0, last));
  slot.deform.assign(slot.attachment->pulls.size() * 2, 0);
  const auto add = [&](size_t index, float weight) {
    const auto& [first, offsets] = keys.shapes[index];
    for (size_t i = 0; i < offsets.size() && first + i < slot.deform.size(); ++i) {
      slot.deform[first + i] += offsets[i] * weight;
    }
  };
  add(before, 1 - (*at - before));
  add(std::min(before + 1, last), *at - before);
}

void Pose::PlaceBones() {
  PlaceBonesFrom(0);
  // Reaches see what those before them did. Only bones from the upper one on are placed anew,
  // which is enough because children stand after parents.
  for (const Reach& reach : reaches_) {
    Solve(reach);
    PlaceBonesFrom(reach.upper);
  }
}

void Pose::PlaceBonesFrom(size_t first) {
  for (size_t i = first; i < bones.size(); ++i) {
    const Bone& bone = rig.bones[i];
    const BonePlace& local = bones[i].local;
    const Affine parent = bone.parent < 0 ? Affine(1) : bones[bone.parent].world;
    const Mat2 axes = Axes(bone.inherit, Mat2(parent), local);
    bones[i].world = {axes[0], axes[1], Apply(parent, {local.x, local.y})};
  }
}

// Works in the space of the upper bone's parent, from the upper bone's origin.
void Pose::Solve(const Reach& reach) {
  const int parent = rig.bones[reach.upper].parent;
  const Mat2 space = parent < 0 ? Mat2(1) : Mat2(bones[parent].world);
  if (std::abs(glm::determinant(space)) < kTiny) return;
  const Vec2 goal =
      glm::inverse(space) * (bones[reach.target].world[2] - bones[reach.upper].world[2]);
  BonePlace& upper = bones[reach.upper].local;
  const auto aim = [&](Vec2 tip) {
    TurnToward(upper.rotation, upper.rotation + AngleOf(goal) - AngleOf(tip), reach.mix);
  };
  if (reach.lower < 0) return aim(upper.Matrix()[0]);

  // The bend at which both bones span the distance follows from the law of cosines.
  BonePlace& lower = bones[reach.lower].local;
  const Mat2 axes(upper.Matrix());
  if (std::abs(glm::determinant(axes)) < kTiny) return;
  const Vec2 joint = axes * Vec2(lower.x, lower.y);
  const Vec2 limb = axes * lower.Matrix()[0] * rig.bones[reach.lower].length;
  const float a = glm::length(joint), b = glm::length(limb), c = glm::length(goal);
  if (a * b < kTiny) return aim(joint + limb);
  // The bend is measured from the straight limb: lengths of 3 and 4 and a distance of 5 give a
  // cosine of 0, so 90 degrees. A goal out of reach is clamped to 1, which stretches the bones
  // straight; one too near is clamped to -1, which folds them.
  const float cosine = std::clamp((c * c - a * a - b * b) / (2 * a * b), -1.0f, 1.0f);
  const float bend = glm::degrees(std::acos(cosine)) * (reach.bendPositive ? 1 : -1);
  const Vec2 bent = Direction(AngleOf(joint) + bend) * b;

  const float turn = AngleOf(glm::inverse(axes) * bent) - AngleOf(lower.Matrix()[0]);
  TurnToward(lower.rotation, lower.rotation + turn, reach.mix);
  // The upper bone comes last, because the joint and the axes above were worked out with its old
  // rotation.
  aim(joint + bent);
}

// The slot must have an attachment. The deform holds two numbers for each pull, not each vertex,
// and moves the offset in the bone's space.
void Pose::Vertices(const PosedSlot& slot, std::vector<Vec2>& points) const {
  points.assign(slot.attachment->vertexCount, Vec2(0));
  for (size_t i = 0; const Attachment::Pull& pull : slot.attachment->pulls) {
    const Vec2 moved = slot.deform.empty() ? Vec2(0) : Vec2(slot.deform[i], slot.deform[i + 1]);
    points[pull.vertex] += Apply(bones[pull.bone].world, pull.offset + moved) * pull.weight;
    i += 2;
  }
}

Rect Pose::Bounds() const {
  std::optional<Rect> box;
  std::vector<Vec2> points;
  for (const PosedSlot& slot : slots) {
    if (!slot.attachment || slot.attachment->clipsUntil) continue;
    Vertices(slot, points);
    for (Vec2 point : points) {
      box = box ? Rect{glm::min(box->min, point), glm::max(box->max, point)} : Rect{point, point};
    }
  }
  return box.value_or(Rect());
}

}  // namespace engine
