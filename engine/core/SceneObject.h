#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "engine/core/Ref.h"

namespace engine {

// What stays as it is when an object gets another parent.
enum class Keep { Local, World };
// Whether a search looks into hidden objects too.
enum class Among { All, Shown };

// A node of the scene: a name, a place, a rectangle, components and children. Its parent owns it.
class SceneObject final : public Object {
 public:
  // A new, shown, empty object, last below `parent` or at the top of the scene.
  static SceneObject* Make(std::string name, SceneObject* parent = nullptr);
  ~SceneObject() override;

  std::string name;
  int layer = 0;            // 0..31: which cameras and lights take it
  bool persistent = false;  // an object at the top with this mark survives scene loads

  // --- Life ---

  // Hiding disables everything below and ends its routines.
  void SetActive(bool active);
  bool IsActive() const { return active_; }  // its own flag
  bool IsShown() const { return shown_; }    // it and all above it are active

  // Disables it and all below, empties every reference and takes it out of the tree, all at once.
  // `OnDestroy` runs and the memory goes at the end of the frame.
  void Destroy();
  void DestroyChildren();

  // A copy of the tree with every described field; references inside it point into the copy.
  SceneObject* Clone(SceneObject* parent, Keep keep = Keep::Local) const;

  // --- Components ---

  // On a shown object the component is created and enabled inside the call.
  template <class T>
  T* Add() {
    return static_cast<T*>(Add(&MakeComponent<T>));
  }
  Component* Add(Component::Maker make);
  template <class T>
  static std::unique_ptr<Component> MakeComponent() {
    return std::make_unique<T>();
  }

  // The first component that is a T: on this object; on it or below, depth first; on it or above.
  template <class T>
  Found<T> Get() const {
    for (const auto& component : components_)
      if (T* found = dynamic_cast<T*>(component.get())) return Found(found);
    return nullptr;
  }
  template <class T>
  T* GetOrAdd() {
    T* found = Get<T>();
    return found ? found : Add<T>();
  }
  template <class T>
  Found<T> FindBelow(Among among = Among::All) const {
    if (among == Among::Shown && !shown_) return nullptr;
    Found<T> found = Get<T>();
    for (size_t i = 0; !found && i < children_.size(); ++i)
      found = children_[i]->FindBelow<T>(among);
    return found;
  }
  template <class T>
  Found<T> FindAbove() const {
    const Found<T> found = Get<T>();
    return found || !parent_ ? found : parent_->FindAbove<T>();
  }
  template <class T>
  std::vector<T*> FindAllBelow(Among among = Among::All) {
    std::vector<T*> all;
    for (SceneObject* object : Subtree(among))
      for (const auto& component : object->components_)
        if (T* found = dynamic_cast<T*>(component.get())) all.push_back(found);
    return all;
  }
  // For reading only: adding or destroying a component changes the list.
  const std::vector<std::unique_ptr<Component>>& Components() const { return components_; }

  // --- The tree: sibling order is draw order ---

  SceneObject* Parent() const { return parent_; }
  SceneObject* Root();
  bool IsWithin(const SceneObject* ancestor) const;  // also true for itself
  void SetParent(SceneObject* parent, Keep keep = Keep::Local);

  int ChildCount() const { return static_cast<int>(children_.size()); }
  Found<SceneObject> Child(int index) const;
  std::vector<SceneObject*> Children() const;  // a copy: safe to walk while the tree changes
  std::vector<SceneObject*> Subtree(Among among = Among::All);  // itself first, depth first

  // By name at any depth: itself first, depth first, hidden ones too. In "Card1/Label" each name
  // is looked for below the one before.
  Found<SceneObject> Find(std::string_view path);

  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void MoveToFirst() { SetSiblingIndex(0); }
  void MoveToLast();

  // --- Place: local is in the parent's units, from its pivot; world is in world units ---

