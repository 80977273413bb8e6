// The life of objects and their tree; SceneObjectPlace.cpp has places and rectangles.
#include "engine/core/SceneObject.h"

#include <algorithm>
#include <map>

#include "engine/core/CreatedLast.h"
#include "engine/core/Fields.h"
#include "engine/core/World.h"

namespace engine {
namespace {

template <class T>
auto PlaceOf(std::vector<std::unique_ptr<T>>& owners, const T* item) {
  return std::find_if(owners.begin(), owners.end(),
                      [item](const auto& owner) { return owner.get() == item; });
}

template <class T>
std::unique_ptr<T> TakeOut(std::vector<std::unique_ptr<T>>& owners, const T* item) {
  // The item must be in the list: the place is used unchecked. It is moved out before the erase,
  // which then destroys just an empty pointer.
  const auto place = PlaceOf(owners, item);
  std::unique_ptr<T> taken = std::move(*place);
  owners.erase(place);
  return taken;
}

void CollectSubtree(SceneObject* object, Among among, std::vector<SceneObject*>& all) {
  if (among == Among::Shown && !object->IsShown()) return;
  all.push_back(object);
  for (int i = 0; i < object->ChildCount(); ++i) CollectSubtree(object->Child(i), among, all);
}

}  // namespace

SceneObject::SceneObject(std::string name) : name(std::move(name)) {}

SceneObject::~SceneObject() = default;

SceneObject* SceneObject::Make(std::string name, SceneObject* parent) {
  auto* object = new SceneObject(std::move(name));
  object->parent_ = parent;
  object->layer = parent ? parent->layer : 0;
  // Set directly, without `RefreshShown`: a new object has no components whose hooks would have to
  // run.
  object->shown_ = !parent || parent->shown_;
  object->SiblingList().emplace_back(object);
  if (parent) parent->RequestLayout();
  // It has to be in the sibling list by now, because `Destroy` takes it out of there. The caller
  // gets the pointer all the same.
  if (parent && !parent->Alive()) object->Destroy();
  return object;
}

// --- Life ---

void SceneObject::SetActive(bool active) {
  if (active == active_) return;
  active_ = active;
  if (parent_) parent_->RequestLayout();
  RefreshShown();
}

void SceneObject::RefreshShown() {
  // The flags of the whole tree are right before the first hook runs. Plain pointers will do,
  // since nothing is freed before the end of the frame.
  std::vector<Component*> affected;
  MarkShown(affected);
  std::vector<Component*> last;
  // Components marked `CreatedLast` that are still to be created go into a second round, so they
  // find the others created and live. Once created, they are refreshed in the first round like the
  // rest.
  std::erase_if(affected, [&last](Component* component) {
    if (component->created_ || !dynamic_cast<CreatedLast*>(component)) return false;
    last.push_back(component);
    return true;
  });
  for (const std::vector<Component*>* round : {&affected, &last}) {
    for (Component* component : *round) component->CreateIfShown();
    for (Component* component : *round) component->RefreshLive();
  }
}

void SceneObject::MarkShown(std::vector<Component*>& affected) {
  // The walk goes from the top down, so the parent's flag is already right. An active child below
  // a hidden parent stays hidden.
  const bool shown = active_ && !draft_ && !dying_ && (!parent_ || parent_->shown_);
  // What is below depends on this flag and its own flags, so where nothing changes here the branch
  // can be skipped.
  if (shown == shown_) return;
  shown_ = shown;
  for (const auto& component : components_) {
    if (!shown) component->StopAllRoutines();
    affected.push_back(component.get());
  }
  for (const auto& child : children_) child->MarkShown(affected);
}

void SceneObject::Destroy() {
  if (dying_) return;
  // Set before any hook runs: it makes `MarkShown` hide the object, and a hook that destroys it
  // again returns at once.
  dying_ = true;
  RefreshShown();
  // Hiding came first, while references to the tree still read as alive. The subtree is collected
  // afterwards, because the hooks may have changed it.
  for (SceneObject* object : Subtree()) {
    object->dying_ = true;
    object->EndLife();
    for (const auto& component : object->components_) component->Kill();
  }
  World::Current().Bury(Unlink());
}

void SceneObject::DestroyChildren() {
  // Walks a copy, since each `Destroy` takes a child out of `children_`.
  for (SceneObject* child : Children()) child->Destroy();
}

SceneObject* SceneObject::Clone(SceneObject* parent, Keep keep) const {
  World::Current().SettleLayout();
  const std::vector<SceneObject*> originals = const_cast<SceneObject*>(this)->Subtree();
  // To keep its place in the world, the copy starts below the original's own parent, where the
  // same local values mean the same place. It moves to the new parent at the end.
  Draft draft(name, keep == Keep::World ? parent_ : parent);
  std::map<const Object*, Object*> twins;

  // First every object and component, so that the fields can point at any of them.
  for (const SceneObject* from : originals) {
    // `Subtree` lists a parent before its children, so the twin of `parent_` is already in the
    // map.
    SceneObject* to = from == this
                          ? &draft.Root()
                          : Make(from->name, static_cast<SceneObject*>(twins[from->parent_]));
    twins[from] = to;
    to->layer = from->layer;
    to->active_ = from->active_;
    to->anchored_ = from->anchored_;
    to->rotation_ = from->rotation_;
    to->euler_ = from->euler_;
    to->scale_ = from->scale_;
    to->anchorMin_ = from->anchorMin_;
    to->anchorMax_ = from->anchorMax_;
    to->pivot_ = from->pivot_;
    to->sizeDelta_ = from->sizeDelta_;
    for (const auto& component : from->components_) {
      Component* twin = to->Add(component->makeTwin_);
      twin->enabled_ = component->enabled_;
      twins[component.get()] = twin;
    }
  }

  // What lies outside the copied tree, null included, has no twin and is handed back as it is, so
  // the copy shares it with the original.
  const Twin twinOf = [&twins](Object* original) {
    const auto twin = twins.find(original);
    return twin == twins.end() ? original : twin->second;
  };
  for (const SceneObject* from : originals) {
    for (const auto& component : from->components_) {
      Fields(static_cast<Component&>(*twins[component.get()])).CopyFrom(Fields(*component), twinOf);
    }
  }

  // Done before `Finish`, so that the hooks run when the copy is already below its final parent.
  if (keep == Keep::World) draft.Root().SetParent(parent, Keep::World);
  return draft.Finish();
}

// --- Components ---

Component* SceneObject::Add(Component::Maker make) {
  // The plain pointer stays good if a hook adds more components: the vector may move its owners,
  // but not what they own.
  Component* component = components_.emplace_back(make()).get();
  component->object = this;
  // Lets `Clone` make another component of the same type without knowing the type.
  component->makeTwin_ = make;
  if (!Alive()) component->Kill();
  RequestLayout();
  component->CreateIfShown();
  component->RefreshLive();
  return component;
}

std::unique_ptr<Component> SceneObject::Detach(Component* component) {
  return TakeOut(components_, component);
}

// --- The tree ---

SceneObject::Siblings& SceneObject::SiblingList() const {
  // Objects at the top are siblings too, in a list that the world owns. Which list it is depends
  // on `parent_`, so take an object out before changing that.
  return parent_ ? parent_->children_ : World::Current().roots_;
}

std::unique_ptr<SceneObject> SceneObject::Unlink() {
  std::unique_ptr<SceneObject> self = TakeOut(SiblingList(), this);
  if (SceneObject* parent = std::exchange(parent_, nullptr)) parent->RequestLayout();
  return self;
}

SceneObject* SceneObject::Root() { return parent_ ? parent_->Root() : this; }

bool SceneObject::IsWithin(const SceneObject* ancestor) const {
  return this == ancestor || (parent_ && parent_->IsWithin(ancestor));
}

void SceneObject::SetParent(SceneObject* parent, Keep keep) {
  // A parent that is this object or lies below it would close a ring, cut off from the scene.
  if (dying_ || parent == parent_ || (parent && parent->IsWithin(this))) return;
  if (parent && !parent->Alive()) return Destroy();

  // World values are read while the old parent is still there. With `Keep::Local` the zeros go
  // unused.
  const Vec3 position = keep == Keep::World ? Position() : Vec3(0);
  const Vec2 size = keep == Keep::World ? Size() : Vec2(0);
  const Quat rotation = Rotation();
  const Vec3 scale = WorldScale();

  std::unique_ptr<SceneObject> self = Unlink();
  parent_ = parent;
  SiblingList().push_back(std::move(self));

  if (keep == Keep::World) {
    const Vec3 around = parent ? parent->WorldScale() : Vec3(1);
    for (int axis = 0; axis < 3; ++axis) {
      // A world scale of 2 below a parent of 4 becomes a local 0.5. Where the parent's scale is 0
      // no local scale could keep the old one, so that axis stays as it was.
      if (around[axis] != 0) scale_[axis] = scale[axis] / around[axis];
    }
    if (rotation != Rotation()) SetRotation(rotation);
    SetSize(size);
    SetPosition(position);
  }
  Resized();
  // The new parent may be hidden where the old one was shown, or the other way round.
  RefreshShown();
}

Found<SceneObject> SceneObject::Child(int index) const {
  return Found(index >= 0 && index < ChildCount() ? children_[index].get() : nullptr);
}

std::vector<SceneObject*> SceneObject::Children() const {
  std::vector<SceneObject*> children;
  children.reserve(children_.size());
  for (const auto& child : children_) children.push_back(child.get());
  return children;
}

std::vector<SceneObject*> SceneObject::Subtree(Among among) {
  std::vector<SceneObject*> all;
  CollectSubtree(this, among, all);
  return all;
}

Found<SceneObject> SceneObject::Find(std::string_view path) {
  const size_t slash = path.find('/');
  // For "Card1/Label", an object named "Card1" looks for "Label" at any depth below itself. If
  // that finds nothing, the whole path is tried on its children. A name that contains a slash
  // can't be found.
  if (name == path.substr(0, slash)) {
    if (slash == path.npos) return Found(this);
    for (const auto& child : children_)
      if (const auto found = child->Find(path.substr(slash + 1))) return found;
  }
  for (const auto& child : children_)
    if (const auto found = child->Find(path)) return found;
  return nullptr;
}

int SceneObject::SiblingIndex() const {
  // A dying object may have left the sibling list, so it isn't looked for there.
  return dying_ ? 0 : static_cast<int>(PlaceOf(SiblingList(), this) - SiblingList().begin());
}

void SceneObject::SetSiblingIndex(int index) {
  if (dying_) return;
  Siblings& siblings = SiblingList();
  // The index is the place after the move: among A, B, C, D, moving A to 2 gives B, C, A, D. The
  // list holds at least this object, so the upper bound is never below 0.
  index = std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
  if (siblings[index].get() == this) return;
  std::unique_ptr<SceneObject> self = TakeOut(siblings, this);
  siblings.insert(siblings.begin() + index, std::move(self));
  if (parent_) parent_->RequestLayout();
}

// One past the end; `SetSiblingIndex` clamps it to the last place.
void SceneObject::MoveToLast() { SetSiblingIndex(static_cast<int>(SiblingList().size())); }

// --- Drafts ---

Draft::Draft(std::string name, SceneObject* parent)
    : root_(SceneObject::Make(std::move(name), parent)) {
  root_->draft_ = true;
  // `Make` may have taken over a shown parent's flag. Cleared here, it keeps components that are
  // added from being created early.
  root_->shown_ = false;
  // Each hold is released once, by `Finish` or by the destructor.
  World::Current().HoldLayout();
}

Draft::~Draft() {
  if (!root_) return;
  root_->Destroy();
  World::Current().ReleaseLayout();
}

SceneObject* Draft::Finish() {
  // Leaves the destructor nothing to destroy or release.
  SceneObject* root = std::exchange(root_, nullptr);
  World::Current().ReleaseLayout();
  // Must come before `RefreshShown`, which counts a draft as hidden. The hooks of everything in
  // the tree then run inside that call, if the parent is shown.
  root->draft_ = false;
  root->RefreshShown();
  return root;
}

}  // namespace engine
