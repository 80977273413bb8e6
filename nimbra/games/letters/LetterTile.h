#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/props/Drag_LV.h"

namespace engine {
class Text;
}  // namespace engine

namespace nimbra {

class Pulse;

// A letter that the child may drag, and the ways in which it moves by itself. It takes no press on
// any of them, and takes them again when it is there.
class LetterTile final : public Drag_LV {
 public:
  void Describe(Fields& fields) override;

  Ref<Text> text;  // unless it is set, the first one on the tile
  Decoration<Pulse> Halo;
  int Index = 0;  // for its game

  void FindText();
  void DyeHalo(Color color) const;
  void Turn(Quat rotation);  // all but its letter, which stays upright

  // Out of what held it, to the ground, while it grows. Places are in its parent's space.
  Routine FallTo(Vec3 place, float scale, Ease across, Ease down);
  Routine HopTo(Vec3 place);  // first a little the other way
};

}  // namespace nimbra