  Vec3 LocalPosition() const;
  void SetLocalPosition(Vec3 position);
  Quat LocalRotation() const { return rotation_; }
  void SetLocalRotation(Quat rotation);
  Vec3 LocalEuler() const;  // angles that were set come back as they were given
  void SetLocalEuler(Vec3 degrees);
  Vec3 LocalScale() const { return scale_; }
  void SetLocalScale(Vec3 scale) { scale_ = scale; }
  void SetLocalScale(float scale) { scale_ = Vec3(scale); }

  Vec3 Position() const;
  void SetPosition(Vec3 position);
  Quat Rotation() const;
  void SetRotation(Quat rotation);
  Vec3 WorldScale() const;

  Mat4 LocalMatrix() const;
  Mat4 WorldMatrix() const;
  Vec3 ToWorld(Vec3 local) const;
  Vec3 ToLocal(Vec3 world) const;  // an axis of scale 0 gives 0

  // --- Rectangle: right at any moment, for hidden objects too ---

  // Anchors are shares of the parent's rectangle; where they differ the object stretches with it.
  Vec2 AnchorMin() const { return anchorMin_; }
  Vec2 AnchorMax() const { return anchorMax_; }
  void SetAnchors(Vec2 min, Vec2 max);  // keeps the anchored position and the size delta
  Vec2 Pivot() const { return pivot_; }
  void SetPivot(Vec2 pivot);
  Vec2 AnchoredPosition() const;  // of the pivot, from the anchors
  void SetAnchoredPosition(Vec2 position);
  Vec2 SizeDelta() const;  // the size beyond the room between the anchors
  void SetSizeDelta(Vec2 delta);

  Vec2 Size() const;
  void SetSize(Vec2 size);  // with the present anchors
  void SetWidth(float width) { SetSize({width, Size().y}); }
  void SetHeight(float height) { SetSize({Size().x, height}); }
  Rect LocalRect() const;  // around its own pivot

  // The lower left corner from the lower left anchor, and the upper right from the upper right.
  Vec2 OffsetMin() const;
  Vec2 OffsetMax() const;
  void SetOffsets(Vec2 min, Vec2 max);
  void FillParent();

  // Asks for `OnLayout` here and in the layouts around it: what a text does when it changes.
  void RequestLayout();

 private:
  friend class Component;
  friend class World;
  friend class Draft;
  using Siblings = std::vector<std::unique_ptr<SceneObject>>;

  explicit SceneObject(std::string name);
  Siblings& SiblingList() const;
  std::unique_ptr<SceneObject> Unlink();
  std::unique_ptr<Component> Detach(Component* component);
  void RefreshShown();
  void MarkShown(std::vector<Component*>& affected);
  Vec2 AnchorPoint() const;
  Vec2 AnchorRoom() const;
  void Resized();
  bool QueueLayout();

  SceneObject* parent_ = nullptr;
  Siblings children_;
  std::vector<std::unique_ptr<Component>> components_;
  bool active_ = true;
  bool shown_ = false;
  bool draft_ = false;  // still being put together: no hook runs yet
  bool dying_ = false;
  bool layoutQueued_ = false;

  Vec3 anchored_{0};  // z is the local depth
  Quat rotation_ = kNoRotation;
  std::optional<Vec3> euler_ = Vec3(0);
  Vec3 scale_{1};
  Vec2 anchorMin_{0.5f};
  Vec2 anchorMax_{0.5f};
  Vec2 pivot_{0.5f};
  Vec2 sizeDelta_{100};
};

// An object that is put together before anything in it is created: its components get their
// fields first and their hooks when it is finished. One that is never finished is destroyed.
class Draft {
 public:
  Draft(std::string name, SceneObject* parent);
  Draft(const Draft&) = delete;
  ~Draft();

  SceneObject& Root() const { return *root_; }
  SceneObject* Finish();

 private:
  SceneObject* root_;
};

}  // namespace engine
