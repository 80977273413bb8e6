#pragma once

#include <vector>

#include "nimbra/Engine.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace nimbra {

// Brings a panel from so far away to the middle of its parent, in a fifth of a second.
void SlideIn(SceneObject& panel, Vec2 from);

// The buttons over the mascot's house, and the candy table with the bar that shows how full he is.
class ZibboHomeHUD final : public Component {
 public:
  void Describe(Fields& fields) override;

  void UpdateHUD();                 // shows the buttons of the room that is lit
  void DisplayWaysOut(bool shown);  // the doors of the side rooms, and the exit
  void DisplayDoorButton();
  void HideDoorButton();
  void DisplayExitButton() { ExitButton->SetActive(true); }
  void HideExitButton() { ExitButton->SetActive(false); }
  void DisplaySelectButton();  // for five seconds
  void HideSelectButton() { SelectButton->SetActive(false); }
  void BackToIos();

  void OpenCandyTable();
  void CloseCandyTable();
  void SetCandyText(int index, int num);
  void UpdateHpImage();

 private:
  void OnCreate() override;
  void OnUpdate() override;

  Ref<SceneObject> LivingRoomHUD, CloakRoomHUD, CandyRoomHUD;
  Ref<SceneObject> SelectButton, DoorButton, DoorButton2, ExitButton, BackCandyButton, CandyTable;
  Ref<Image> HpImage;
  Refs<Text> CandyCount;
  float _currentPer = 0;  // what the bar shows
  float _hpPer = 0;
};

}  // namespace nimbra
