/*
 * Plays the mascot's clips and walks. Every state goes through PlayZibboState, which notes the
 * clip's name and its end; OnLateUpdate watches these to return to "Idle" and, after a time of
 * boredom, to play something special. Walks run as a routine that moves the mascot and sets him
 * idle at the end.
 */
#include "nimbra/playground/home/HomeZibbo.h"

#include "engine/model/ModelAnimation.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/playground/home/ZibboHomeManager.h"

namespace nimbra {
namespace {

constexpr std::array<std::string_view, 5> idles{"ExcitedIdle1", "ExcitedIdle2", "ExcitedIdle3",
                                                "Idle2", "Idle3"};
constexpr std::string_view kLoops[] = {"Idle", "Walk", "BeginTouch", "OpenMouth"};
constexpr float kSecondsToBoredom = 6;

bool Loops(std::string_view state) { return std::ranges::count(kLoops, state) > 0; }

}  // namespace

void HomeZibbo::OnCreate() { _zibboAnimator = object->FindBelow<ModelAnimation>(); }

void HomeZibbo::WearWhat(const HomeZibbo& other) {
  _zibboAnimator->object->SetActive(false);
  _zibboAnimator->object->Destroy();
  other._zibboAnimator->Rest();  // else a laugh would stay in the copy's eyes
  SceneObject* model = other._zibboAnimator->object->Clone(&*object->Find("Stand"));
  _zibboAnimator = model->Get<ModelAnimation>();
}

void HomeZibbo::PlayZibboState(std::string_view state) {
  for (const ModelAnimation::Clip& clip : _zibboAnimator->clips) {
    if (ToLower(clip->name) != ToLower(state)) continue;
    // The clip's own spelling is kept, because Loops and the checks for "Idle" do heed case.
    state_ = clip->name;
    round_ = _zibboAnimator->CrossFade(clip, 0.1f, Loops(state_));
    return;
  }
  PrintError("The mascot has no state {0}", state);
}

void HomeZibbo::React(std::string_view state) {
  _animTime = 0;
  PlayZibboState(state);
}

void HomeZibbo::SetIdle() {
  React("Idle");
  object->SetRotation(kNoRotation);
}

void HomeZibbo::PlaySpecialIdleAnimation() { PlayZibboState(RandomItem(idles)); }

void HomeZibbo::OnLateUpdate() {
  // Looping states stay until another is asked for; the others fall back to "Idle" when their
  // round is over.
  if (!state_.empty() && !Loops(state_) && round_.Ended()) PlayZibboState("Idle");
  _animTime += Now().delta;
  if (_animTime <= kSecondsToBoredom || state_ != "Idle") return;
  ZibboHomeManager::S().InCandyGame ? PlayZibboState("CandyIdle") : PlaySpecialIdleAnimation();
  // Starting below zero leaves out the special clip's own time: after one of 4 seconds, the next
  // comes 10 seconds later.
  _animTime = -_zibboAnimator->Current()->length;
}

// --- Walks ---

void HomeZibbo::Walk(Routine way) {
  // Otherwise the earlier walk would still set "Idle" at its end and cut into the new one.
  walk_.Stop();
  PlayZibboState("Walk");
  walk_ = StartRoutine(std::move(way));
}

Routine HomeZibbo::ToDoor(float side) {
  const Vec3 goal(object->LocalPosition().x + side, 0, -0.3f);
  Tween::Rotate(object, Vec3(0, 90 * side, 0), 0.3f);
  Tween::MoveLocal(object, goal, 2).With(Ease::Linear).After(0.3f);
  // The turn and the move take 0.3 + 2 seconds, so he has arrived before he stands idle.
  co_await Seconds(2.5);
  PlayZibboState("Idle");
}

Routine HomeZibbo::ToSpot(Vec3 spot, float heading, float facing) {
  Tween::Rotate(object, Vec3(0, heading, 0), 0.3f);
  Tween::Move(object, spot, 1.2f).With(Ease::Linear);
  // Slightly longer than the move of 1.2 seconds, so he turns to his final facing only once he is
  // there.
  co_await Seconds(1.3);
  Tween::Rotate(object, Vec3(0, facing, 0), 0.2f);
  co_await Seconds(0.2);
  SetClassIdle();
}

}  // namespace nimbra
