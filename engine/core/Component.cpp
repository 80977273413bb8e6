/*
 * Runs a component's life. Whether it is live follows from four conditions (created, enabled, not
 * dying, shown), and RefreshLive compares that with the stored flag and calls the enable or
 * disable hook when it changes; switching and destroying both go through it. Routines are held by
 * handle, so that they can be stopped together at the end.
 */
#include "engine/core/Component.h"

#include "engine/core/Fields.h"
#include "engine/core/RoutineRun.h"
#include "engine/core/SceneObject.h"
#include "engine/core/World.h"

namespace engine {
namespace {

// The parameters are taken by value because the routine outlives the call that made it; references
// would dangle after the wait.
Routine CallAfter(Wait wait, std::function<void()> call) {
  co_await wait;
  call();
}

}  // namespace

Component::Component() = default;

Component::~Component() { StopAllRoutines(); }

bool Component::Perform(std::string_view operation, std::string_view argument) {
  const Fields fields(*this);
  const Fields::Action* action = fields.FindOperation(operation);
  if (action) Guarded([&] { (*action)(argument); });
  // True means that the operation exists, not that it succeeded.
  return action;
}

void Binding::Perform(const std::string& eventValue) const {
  if (!component) return;
  // An argument fixed in the binding wins over the event's value.
  static_cast<Component&>(*component).Perform(operation, argument.empty() ? eventValue : argument);
}

void Component::SetEnabled(bool enabled) {
  if (enabled == enabled_) return;
  if (!object) {
    enabled_ = enabled;
    return;
  }
  // A layout that is switched off leaves things where it would have put them.
  if (WantsLayout()) World::Current().SettleLayout();
  enabled_ = enabled;
  object->RequestLayout();
  RefreshLive();
}

void Component::Destroy() {
  if (dying_) return;
  if (WantsLayout()) World::Current().SettleLayout();
  // Set before the refresh, so that the component counts as no longer live and a nested call from
  // its disable hook returns at once.
  dying_ = true;
  RefreshLive();
  if (!Alive()) return;  // its own hook has destroyed the whole object
  Kill();
  World::Current().Bury(object->Detach(this));
}

RoutineHandle Component::StartRoutine(Routine routine) {
  if (!Alive() || !object->IsShown()) return {};
  const auto run = std::make_shared<RoutineRun>(std::move(routine));
  // Drops the handles of routines that have ended, or the list would grow with each start.
  std::erase_if(routines_, [](const RoutineHandle& handle) { return !handle.Running(); });
  routines_.emplace_back(run);
  World::Current().Schedule(run);
  run->Step(false);
  return RoutineHandle(run);
}

RoutineHandle Component::Delay(double seconds, std::function<void()> call) {
  return StartRoutine(CallAfter(Seconds(seconds), std::move(call)));
}

RoutineHandle Component::DelayReal(double seconds, std::function<void()> call) {
  return StartRoutine(CallAfter(RealSeconds(seconds), std::move(call)));
}

void Component::StopAllRoutines() {
  for (const RoutineHandle& routine : routines_) routine.Stop();
  routines_.clear();
}

void Component::CreateIfShown() {
  if (created_ || dying_ || !object->IsShown()) return;
  // Set before the hook, so that a nested call can't create it twice.
  created_ = true;
  Guarded([this] { OnCreate(); });
}

void Component::RefreshLive() {
  const bool live = created_ && enabled_ && !dying_ && object->IsShown();
  if (live == live_) return;
  // Stored before the hook runs, so that a hook which switches the component again compares
  // against the new state.
  live_ = live;
  if (live) World::Current().Enlist(*this);
  Guarded([&] { live ? OnEnable() : OnDisable(); });
}

void Component::Kill() {
  dying_ = true;
  StopAllRoutines();
  EndLife();
}

}  // namespace engine
