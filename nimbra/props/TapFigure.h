#pragma once

#include <optional>
#include <string>

#include "engine/ui/Pointer.h"
#include "nimbra/Engine.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

// A figure that answers a tap with a move, and then rests again: a sun that smiles, a mascot who
// laughs. It needs a graphic that takes presses. Its owner may play another move at any time.
//
//   <TapFigure Figure="Train" Answer="touch" Rest="idle" Sound="ClickZibboLaughter" Every="5"/>
class TapFigure final : public Component, public PressHandler {
 public:
  enum class SecondTap { Ignored, RestartsEffect, PlaysAnew };

  void Describe(Fields& fields) override;

  bool CanClick = true;
  Ref<SkeletonView> Figure;  // none: its object's
  std::string Answer = "smile";
  std::string Rest = "normal";
  Ref<SceneObject> Effect;  // shown anew with each answer
  std::string Sound;
  float Volume = 0.5f;
  bool LoopsForSound = false;            // the move repeats for as long as the sound lasts
  float Every = 0;                       // real seconds that must lie between two answers
  SecondTap Again = SecondTap::Ignored;  // a tap during the answer

  void Tap();
  bool IsAnswering() const;

 private:
  void OnPointerClick(PointerEvent&) override { Tap(); }
  Ref<SkeletonView> View() const;
  void RestartEffect();
  Routine LoopFor(float seconds);

  std::optional<double> answeredAt_;
  RoutineHandle looping_;
};

}  // namespace nimbra
