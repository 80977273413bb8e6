#pragma once

#include <string>

#include "engine/core/Decoration.h"
#include "nimbra/props/DropTarget.h"

namespace engine {
class Text;
}

namespace nimbra {

class Pulse;

// One car of the railway's train: a place for a card, and a plate for its word.
class TrainCar final : public DropTarget {
 public:
  void Describe(Fields& fields) override;

  Ref<SceneObject> Slot;
  Decoration<Pulse> Glow;  // around the slot
  Ref<SceneObject> Plate;
  Ref<Text> WordText;
  Decoration<SceneObject> Effect;  // for the moment when it is loaded

  void Empty();  // no glow, no plate
  void Write(const std::string& word);
  void PopUp(const std::string& word);  // the plate springs out of nothing
};

}  // namespace nimbra
