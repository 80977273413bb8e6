#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Random.h"
#include "engine/ui/Hand.h"
#include "nimbra/course/Answers.h"

namespace nimbra {
class YesNoPanel;
}

namespace desktop {

class Microphone;

enum class ChildKind {
  Right,     // agrees to do a module again, but only once
  Wrong,     // touches the right thing only after three wrong ones; mispronounces all, but gets a
             // word nearly right at the third try if the microphone's dictionary has it
  Silent,    // never speaks; plays a module, and then right, only when it waits 70 s for one touch
  Random,    // touches anything but the ways out; pauses once a minute at most
  TwoHands,  // as right, with a thumb that rests on the screen; often both hands play at once
};
inline constexpr std::array kChildren{ChildKind::Right, ChildKind::Wrong, ChildKind::Silent,
                                      ChildKind::Random, ChildKind::TwoHands};
const char* ToString(ChildKind kind);

// What all that is shown asks of the child right now.
std::vector<nimbra::Answers::Move> OnOffer();

// Plays whatever is on the stage, at a child's pace. Every kind takes a `WayOn` in the end.
class Child : public engine::Object {
 public:
  Child(Microphone& microphone, ChildKind kind, uint64_t seed = 1);

 private:
  using Move = nimbra::Answers::Move;

  struct Offer {
    engine::Ref<engine::SceneObject> object;
    double seconds = 0;  // that it has been the right one to touch
  };

  void Live();
  void RestThumb();
  void NoticePause();
  bool Avoids(engine::SceneObject& object) const;
  void Speak();
  void Mispronounce();
  void Touch();
  bool GivesIn();
  bool Declines();
  bool Answer(bool right);
  void PlayAlong();
  bool TouchAnything();
  void LookForTheWayOn();
  bool IsBusy() const;
  int Pick(size_t count) { return random_.Int(0, static_cast<int>(count)); }

  engine::Ref<Microphone> microphone_;
  ChildKind kind_;
  engine::RandomSource random_;  // its own, so that the course takes the same turns with any child
  engine::Hand thumb_;
  engine::Hand otherHand_;
  int64_t speaksAt_ = 0;  // frames
  int64_t touchesAt_ = 0;
  int mistakes_ = 0;  // in a row
  std::string lastSaid_;
  int tries_ = 0;  // at saying that
  std::vector<Offer> offers_;
  engine::Refs<engine::SceneObject> triedOut_;
  double lookedAt_ = 0;
  double offeredAt_ = 0;                   // when there last was any
  engine::Ref<engine::Object> givenInTo_;  // a module or a screen
  engine::Ref<engine::Object> askedAgainIn_;
  engine::Ref<nimbra::YesNoPanel> firstQuestion_;
  engine::Ref<engine::SceneObject> wayOn_;
  int64_t wayOnSeenAt_ = 0;
  engine::Ref<engine::SceneObject> lastTouched_;  // while the clock ran
  engine::Ref<engine::SceneObject> pauseButton_;
  double pausedAt_ = 0;
};

}  // namespace desktop
