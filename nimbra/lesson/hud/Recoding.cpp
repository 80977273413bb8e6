/*
 * Keeps the microphone's parts and animation in line with one state, and scales the recording part
 * with the voice's level. `SetRState` may come before the first frame, since `OnStart` applies
 * whatever state is stored by then.
 */
#include "nimbra/lesson/hud/Recoding.h"

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "engine/motion/Animator.h"
#include "nimbra/framework/Logger.h"

namespace nimbra {

void Recoding::Describe(Fields& fields) {
  fields("begin", Optional(begin))("recoding", Optional(recoding))("stop", Optional(stop));
}

void Recoding::SetRState(State state) {
  constexpr const char* kNames[] = {"NONE", "Begin", "Recording"};
  Print("Value TO: {0}", Color{0, 1, 0}, kNames[static_cast<int>(state)]);
  if (state != state_ && state != State::Recording) Dissolve(object);  // a tap is answered at once
  state_ = state;
  if (begin) begin->SetActive(state == State::Begin);
  if (recoding) recoding->SetActive(state == State::Recording);
  if (stop) stop->SetActive(state == State::Recording);
  if (Animator* animator = object->Get<Animator>())
    animator->Play(state == State::Begin ? "Show" : "Hide");
}

void Recoding::OnStart() {
  SetRState(state_);  // `NONE`, unless it has been asked for before its first frame
  // Makes the microphone half as wide as its parent: 200 wide in a parent of 800, it gets scale 2.
  // A width of 0 would divide by zero.
  if (const float width = object->Size().x; object->Parent() && width > 0) {
    object->SetLocalScale(0.5f * object->Parent()->Size().x / width);
  }
}

void Recoding::OnUpdate() {
  if (recoding) recoding->SetLocalScale(Lerp(0.5f, 1.0f, Value));
}

}  // namespace nimbra
