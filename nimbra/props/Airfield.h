#pragma once

#include <string_view>
#include <vector>

#include "engine/core/Decoration.h"
#include "engine/motion/Animator.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/props/EndlessStrip.h"
#include "nimbra/props/FreightCard.h"
#include "nimbra/props/MovePart_UI.h"

namespace nimbra {

// The road to the plane: Zibbo's truck, the rail that brings pictures for its load, and the plane
// that takes it away. Its screen is "Props/Airfield". Whoever awaits its routines makes its sounds.
class Airfield final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<MovePart_UI> Car;
  Ref<MovePart_UI> Rail;                        // what it moves holds the cards
  Ref<SceneObject> EffectGo;                    // the celebration; hidden
  float CarCome = 0, CameraMove = 0, Flay = 0;  // how fast the land passes in the take-off's phases

  // Scales itself into that area, with truck and rail waiting off its right edge.
  void FitInto(const SceneObject& area, float truckScale);

  // Truck and driver have the same moves. Each replaces the one before.
  Completion Play(std::string_view move, bool loop = false);
  Completion PlayThenIdle(std::string_view move);

  Routine ShowSky();
  Routine DriveIn();
  Routine DriveOut();  // and its load is gone
  Routine RailIn();
  Routine RailOut();  // and the cards that are still on it are gone
  // Each card lies `step` further back than the one before; with a `rise`, two make a row, and the
  // next row stands on it.
  Routine Load(Ref<FreightCard> card, float step, float seconds, float rise = 0);

  void MoveLand() { Land->Speed = CarCome; }
  Routine Board();    // the truck drives into the plane, which starts to roll
  Routine TakeOff();  // after `Board`

 private:
  Refs<MovePart_UI> Sky;
  Ref<SkeletonView> Truck, Driver;
  Ref<SceneObject> Body;  // of the truck, with all on it
  Ref<SceneObject> Cargo;
  Ref<EndlessStrip> Land;
  Decoration<SceneObject> Flight;  // the small plane in the sky, which makes way for the large one
  Ref<Animator> PlaneAnim;
};

}  // namespace nimbra
