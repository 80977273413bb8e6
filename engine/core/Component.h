#pragma once

#include <bitset>
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/core/Routine.h"

namespace engine {

class Fields;
class SceneObject;

// A behaviour of a scene object: created → enabled → started → each frame → disabled → destroyed.
class Component : public Object {
 public:
  Component();
  ~Component() override;

  // The object that carries this; set before any hook runs, but not yet in the constructor.
  SceneObject* object = nullptr;

  // Lists what a screen's file may set and bind, and what a copy of the object takes along.
  virtual void Describe(Fields&) {}
  // Runs an operation that `Describe` lists; false if there is none of that name.
  bool Perform(std::string_view operation, std::string_view argument = {});

  // A component that is switched off gets no frames; its routines go on.
  void SetEnabled(bool enabled);
  bool Enabled() const { return enabled_; }
  bool IsLive() const { return live_; }  // enabled, and its object is shown

  // Takes this component off its object; see `SceneObject::Destroy`.
  void Destroy();

  // Runs the routine at once up to its first wait. It ends at the latest when this component is
  // destroyed or its object is hidden; on a hidden object it does not start.
  RoutineHandle StartRoutine(Routine routine);
  // Delayed calls are routines too, and end like them.
  RoutineHandle Delay(double seconds, std::function<void()> call);
  RoutineHandle DelayReal(double seconds, std::function<void()> call);
  void StopAllRoutines();

 private:
  // The hooks are private so that an override can't call them: that the default ran is how the
  // stage learns that a component needs no such call. Overrides may have any access.

  // When its object is first shown; all that is shown together is created before any is enabled.
  virtual void OnCreate() {}
  virtual void OnEnable() {}
  virtual void OnStart() {}  // before its first frame, never inside the call that added it
  virtual void OnUpdate() { unwanted_.set(kUpdate); }
  virtual void OnAnimate() { unwanted_.set(kAnimate); }  // after the routines
  virtual void OnLateUpdate() { unwanted_.set(kLateUpdate); }
  virtual void OnDisable() {}
  virtual void OnDestroy() {}  // at the end of the frame, if it was created
  // Before anybody next reads a size or a place, after its object was resized or a child came,
  // went, moved in order, was shown, hidden or resized. Also on hidden objects.
  virtual void OnLayout() { unwanted_.set(kLayout); }

  friend class SceneObject;
  friend class World;
  enum Hook { kUpdate, kAnimate, kLateUpdate, kLayout, kHookCount };
  using Maker = std::unique_ptr<Component> (*)();

  void CreateIfShown();
  void RefreshLive();
  void Kill();
  bool WantsLayout() const { return enabled_ && !unwanted_[kLayout]; }

  Maker makeTwin_ = nullptr;
  bool enabled_ = true;
  bool created_ = false;
  bool live_ = false;
  bool started_ = false;
  bool dying_ = false;
  std::bitset<kHookCount> unwanted_;
  std::bitset<kHookCount> listed_;
  std::vector<RoutineHandle> routines_;
};

}  // namespace engine
