#pragma once

#include "engine/core/Component.h"

namespace engine {

// Puts every bone where the present moment has it. Drawing a model and casting a ray do this by
// themselves; whoever else reads the place of an animated bone calls it first.
void SettlePoses();

// Something that moves bones, but only when they are looked at.
class Poser : public Component {
 protected:
  enum class Turn { Clips, Springs };  // the order in which they are applied
  explicit Poser(Turn turn) : turn_(turn) {}

  // Poses that were settled in this frame are out of date.
  static void Unsettle();
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend void SettlePoses();
  virtual void Pose() = 0;

  const Turn turn_;
};

}  // namespace engine
