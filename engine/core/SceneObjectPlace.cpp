// Where objects are and how big; SceneObject.cpp has their life and their tree.
#include "engine/core/SceneObject.h"
#include "engine/core/World.h"

namespace engine {
namespace {

// A waiting layout may still move or resize an object, so the getters that read those fields call
// this first. While the layout is held, it does nothing and they read what is there so far.
void Settle() { World::Current().SettleLayout(); }

// Most objects are not turned.
Vec3 Turned(Vec3 place, const Quat& turn) { return turn == kNoRotation ? place : turn * place; }

}  // namespace

// --- Place ---

Vec3 SceneObject::LocalPosition() const {
  Settle();
  return anchored_ + Vec3(AnchorPoint(), 0);
}

// The stored place counts from the anchor point, the local one from the parent's pivot. With the
// anchor point at 100, a local x of 130 is kept as 30.
void SceneObject::SetLocalPosition(Vec3 position) { anchored_ = position - Vec3(AnchorPoint(), 0); }

void SceneObject::SetLocalRotation(Quat rotation) {
  rotation_ = rotation;
  // Angles kept from an earlier SetLocalEuler would no longer fit this rotation; without them
  // LocalEuler works them out anew.
  euler_.reset();
}

Vec3 SceneObject::LocalEuler() const { return euler_ ? *euler_ : ToEuler(rotation_); }

void SceneObject::SetLocalEuler(Vec3 degrees) {
  rotation_ = FromEuler(degrees);
  euler_ = degrees;
}

Vec3 SceneObject::Position() const { return ToWorld(Vec3(0)); }

void SceneObject::SetPosition(Vec3 position) {
  SetLocalPosition(parent_ ? parent_->ToLocal(position) : position);
}

Quat SceneObject::Rotation() const { return parent_ ? parent_->Rotation() * rotation_ : rotation_; }

void SceneObject::SetRotation(Quat rotation) {
  // For a unit quaternion the conjugate is the inverse, so this takes the parent's turn off from
  // the left, where Rotation puts it on.
  SetLocalRotation(parent_ ? glm::conjugate(parent_->Rotation()) * rotation : rotation);
}

Vec3 SceneObject::WorldScale() const { return parent_ ? parent_->WorldScale() * scale_ : scale_; }

Mat4 SceneObject::LocalMatrix() const {
  Mat4 matrix = rotation_ == kNoRotation ? Mat4(1) : glm::mat4_cast(rotation_);
  // Scaling the columns scales before turning, the same order as in ToWorld.
  for (int axis = 0; axis < 3; ++axis) matrix[axis] *= scale_[axis];
  matrix[3] = Vec4(LocalPosition(), 1);
  return matrix;
}

Mat4 SceneObject::WorldMatrix() const {
  return parent_ ? parent_->WorldMatrix() * LocalMatrix() : LocalMatrix();
}

Vec3 SceneObject::ToWorld(Vec3 local) const {
  const Vec3 inParent = LocalPosition() + Turned(scale_ * local, rotation_);
  return parent_ ? parent_->ToWorld(inParent) : inParent;
}

// Undoes ToWorld step by step in reverse: the ancestors first, then the place, the turn and the
// scale.
Vec3 SceneObject::ToLocal(Vec3 world) const {
  const Vec3 inParent = parent_ ? parent_->ToLocal(world) : world;
  Vec3 local = Turned(inParent - LocalPosition(), glm::conjugate(rotation_));
  for (int axis = 0; axis < 3; ++axis) {
    // A scale of 0 flattens the axis and has no inverse; 0 keeps infinities and NaN out of the
    // result.
    local[axis] = scale_[axis] == 0 ? 0 : local[axis] / scale_[axis];
  }
  return local;
}

// --- Rectangle ---

Vec2 SceneObject::AnchorPoint() const {
  if (!parent_) return Vec2(0);
  // With both anchors at 1, a parent's pivot of 0.5 and a parent 200 wide, the share is 0.5 and
  // the point lies at 100.
  const Vec2 share = anchorMin_ + (anchorMax_ - anchorMin_) * pivot_ - parent_->pivot_;
  // Asking for the parent's size may run the layout and climb further up, so a share of zero skips
  // it.
  return share == Vec2(0) ? share : share * parent_->Size();
}

Vec2 SceneObject::AnchorRoom() const {
  if (!parent_ || anchorMin_ == anchorMax_) return Vec2(0);
  return (anchorMax_ - anchorMin_) * parent_->Size();
}

void SceneObject::SetAnchors(Vec2 min, Vec2 max) {
  if (min == anchorMin_ && max == anchorMax_) return;
  anchorMin_ = min;
  anchorMax_ = max;
  Resized();
}

void SceneObject::SetPivot(Vec2 pivot) {
  // Size doesn't depend on the pivot, so the children need no Resized.
  if (std::exchange(pivot_, pivot) != pivot) RequestLayout();
}

Vec2 SceneObject::AnchoredPosition() const {
  Settle();
  return Vec2(anchored_);
}

void SceneObject::SetAnchoredPosition(Vec2 position) { anchored_ = Vec3(position, anchored_.z); }

Vec2 SceneObject::SizeDelta() const {
  Settle();
  return sizeDelta_;
}

void SceneObject::SetSizeDelta(Vec2 delta) {
  if (std::exchange(sizeDelta_, delta) != delta) Resized();
}

Vec2 SceneObject::Size() const { return SizeDelta() + AnchorRoom(); }

// Inverse of Size: to be 180 wide in a stretched room of 200, the delta becomes -20.
void SceneObject::SetSize(Vec2 size) { SetSizeDelta(size - AnchorRoom()); }

Rect SceneObject::LocalRect() const {
  const Vec2 size = Size();
  return {-size * pivot_, size * (1.0f - pivot_)};
}

Vec2 SceneObject::OffsetMin() const { return AnchoredPosition() - SizeDelta() * pivot_; }

Vec2 SceneObject::OffsetMax() const { return AnchoredPosition() + SizeDelta() * (1.0f - pivot_); }

void SceneObject::SetOffsets(Vec2 min, Vec2 max) {
  SetSizeDelta(max - min);
  // Offsets of 10 and -30 with a pivot of 0.5 give a delta of -40 and a position of -10, from
  // which OffsetMin reads 10 again.
  SetAnchoredPosition(min + (max - min) * pivot_);
}

void SceneObject::FillParent() {
  SetAnchors(Vec2(0), Vec2(1));
  SetOffsets(Vec2(0), Vec2(0));
}

// --- Layout ---

void SceneObject::Resized() {
  RequestLayout();
  for (const auto& child : children_) {
    // A child whose anchors coincide has no room that grows with the parent, so its size and all
    // below it stay.
    if (child->anchorMin_ != child->anchorMax_) child->Resized();
  }
}

void SceneObject::RequestLayout() {
  QueueLayout();
  // The climb ends at the first ancestor that has no use for layout; those above it are not told.
  for (SceneObject* above = parent_; above && above->QueueLayout();) above = above->parent_;
}

// False when nothing on this object cares about layout.
bool SceneObject::QueueLayout() {
  // The flag stays set until RunLayout takes the object up, which keeps it to one entry in the
  // queue.
  if (layoutQueued_) return true;
  for (const auto& component : components_) layoutQueued_ |= component->WantsLayout();
  if (layoutQueued_) World::Current().QueueLayout(this);
  return layoutQueued_;
}

}  // namespace engine
