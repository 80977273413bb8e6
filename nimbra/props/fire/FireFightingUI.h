#pragma once

#include <string>
#include <vector>

#include "engine/core/Decoration.h"
#include "nimbra/Engine.h"

namespace engine {
class Image;
class SkeletonView;
}  // namespace engine

namespace nimbra {

class AnswerButtons;
class FireEngine;

// A street with a house that burns on every floor, the fire engine, and three buttons for words.
class FireFightingUI final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<FireEngine> Engine;
  Ref<AnswerButtons> ButtonPanel;
  Ref<SceneObject> FireWork;

  void Init();
  Routine StartMove();  // the engine comes; in the first six plays the mascot explains the game
  void SetContent(const std::vector<std::string>& words);
  void ClickButon(int index, bool right);  // shows what has come of a press
  Routine WaterShow();                     // saves the next floor; after the last, the rainbow
  void StopFire();                         // the same, for who doesn't wait for it
  Routine ButtonBack();
  int FloorsOnFire() const { return std::ssize(Floors) - floorIndex; }

 private:
  void PadDeal(Vec2 button);
  void PhoneDeal(Vec2 button);
  void PlaceButtons(Vec2 size, float spacing, float lift);
  Routine ButtonMoveToZibboCar(Ref<SceneObject> button);

  std::string LeadKey = "FireFighting_Lead";
  Ref<SceneObject> ZibboStartPos, ZibboEndPos;
  float ZibboSpeed = 400;
  Decoration<SceneObject> Rule;  // what he explains, shown meanwhile
  Refs<SkeletonView> Floors;     // in the order of saving; a first child shows then
  std::vector<float> rotates;    // of the hose, for each floor
  Ref<Image> RainBow;
  Color ButonImageColor, ButonTextColor;  // of a wrong button

  // What differs between phone and pad.
  Refs<SceneObject> Trees;
  Ref<SceneObject> LeftHouse, RightHouse, phoneScale, _zibboMoveRect;

  int floorIndex = 0;
};

}  // namespace nimbra
