#pragma once

#include <array>
#include <vector>

#include "engine/core/Decoration.h"
#include "nimbra/Engine.h"

namespace engine {
class CanvasGroup;
class SkeletonView;
}  // namespace engine

namespace nimbra {

class CargoMonster;
class Dolphin;
class DriftingClouds;
class MovePart_UI;
class TapFigure;

// The scene of the ship games: a boat comes from the right with places for cards, and monsters come
// along the beach from the left. At first nothing of it is seen.
class Sea final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<SkeletonView> Boat;         // "in", "idle", "touch", "excited", "sad"
  Ref<TapFigure> Laugh;           // the mascot aboard, when it is tapped
  Decoration<SceneObject> Cheer;  // an effect over the mascot
  Refs<SceneObject> Places;
  Refs<CargoMonster> Monsters;
  Ref<MovePart_UI> Shore;  // carries the monsters

  // The sea takes the place of the one that looks like it, and its animals fade in; then the
  // dolphin sets off.
  Routine FadeIn(float seconds);
  void FadeSky(float share);  // at 1 the clouds drift

  Routine BoatIn(float seconds);
  Routine BoatOut(float seconds);
  Routine MonstersIn(float seconds);  // they are still walking at the end
  Routine MonstersOut(float seconds);
  void KeepBeachFree() { beachIsFree_ = true; }  // of toys, once the monsters have gone
  void MonstersPlay(const char* animation, const CargoMonster* except = nullptr);  // in a loop

 private:
  void OnCreate() override;
  void OnUpdate() override;
  Routine Sail(Routine way);

  Decoration<CanvasGroup> Scenery;
  Refs<CanvasGroup> Animals;  // in the air and in the water
  Ref<MovePart_UI> BoatMover;
  Decoration<MovePart_UI> Sky;
  Decoration<DriftingClouds> Clouds;
  Decoration<Dolphin> Swimmer;
  RefArray<SceneObject, 3> Waters;  // the nearest first
  Decoration<CanvasGroup> Toys;     // on the beach; they fade before the monsters
  bool beachIsFree_ = false;
  float waveClock_ = 0;
};

}  // namespace nimbra
