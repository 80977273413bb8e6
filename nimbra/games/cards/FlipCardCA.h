#pragma once

#include <array>

#include "nimbra/props/JustClickBase.h"

namespace engine {
class Graphic;
}

namespace nimbra {

class PointingHand;
class TurningCard;
class WordPicture;

// A card of the reveal game. What it hides is decided when it is tapped.
class FlipCardCA final : public JustClickBase {
 public:
  using Tints = std::array<Color, 4>;  // dimmed and normal; the same for the back's own colour

  void Describe(Fields& fields) override;

  Ref<WordPicture> Picture;
  Ref<PointingHand> HandSpine;
  bool FirstClick = true;  // it has not been revealed yet

  void ShowStar();
  Routine TurnToCentre(float seconds);
  Routine SpinBack(float seconds);  // a whole turn, to where it came from
  Routine Nod(float seconds);
  void SetDimness(const Tints& tints, float dimness);
  void ResetRotateState();

 private:
  Ref<TurningCard> Card;
  Ref<SceneObject> Star;
  Ref<Graphic> Pattern;  // on its back
  Refs<Graphic> Whites;  // all else but the picture
  Vec3 home_{0};
};

}  // namespace nimbra
