#pragma once

#include <array>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/SceneObject.h"

namespace engine {

class RoutineRun;

// All scene objects of the stage, and the lists of who is called in a frame.
class World {
 public:
  World();
  ~World();
  static World& Current() { return *current_; }

  std::vector<SceneObject*> Roots() const;

  // The first shown object of that name, or the first T on a shown object.
  Found<SceneObject> Find(std::string_view name) const;
  template <class T>
  Found<T> Find() const {
    for (const auto& root : roots_)
      if (const auto found = root->FindBelow<T>(Among::Shown)) return found;
    return nullptr;
  }

  // Runs every `OnLayout` that is due. Reading a size or a place does this by itself.
  void SettleLayout() {
    if (!awaitingLayout_.empty() && layoutHolds_ == 0) RunLayout();
  }

 private:
  friend class Component;
  friend class Draft;
  friend class SceneObject;
  friend class Stage;

  void Enlist(Component& component);
  void Schedule(std::shared_ptr<RoutineRun> run);
  void QueueLayout(SceneObject* object);
  void HoldLayout() { ++layoutHolds_; }
  void ReleaseLayout() { --layoutHolds_; }
  void Bury(std::unique_ptr<SceneObject> object);
  void Bury(std::unique_ptr<Component> component);

  // The steps of a frame.
  void Start();
  void Update() { CallAll(Component::kUpdate, &Component::OnUpdate); }
  void Animate() { CallAll(Component::kAnimate, &Component::OnAnimate); }
  void LateUpdate() { CallAll(Component::kLateUpdate, &Component::OnLateUpdate); }
  void StepRoutines(bool atEndOfFrame);
  void FreeDestroyed();
  void DestroyAll();

  void CallAll(Component::Hook hook, void (Component::*call)());
  void FreeEndedRoutines();
  void RunLayout();

  static World* current_;
  std::vector<std::unique_ptr<SceneObject>> roots_;
  Refs<Component> awaitingStart_;
  std::array<Refs<Component>, Component::kLayout> called_;
  std::vector<std::shared_ptr<RoutineRun>> routines_;
  Refs<SceneObject> awaitingLayout_;
  int layoutHolds_ = 0;
  std::vector<std::unique_ptr<SceneObject>> deadObjects_;
  std::vector<std::unique_ptr<Component>> deadComponents_;
};

}  // namespace engine
