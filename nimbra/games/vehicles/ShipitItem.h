#pragma once

#include "nimbra/Engine.h"

namespace engine {
class CanvasGroup;
}

namespace nimbra {

class CargoCard;

// One slot of the ship-it game's row. Its card flies away, and may leave a star behind.
class ShipitItem final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<CargoCard> Card;

  void SetContent(int word);
  void ShowStar();
  void Shake();  // the card turns red, and takes no taps meanwhile
  void FadeDeal(float share);

 private:
  Routine Shaking();

  Ref<SceneObject> Place, Star, StarEffect;
  Ref<CanvasGroup> Slot;  // what stays when the card has gone
  Color CardRedColor{1, 0.5f, 0.5f, 1};
};

}  // namespace nimbra
