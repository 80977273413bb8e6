/*
 * Leads the fire scene: the engine drives in, a right answer is loaded onto it from the buttons,
 * and its jet puts out one floor after another. Init must run first, as it collects and places the
 * buttons. The steps of a round are separate calls that the caller puts in order; they share the
 * button panel, the engine and `floorIndex`. When the last floor is saved, all floors cheer and a
 * rainbow fills.
 */
#include "nimbra/props/fire/FireFightingUI.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/props/GameLead.h"
#include "nimbra/props/ShowSoftly.h"
#include "nimbra/props/fire/AnswerButtons.h"
#include "nimbra/props/fire/FireEngine.h"

namespace nimbra {
namespace {

constexpr float kArrived = 50;  // so near its place, the engine stops on it
constexpr float kLeastButtonGap = 50;

void Dye(Button& button, Color image, Color label) {
  button.object->Get<Image>()->color = image;
  button.object->FindBelow<Text>()->color = label;
}

}  // namespace

void FireFightingUI::Describe(Fields& fields) {
  fields("Engine", Engine)("ButtonPanel", ButtonPanel)("FireWork", FireWork)("LeadKey", LeadKey);
  fields("ZibboStartPos", ZibboStartPos)("ZibboEndPos", ZibboEndPos)("ZibboSpeed", ZibboSpeed);
  fields("Rule", Rule)("Floors", Floors)("rotates", rotates)("RainBow", RainBow);
  fields("ButonImageColor", ButonImageColor)("ButonTextColor", ButonTextColor);
  fields("Trees", Trees)("LeftHouse", LeftHouse)("RightHouse", RightHouse);
  fields("phoneScale", phoneScale)("_zibboMoveRect", _zibboMoveRect);
}

void FireFightingUI::Init() {
  // First, since the deals below arrange the buttons that this collects.
  ButtonPanel->Init();
  Refs<SceneObject> scenery{LeftHouse, RightHouse, phoneScale, _zibboMoveRect,
                            ButtonPanel->ButtonStart};
  scenery.insert(scenery.end(), Trees.begin(), Trees.end());
  // The size is taken once, so a deal that runs again scales the first size and not its own
  // result.
  FitToScreen(this, scenery, [this, button = ButtonPanel->At(0).object->Size()] {
    OnPad() ? PadDeal(button) : PhoneDeal(button);
  });
  ButtonPanel->object->SetPosition(ButtonPanel->ButtonStart->Position());
  Engine->MoveTo(ZibboStartPos->LocalPosition());
}

void FireFightingUI::PadDeal(Vec2 button) {
  Shift(_zibboMoveRect, {0, 114, 0});
  Shift(ButtonPanel->ButtonStart, {0, -20, 0});
  const float spacing = ButtonPanel->object->Size().x / 3;
  // At least 50 stay free between neighbours: a panel 900 wide gives a spacing of 300, and a
  // button 400 wide shrinks to 250. Smaller ones keep their size.
  PlaceButtons(button * std::min(1.0f, (spacing - kLeastButtonGap) / button.x), spacing, 111);
}

void FireFightingUI::PhoneDeal(Vec2 button) {
  for (SceneObject* tree : Trees) tree->SetLocalScale(1.5f);
  Shift(LeftHouse, {60, 0, 0});
  Shift(RightHouse, {-70, 0, 0});
  phoneScale->SetLocalScale(1.3f);
  const Vec2 size = 1.2f * button;
  // Four equal gaps: on a width of 1600 with buttons of 400, each gap is 100 and the centres lie
  // 500 apart.
  PlaceButtons(size, size.x + (object->Size().x - 3 * size.x) / 4, 0);
}

// The third stands in the middle.
void FireFightingUI::PlaceButtons(Vec2 size, float spacing, float lift) {
  ButtonPanel->Arrange({{-spacing, lift, 0}, {spacing, lift, 0}, {0, lift, 0}}, size);
}

Routine FireFightingUI::StartMove() {
  const SoundHandle siren = Engine->Play("BGM_xiaofangche", 0.05f);
  Engine->ZibboSpine->Play("run", true);
  const Vec3 end = ZibboEndPos->LocalPosition();
  const float way = Engine->object->LocalPosition().x - end.x;
  // The engine comes from the right, and `left` is what remains. A way of 50 or less skips the
  // loop, and with it the division by `way`.
  for (float left = way; left > kArrived; co_await NextFrame()) {
    left = std::max(0.0f, left - ZibboSpeed * Now().delta);
    Engine->MoveTo(end + Vec3(left, 0, 0));
    // Falls from about 0.1 at the start towards 0.05 at the end.
    siren.SetVolume(0.05f + 0.05f * left / way);
  }
  Engine->MoveTo(end);
  siren.FadeOut(2);

  if (HandBudget{LeadKey, 6, 0}.Spend()) {
    Engine->ZibboSpine->Play("jieshao", true);
    Rule->SetActive(true);
    co_await Engine->Play("BGM_xiaofangche_jieshao", 0.2f);
    ShowSoftly(*Rule, false);
  }
  Engine->ZibboSpine->Play("Idle", true);
}

void FireFightingUI::SetContent(const std::vector<std::string>& words) {
  for (int index = 0; index < ButtonPanel->Count(); ++index) {
    Button& button = ButtonPanel->At(index);
    // Needs a word for each button; with fewer, `at` throws.
    button.object->FindBelow<Text>()->SetText(words.at(index));
    // Takes off the dye of a wrong answer.
    Dye(button, kWhite, kWhite);
  }
}

void FireFightingUI::ClickButon(int index, bool right) {
  Button& button = ButtonPanel->At(index);
  button.object->MoveToLast();
  Engine->ZibboSpine->PlayThenLoop(right ? "zhenfankui" : "fufankui", "Idle");
  if (right) {
    // No other can be pressed while this one is loaded; after a wrong answer the rest stay as they
    // are.
    ButtonPanel->Lock();
    StartRoutine(ButtonMoveToZibboCar(button.object));
  } else {
    button.interactable = false;
    Dye(button, ButonImageColor, ButonTextColor);
  }
}

Routine FireFightingUI::ButtonMoveToZibboCar(Ref<SceneObject> button) {
  co_await Engine->Load(button, 0.2f);
  EffectManager::S().PlayEffect("Puzzle_1", Engine->ZibboWordRect->Position(), 2);
}

Routine FireFightingUI::WaterShow() {
  SkeletonView& floor = *Floors.at(floorIndex);
  Engine->ZibboSpine->PlayThenLoop("zhihui", "Idle2");
  co_await Engine->Aim(rotates.at(floorIndex), 0.5f);
  const SoundHandle splash = Engine->Play("BGM_xiaofangche_penshui", 0.1f);
  co_await Engine->StartWater();
  floor.Play("hit");
  co_await Engine->SweepWater(2);
  co_await floor.Play("over");

  // The cheer begins before the water ends and is awaited after it, so Idle does not cut it off.
  const Completion cheered = floor.Play("happy", true);
  floor.object->Child(0)->SetActive(true);
  splash.FadeOut(0.7f);
  co_await Engine->StopWater();
  Engine->ZibboSpine->PlayThenLoop("over", "Idle");
  co_await cheered;
  floor.Play("Idle", true);
  // Grows only once the floor is saved, so a StopFire before this would begin the same floor
  // again.
  ++floorIndex;
  if (FloorsOnFire() > 0) co_return;

  Engine->ZibboSpine->Play("zhenfankui", true);
  for (SkeletonView* saved : Floors) saved->Play("happy", true);
  RainBow->object->SetActive(true);
  co_await Over(0.5f, [this](float share) { RainBow->fillAmount = share; });
}

void FireFightingUI::StopFire() {
  if (FloorsOnFire() > 0) StartRoutine(WaterShow());
}

Routine FireFightingUI::ButtonBack() {
  StartRoutine(ButtonPanel->SlideOut(0.3f));
  // The slide takes 0.3 seconds, so the buttons are put back only when the panel is away.
  co_await Seconds(0.5f);
  ButtonPanel->Gather();
}

}  // namespace nimbra
