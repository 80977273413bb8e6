/*
 * Keeps the lists that each phase of a frame walks, and calls the components on them. Hooks may
 * add, switch off or destroy things in the middle of a walk, so entries are references checked at
 * each turn, and loops over growing lists go by index. What is destroyed is buried first and freed
 * later in FreeDestroyed. Layout has its own queue, which runs in rounds until it is empty or the
 * limit is reached.
 */
#include "engine/core/World.h"

#include <algorithm>
#include <cassert>

#include "engine/core/Log.h"
#include "engine/core/Newcomers.h"
#include "engine/core/RoutineRun.h"
#include "engine/core/Stage.h"

namespace engine {
namespace {

// Layouts that depend on each other settle in a few rounds; more means that they fight.
constexpr int kMostLayoutRounds = 16;

}  // namespace

World* World::current_ = nullptr;

World::World() {
  assert(!current_ && "one stage at a time");
  current_ = this;
}

World::~World() { current_ = nullptr; }

std::vector<SceneObject*> World::Roots() const {
  std::vector<SceneObject*> roots;
  for (const auto& root : roots_) roots.push_back(root.get());
  return roots;
}

Found<SceneObject> World::Find(std::string_view name) const {
  for (const auto& root : roots_)
    for (SceneObject* object : root->Subtree(Among::Shown))
      if (object->name == name) return Found(object);
  return nullptr;
}

void World::Enlist(Component& component) {
  Service<Newcomers>().insert(&component);
  if (!component.started_) awaitingStart_.emplace_back(&component);
  for (size_t hook = 0; hook < called_.size(); ++hook) {
    // The listed bit keeps a component that is enlisted again from being called twice in a frame.
    if (component.unwanted_[hook] || component.listed_[hook]) continue;
    component.listed_.set(hook);
    called_[hook].emplace_back(&component);
  }
}

void World::Schedule(std::shared_ptr<RoutineRun> run) { routines_.push_back(std::move(run)); }

void World::QueueLayout(SceneObject* object) { awaitingLayout_.emplace_back(object); }

void World::Bury(std::unique_ptr<SceneObject> object) { deadObjects_.push_back(std::move(object)); }

void World::Bury(std::unique_ptr<Component> component) {
  deadComponents_.push_back(std::move(component));
}

void World::Start() {
  for (size_t i = 0; i < awaitingStart_.size(); ++i) {
    Component* component = awaitingStart_[i].Get();
    // The order matters: one that isn't live drops out with its started flag still unset, so a
    // later Enlist lets it wait again. The flag is set before the call, which makes a second entry
    // harmless.
    if (!component || !component->live_ || std::exchange(component->started_, true)) continue;
    Guarded([component] { component->OnStart(); });
  }
  awaitingStart_.clear();
}

void World::CallAll(Component::Hook hook, void (Component::*call)()) {
  Refs<Component>& list = called_[hook];
  bool allStay = true;
  for (size_t i = 0; i < list.size(); ++i) {
    Component* component = list[i].Get();
    if (component && component->live_ && component->started_)
      Guarded([=] { (component->*call)(); });
    // Judged after the call, which may have changed the answer. The list is cleaned only when
    // somebody leaves.
    allStay &= component && component->live_ && !component->unwanted_[hook];
  }
  if (allStay) return;
  std::erase_if(list, [hook](const Ref<Component>& component) {
    if (!component) return true;
    const bool stays = component->live_ && !component->unwanted_[hook];
    // Clearing the bit of one who leaves lets Enlist add it again.
    component->listed_.set(hook, stays);
    return !stays;
  });
}

void World::StepRoutines(bool atEndOfFrame) {
  // The count is taken beforehand, so a routine scheduled during the walk gets its first step from
  // here in the next one.
  for (size_t i = 0, count = routines_.size(); i < count; ++i) routines_[i]->Step(atEndOfFrame);
}

void World::FreeEndedRoutines() {
  // By index: what a routine's locals do when they go may start another.
  for (size_t i = 0; i < routines_.size(); ++i) {
    if (routines_[i]->Ended()) routines_[i]->FreeFrames();
  }
  std::erase_if(routines_, [](const auto& run) { return run->Ended(); });
}

void World::FreeDestroyed() {
  // All teardown hooks run before any memory goes, and they may destroy more.
  std::vector<std::unique_ptr<SceneObject>> objects;
  std::vector<std::unique_ptr<Component>> components;
  // Hooks may bury more while a batch is worked on; that lands in the emptied lists and gets its
  // own round.
  while (!deadObjects_.empty() || !deadComponents_.empty()) {
    std::vector<Component*> leaving;
    for (auto& component : std::exchange(deadComponents_, {})) {
      leaving.push_back(components.emplace_back(std::move(component)).get());
    }
    for (auto& top : std::exchange(deadObjects_, {})) {
      for (SceneObject* object : objects.emplace_back(std::move(top))->Subtree())
        for (const auto& component : object->components_) leaving.push_back(component.get());
    }
    for (Component* component : leaving) {
      if (component->created_) Guarded([component] { component->OnDestroy(); });
    }
  }
  FreeEndedRoutines();
  // Components buried by themselves go before the objects, which are freed on return together with
  // the components they still hold.
  components.clear();
}

void World::DestroyAll() {
  do {
    while (!roots_.empty()) roots_.back()->Destroy();
    // Teardown may create new roots or bury more, so the rounds go on until all three lists are
    // empty.
    FreeDestroyed();
  } while (!roots_.empty() || !deadObjects_.empty() || !deadComponents_.empty());
}

void World::RunLayout() {
  // With the hold, an OnLayout that reads a size doesn't start a second run inside this one.
  HoldLayout();
  for (int round = 0; round < kMostLayoutRounds && !awaitingLayout_.empty(); ++round) {
    for (const Ref<SceneObject>& object : std::exchange(awaitingLayout_, {})) {
      if (!object) continue;
      // Cleared before the hooks, so that a request made during them queues the object for the
      // next round.
      object->layoutQueued_ = false;
      // The object is checked at each step because a hook may destroy it.
      for (size_t i = 0; object && i < object->components_.size(); ++i) {
        Component* component = object->components_[i].get();
        if (component->WantsLayout()) Guarded([component] { component->OnLayout(); });
      }
    }
  }
  // What is left after the last round is dropped, but with its flag cleared a later request can
  // queue it again.
  for (const Ref<SceneObject>& object : std::exchange(awaitingLayout_, {})) {
    if (!object) continue;
    object->layoutQueued_ = false;
    LogWarning("The layout of " + object->name + " does not settle");
  }
  ReleaseLayout();
}

}  // namespace engine
