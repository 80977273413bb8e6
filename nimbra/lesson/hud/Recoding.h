#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// The microphone of a child who starts each recording by hand.
class Recoding : public Component {
 public:
  enum class State { NONE, Begin, Recording };

  void Describe(Fields& fields) override;

  Ref<SceneObject> begin;     // invites the tap
  Ref<SceneObject> recoding;  // grows with the voice
  Ref<SceneObject> stop;
  float Value = 0;  // the voice's level, 0..1

  State RState() const { return state_; }
  void SetRState(State state);

 private:
  void OnStart() override;
  void OnUpdate() override;

  State state_ = State::NONE;
};

}  // namespace nimbra
