#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/Random.h"
#include "nimbra/course/Answers.h"

namespace desktop {

class Microphone;

enum class ChildKind {
  Right,
  Wrong,   // mispronounces all; touches the right thing only after three wrong ones
  Silent,  // says nothing and answers nothing
  Random,  // touches anything but the ways out; pauses once a minute at most
};

// Plays whatever is on the stage, at a child's pace. Every kind takes a `WayOn` in the end.
class Child : public engine::Object {
 public:
  Child(Microphone& microphone, ChildKind kind, uint64_t seed = 1);

 private:
  using Move = nimbra::Answers::Move;

  void Live();
  void NoticePause();
  bool Avoids(engine::SceneObject& object) const;
  void Speak();
  void Touch();
  bool Answer(bool right);
  bool TouchAnything();
  void LookForTheWayOn();
  int Pick(size_t count) { return random_.Int(0, static_cast<int>(count)); }

  engine::Ref<Microphone> microphone_;
  ChildKind kind_;
  engine::RandomSource random_;  // its own, so that the course takes the same turns with any child
  int64_t speaksAt_ = 0;         // frames
  int64_t touchesAt_ = 0;
  int mistakes_ = 0;  // in a row
  engine::Ref<engine::SceneObject> wayOn_;
  int64_t wayOnSeenAt_ = 0;
  engine::Ref<engine::SceneObject> lastTouched_;  // while the clock ran
  engine::Ref<engine::SceneObject> pauseButton_;
  double pausedAt_ = 0;
};

}  // namespace desktop
