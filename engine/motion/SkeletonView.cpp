/*
 * Plays a skeleton's animations and turns the present moment into pictures. Play looks the
 * animation up and starts the playhead; OnAnimate then advances it, raises the events it passed
 * and goes on to a queued loop. The pose is taken only when something asks for it, be it drawing,
 * a bone's matrix or a hit test, and all of these share one Pose. Both animation_ and pose_ come
 * from skeleton_, so a change of skeleton has to drop them before anything is played or posed
 * again.
 */
#include "engine/motion/SkeletonView.h"

#include <map>

#include "engine/core/Clock.h"
#include "engine/core/Fields.h"
#include "engine/motion/skeleton/Pose.h"
#include "engine/motion/skeleton/Skinning.h"

namespace engine {

SkeletonView::SkeletonView() { raycast = false; }

// Pose is only declared in the header, and unique_ptr needs the whole type to delete it, so the
// destructor has to stand here.
SkeletonView::~SkeletonView() = default;

void SkeletonView::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields("skeleton", skeleton_)("animation", name_)("loop", loop_)("thenLoop", thenLoop_);
  fields("timeScale", timeScale)("fit", fit)("without", without)("undyed", undyed);
  fields("onEvent", onEvent);
  fields.Operation<std::string>("Play", [this](std::string name) { Play(name); });
  fields.Operation<std::string>("Loop", [this](std::string name) { Play(name, true); });
}

void SkeletonView::OnCreate() {
  // An animation that was started before creation goes on; the described one is for when nothing
  // has been found to play yet.
  if (animation_ || name_.empty() || !skeleton_) return;
  thenLoop_.empty() ? Play(name_, loop_) : PlayThenLoop(name_, thenLoop_);
}

void SkeletonView::SetSkeleton(std::shared_ptr<const Skeleton> skeleton) {
  skeleton_ = std::move(skeleton);
  pose_ = nullptr;
  animation_ = nullptr;
  playhead_.Stop();
  // With animation_ null, OnCreate gets past its guard and starts name_ again, looped or with its
  // queued loop as before.
  if (Has(name_)) OnCreate();
}

Completion SkeletonView::Play(std::string_view animation, bool loop) {
  // Copied before thenLoop_ is cleared, because OnAnimate hands in thenLoop_ itself as the name.
  name_ = std::string(animation);
  loop_ = loop;
  thenLoop_.clear();
  animation_ = skeleton_ ? skeleton_->Find(name_) : nullptr;
  if (animation_) return playhead_.Start(*this, animation_->duration, loop);

  // A missing skeleton has had its line.
  if (skeleton_) LogWarning(object->name + " has no animation " + name_);
  playhead_.Stop();
  return {};
}

Completion SkeletonView::PlayThenLoop(std::string_view once, std::string_view loop) {
  // OnCreate hands in thenLoop_ as `loop`, and Play clears that string, so the name is copied out
  // first.
  std::string next(loop);
  const Completion done = Play(once);
  if (animation_) {
    thenLoop_ = std::move(next);
  } else {
    Play(next, true);
  }
  return done;
}

void SkeletonView::Clear() {
  name_.clear();
  thenLoop_.clear();
  animation_ = nullptr;
  playhead_.Stop();
}

bool SkeletonView::Has(std::string_view animation) const {
  return skeleton_ && skeleton_->Find(animation);
}

float SkeletonView::Duration() const { return animation_ ? animation_->duration : 0; }

bool SkeletonView::IsComplete() const {
  return !animation_ || playhead_.Finished() || !object->IsShown();
}

void SkeletonView::OnAnimate() {
  if (!animation_) return;
  // A listener may start something else during Advance. The turn then differs, and the old queue
  // must not cut in on the new animation.
  const uint32_t turn = playhead_.Turn();
  playhead_.Advance(Now().delta * timeScale, [this](const auto& stretch) { RaiseEvents(stretch); });
  if (turn == playhead_.Turn() && playhead_.Finished() && !thenLoop_.empty()) Play(thenLoop_, true);
}

void SkeletonView::RaiseEvents(const Playhead::Stretch& stretch) {
  if (animation_->events.empty()) return;
  // A listener may start another animation, or even change the skeleton.
  const std::shared_ptr<const Skeleton> kept = skeleton_;
  const uint32_t turn = playhead_.Turn();
  // The range is bound once, so the loop stays on the old list even when a listener replaces
  // animation_; the turn check then keeps the remaining events silent.
  for (const SkeletonEvent& event : animation_->events) {
    if (turn == playhead_.Turn() && stretch.Passes(event.time)) onEvent(event);
  }
}

// Needs a skeleton, which the callers check. The result is the one shared Pose, so the next call
// poses it anew under any reference still held.
const Pose& SkeletonView::CurrentPose() {
  if (!pose_) pose_ = std::make_unique<Pose>(skeleton_->GetRig());
  pose_->Take(animation_, playhead_.Time());
  return *pose_;
}

