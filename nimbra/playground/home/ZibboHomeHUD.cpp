/*
 * Shows and hides the buttons over the house and runs the candy table. Presses arrive through the
 * operations named in Describe; those for the rooms go on to ZibboHomeManager, which holds the
 * lights, the camera and the fullness that this code reads. The fullness bar works in two steps:
 * UpdateHpImage sets a target, and OnUpdate moves the bar towards it frame by frame.
 */
#include "nimbra/playground/home/ZibboHomeHUD.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/course/ExitCodes.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/playground/home/ZibboHomeManager.h"
#include "nimbra/props/ShowSoftly.h"

namespace nimbra {
namespace {

constexpr float kLongScreen = 1.9f;
constexpr float kInset = 256;

ZibboHomeManager& House() { return ZibboHomeManager::S(); }

}  // namespace

void SlideIn(SceneObject& panel, Vec2 from) {
  panel.SetAnchoredPosition(from);
  Tween::MoveAnchored(&panel, Vec2(0), 0.2f);
}

void ZibboHomeHUD::Describe(Fields& fields) {
  fields("LivingRoomHUD", LivingRoomHUD)("CloakRoomHUD", CloakRoomHUD);
  fields("CandyRoomHUD", CandyRoomHUD);
  fields("SelectButton", SelectButton)("DoorButton", DoorButton)("DoorButton2", DoorButton2);
  fields("ExitButton", ExitButton)("BackCandyButton", BackCandyButton)("CandyTable", CandyTable);
  fields("HpImage", HpImage)("CandyCount", CandyCount);
  fields.Operation("GotoLivingRoom", [] { House().GotoLivingRoom(); });
  fields.Operation("GotoLivingRoom2", [] { House().GotoLivingRoom2(); });
  fields.Operation("GotoCloakRoom", [] { House().GotoCloakRoom(); });
  fields.Operation("GotoCandyRoom", [] { House().GotoCandyRoom(); });
  fields.Operation("CloseCandyTable", [this] { CloseCandyTable(); });
  fields.Operation("BackToIos", [this] { BackToIos(); });
}

void ZibboHomeHUD::OnCreate() {
  FitToScreen(this, [this] {
    const Vec2 screen = Stage::Current().ScreenSize();
    // A screen of 2400 by 1080 is wider than 1.9 * 1080 = 2052 and gets the inset on both sides;
    // one of 1920 by 1080 gets none.
    const float inset = screen.x > kLongScreen * screen.y ? kInset : 0;
    for (SceneObject* buttons : Refs<SceneObject>{LivingRoomHUD, CloakRoomHUD, CandyRoomHUD})
      buttons->SetOffsets({inset, 0}, {-inset, 0});
  });
}

// Reads the lights, so it must run after the manager has switched them, as Enter does.
void ZibboHomeHUD::UpdateHUD() {
  LivingRoomHUD->SetActive(House().LivingRoom.light->IsActive());
  CloakRoomHUD->SetActive(House().CloakRoom.light->IsActive());
  CandyRoomHUD->SetActive(House().CandyRoom.light->IsActive());
}

void ZibboHomeHUD::DisplayWaysOut(bool shown) {
  shown ? DisplayDoorButton() : HideDoorButton();
  shown ? DisplayExitButton() : HideExitButton();
}

void ZibboHomeHUD::DisplayDoorButton() {
  for (SceneObject* button : Refs<SceneObject>{DoorButton, DoorButton2}) button->SetActive(true);
}

void ZibboHomeHUD::HideDoorButton() {
  for (SceneObject* button : Refs<SceneObject>{DoorButton, DoorButton2}) button->SetActive(false);
}

void ZibboHomeHUD::DisplaySelectButton() {
  SelectButton->SetActive(true);
  Delay(5, [this] { HideSelectButton(); });
}

void ZibboHomeHUD::BackToIos() { ApplicationManager::ExitNimbra(ExitCode::Done); }

// --- The candy table ---

void ZibboHomeHUD::OpenCandyTable() {
  House().InCandyGame = true;
  // With touches off, the manager's OnUpdate returns at once, so the doors and props behind the
  // table don't react.
  House().CanTouch = false;
  House().MoveCamera({-1.17f, 0.25f, 0.85f});
  CandyTable->SetActive(true);
  SlideIn(*CandyTable, {0, -300});
  BackCandyButton->SetActive(true);
  DisplayWaysOut(false);
}

void ZibboHomeHUD::CloseCandyTable() {
  House().InCandyGame = false;
  House().CanTouch = true;
  House().MoveCamera(House().GetDefaultCandyRoomCamera());
  ShowSoftly(*CandyTable, false);
  BackCandyButton->SetActive(false);
  DisplayWaysOut(true);
}

void ZibboHomeHUD::SetCandyText(int index, int num) {
  CandyCount.at(index)->SetText(std::to_string(num));
}

void ZibboHomeHUD::UpdateHpImage() { _hpPer = House().ZibboHP / 100.0f; }

// The bar slides in from the left, so that its end stays round.
void ZibboHomeHUD::OnUpdate() {
  // The bar only grows: a target at or below what it shows changes nothing.
  if (_currentPer >= _hpPer) return;
  // Halves the gap in each frame. From 0 to 0.5 it goes 0.25, 0.375 and so on; in the ninth frame
  // the gap is under 0.001 and the bar takes the target itself.
  _currentPer = (_currentPer + _hpPer) / 2;
  if (_hpPer - _currentPer < 0.001f) _currentPer = _hpPer;
  HpImage->fillAmount = _currentPer;
  // At 0.25 it lies three quarters of its width to the left; at 1 it is in place.
  HpImage->object->SetLocalPosition({(_currentPer - 1) * HpImage->object->Size().x, 4, 0});
}

}  // namespace nimbra
