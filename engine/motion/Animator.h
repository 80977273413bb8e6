#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"
#include "engine/motion/Playhead.h"

namespace engine {

struct Clip;
struct ClipSet;

// Plays one clip at a time on its object and those below it, in scaled time. Switched off, it holds
// still; hidden and shown again, it begins with its start state.
class Animator : public Component {
 public:
  void Describe(Fields& fields) override;

  std::shared_ptr<const ClipSet> clips;
  float speed = 1;        // negative: backwards
  bool realTime = false;  // goes on while the lesson is paused

  // Shows that moment of the state at once. Complete at the state's end, a loop's first; at once,
  // with a line in the log, when there is no such state.
  Completion Play(std::string_view state, float normalizedTime = 0);

  // A trigger stays set until a state has a use for it.
  void SetTrigger(const std::string& name);
  void ResetTrigger(const std::string& name);

  std::string State() const;  // empty: none
  bool IsIn(std::string_view state) const;
  float Length() const;
  float NormalizedTime() const;  // goes on beyond 1; 1 without a state

 private:
  void OnEnable() override;
  void OnAnimate() override;
  void OnDisable() override;
  void FollowTriggers();
  void Pose();
  void RunCues(const Playhead::Stretch& stretch);

  std::shared_ptr<const Clip> clip_;
  Refs<SceneObject> targets_;  // one for each track
  std::vector<std::string> triggers_;
  Playhead playhead_;
  bool restarts_ = true;
};

}  // namespace engine