// Fits by the resting box, so the size doesn't waver as the animation moves. A box of 200 by 400
// in a room of 100 by 100 gives ratios 0.5 and 0.25; the smaller wins, and the centres are laid on
// each other. An empty box can't be divided by and is left unscaled.
glm::mat3x2 SkeletonView::Placement() const {
  const Rect box = skeleton_->Bounds();
  if (!fit || box.Size().x <= 0 || box.Size().y <= 0) return glm::mat3x2(1);
  const Rect room = object->LocalRect();
  const Vec2 ratio = room.Size() / box.Size();
  const float scale = std::min(ratio.x, ratio.y);
  return {{scale, 0}, {0, scale}, room.Center() - box.Center() * scale};
}

std::optional<Mat4> SkeletonView::BoneMatrix(std::string_view bone) {
  const int index = skeleton_ ? IndexOfNamed(skeleton_->GetRig().bones, bone) : -1;
  if (index < 0) return {};
  const Affine place = Chain(Placement(), CurrentPose().bones[index].world);
  return Mat4(Vec4(place[0], 0, 0), Vec4(place[1], 0, 0), Vec4(0, 0, 1, 0), Vec4(place[2], 0, 1));
}

int SkeletonView::BoneAround(Vec2 point, std::string_view name) {
  if (!skeleton_) return -1;
  const Pose& pose = CurrentPose();
  const glm::mat3x2 placement = Placement();
  std::map<int, Rect> boxes;
  std::vector<Vec2> points;
  int found = -1;
  for (const int index : pose.drawOrder) {
    const Pose::PosedSlot& slot = pose.slots[index];
    if (!slot.attachment || slot.attachment->clipsUntil || slot.color.a <= 0) continue;
    // A picture counts for the nearest bone, its own or one above it, whose name begins so; a hand
    // on an "arm" bone belongs to the arm.
    int bone = pose.rig.slots[index].bone;
    while (bone >= 0 && !pose.rig.bones[bone].name.starts_with(name))
      bone = pose.rig.bones[bone].parent;
    if (bone < 0) continue;

    pose.Vertices(slot, points);
    for (Vec2 corner : points) {
      corner = Apply(placement, corner);
      // The first corner seeds the box; starting from an empty one at the origin would stretch it
      // there.
      Rect& box = boxes.try_emplace(bone, Rect{corner, corner}).first->second;
      box = {glm::min(box.min, corner), glm::max(box.max, corner)};
    }
    const auto box = boxes.find(bone);
    // Slots come in drawing order, back to front, so a later hit replaces an earlier one.
    if (box != boxes.end() && box->second.Contains(point)) found = bone;
  }
  return found;
}

void SkeletonView::ShiftBone(int bone, Vec2 move, Vec2 scale) {
  if (!skeleton_) return;
  // Makes pose_ if nothing has been posed yet; Shift needs it.
  CurrentPose();
  pose_->Shift(bone, move, scale);
}

void SkeletonView::ShiftBone(std::string_view bone, Vec2 move, Vec2 scale) {
  const int index = skeleton_ ? IndexOfNamed(skeleton_->GetRig().bones, bone) : -1;
  if (index >= 0) ShiftBone(index, move, scale);
}

Rect SkeletonView::DrawnRect(std::string_view butFor) {
  std::vector<int> leftOut;
  if (skeleton_ && !butFor.empty()) {
    for (int i = 0; const Bone& bone : skeleton_->GetRig().bones) {
      if (bone.name.starts_with(butFor)) leftOut.push_back(i);
      ++i;
    }
  }
  // Measured on the mesh that drawing would build, so a fully transparent view has an empty
  // rectangle and `without` is left out here too.
  Mesh mesh;
  AddPictures(mesh, leftOut);
  if (mesh.vertices.empty()) return {};
  const Vec2 first = Vec2(mesh.vertices.front().position);
  Rect rect{first, first};
  for (const Vertex& vertex : mesh.vertices) {
    rect.min = glm::min(rect.min, Vec2(vertex.position));
    rect.max = glm::max(rect.max, Vec2(vertex.position));
  }
  return rect;
}

void SkeletonView::BuildMesh(Mesh& mesh) { AddPictures(mesh, {}); }

void SkeletonView::AddPictures(Mesh& mesh, std::vector<int> leftOut) {
  if (!skeleton_ || color.a <= 0) return;
  // An unknown name gives a negative index, which is no bone's.
  if (!without.empty()) leftOut.push_back(IndexOfNamed(skeleton_->GetRig().bones, without));
  std::vector<int> plain;
  for (const std::string& bone : undyed)
    plain.push_back(IndexOfNamed(skeleton_->GetRig().bones, bone));
  AddSkin(mesh, CurrentPose(), skeleton_->Picture(), Placement(), color, leftOut, plain);
}

}  // namespace engine
