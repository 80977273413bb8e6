/*
 * Starts a tween on a window's root and returns a wait for the caller to co_await, so that its
 * next step follows the movement.
 */
#pragma once

#include "engine/motion/Tween.h"
#include "nimbra/Engine.h"

// How a quiz window comes with each question, and goes again.
namespace nimbra::Quiz_Ani_Config {

inline constexpr float Move_Out_Time = 0.3f;
inline constexpr float Move_In_Time = 0.5f;
inline constexpr float Start_Scale = 0.8f;

inline Wait MoveIn(SceneObject* root) {
  // MoveOut left the root beside its parent, so it has to come back before it grows.
  root->SetLocalPosition(Vec3(0));
  root->SetLocalScale(Start_Scale);
  Tween::Scale(root, 1, Move_In_Time).With(Ease::OutSine);
  return Seconds(Move_In_Time);
}

inline Wait MoveOut(SceneObject* root) {
  // In a parent 1000 wide the root travels to -1100.
  const float MovePos = root->Parent()->Size().x + 100;
  root->SetLocalPosition(Vec3(0));
  Tween::MoveLocal(root, {-MovePos, 0, 0}, Move_Out_Time).With(Ease::Linear);
  // Waits 0.4 seconds in all, a little longer than the tween, so that the content isn't changed
  // while it still moves.
  return Seconds(Move_Out_Time + 0.1f);
}

}  // namespace nimbra::Quiz_Ani_Config
