/*
 * Deals a puzzle's pieces into a row of cells, times the play and ends it with a glow. Prepare has
 * to come before Deal, which needs a cell for each entry of _randomList. WhileOpen then counts
 * until OnPuzzleDone shows Radiance, and OnCloseRadianceClick hides it again.
 */
#include "nimbra/games/puzzle/TimedPuzzle.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Extends.h"

namespace nimbra {
namespace {

constexpr Vec3 kOffScreen{0, 500, 0};
constexpr float kBoxSeconds = 0.5f;

}  // namespace

void TimedPuzzle::Describe(Fields& fields) {
  fields("Tray", Tray)("CellScale", CellScale)("TimeText", TimeText);
  fields("ThirdStar", ThirdStar)("Box", Optional(Box));
  fields("Radiance", Radiance)("CloseRadianceBtn", CloseRadianceBtn);
  fields.Operation("OnCloseRadianceClick", [this] { OnCloseRadianceClick(); });
}

void TimedPuzzle::Prepare(const std::shared_ptr<Texture>& picture) {
  object->SetActive(true);
  OnCloseRadianceClick();
  FindChild<RawImage>(Radiance, "Picture")->texture = picture;
  const float count = _randomList.size();
  while (GridItemList.size() < count) {
    SceneObject* cell = SceneObject::Make("Cell", Tray);
    // The centres split the tray evenly: four cells lie at -0.375, -0.125, 0.125 and 0.375 of its
    // width. The list's size is read before the new cell joins it, so it is that cell's index.
    cell->SetLocalPosition({Tray->Size().x * ((GridItemList.size() + 0.5f) / count - 0.5f), 0, 0});
    cell->SetLocalScale(CellScale);
    GridItemList.emplace_back(cell);
  }
}

// Play opens with the first piece, and the counter starts anew with each.
Routine TimedPuzzle::Deal() {
  co_await Seconds(1);
  for (size_t i = 0; i < _randomList.size(); ++i) {
    Loosen(_randomList[i], *GridItemList.at(i));
    co_await Seconds(0.1f);
    Launch(_randomList[i], *GridItemList[i], RandomFloat(0.1f, 0.5f));
    OpenPlay();
    elapsed_ = 0;
  }
}

void TimedPuzzle::WhileOpen() {
  elapsed_ += Now().delta;  // a pause costs no star
  seconds_ = static_cast<int>(std::ceil(elapsed_));
  TimeText->SetText(std::to_string(seconds_));
  // As seconds_ is rounded up, a threeUntil_ of 30 keeps the star at 29.0 seconds and drops it at
  // 29.1.
  ThirdStar->SetActive(seconds_ < threeUntil_);
}

void TimedPuzzle::OnPuzzleDone() {
  EffectManager::S().PlayEffect("Puzzle_2", Radiance->Position());
  _module->PlaySound("Puzzle_2");
  if (Box) {
    Tween::MoveLocal(Box, Box->LocalPosition() - kOffScreen, kBoxSeconds).Then(Box, [box = Box] {
      box->SetActive(false);  // the board may shrink later
    });
  }
  // Taps don't close the glow yet: Prepare left the button's raycast off until AllowClosingGlow is
  // called.
  Radiance->SetActive(true);
  Tween::Scale(Radiance, 0.0f, 0.1f).From();
}

void TimedPuzzle::OnCloseRadianceClick() {
  Radiance->SetActive(false);
  CloseRadianceBtn->raycast = false;
}

}  // namespace nimbra
