/*
 * Shows the teacher's picture and switches what lies over the game according to a mode. Each
 * `ShowType` replaces all three callbacks and sets every listed part on or off, so nothing is left
 * over from the mode before.
 */
#include "nimbra/playground/lobby/UILobbyTeacher.h"

#include "engine/draw/Dissolve.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/widgets/UIMouseClick.h"

namespace nimbra {

void UILobbyTeacher::InitModel() {
  // The handlers read the members when tapped, so they follow whatever the latest `ShowType` has
  // set.
  OnMouseClick(FindChild<Button>("bt_exit"), {this, [this] { exit_(); }});
  OnMouseClick(FindChild<Button>("bt_retry"), {this, [this] { retry_(); }});
  OnMouseClick(FindChild<Button>("bt_Close"), {this, [this] { close_(); }});
}

void UILobbyTeacher::SetTexture(std::shared_ptr<Texture> teacherTexture) {
  const auto picture = FindChild<RawImage>("UITeacher");
  // The parent is switched, so whatever surrounds the picture disappears with it.
  picture->object->Parent()->SetActive(teacherTexture != nullptr);
  picture->texture = std::move(teacherTexture);
}

void UILobbyTeacher::ShowType(UIShowMode mode, Callback<> exit, Callback<> retry, Callback<> close,
                              int ticket) {
  using enum UIShowMode;
  object->MoveToLast();
  exit_ = std::move(exit);
  retry_ = std::move(retry);
  close_ = std::move(close);

  // `mode >= WIN` relies on the enum's order: it covers `WIN`, `Query` and `OffLine`, but not
  // `NONE` or `Teacher`. A new mode has to be placed accordingly.
  const std::pair<const char*, bool> parts[] = {{"TopLoad", mode >= WIN},
                                                {"WinRoot", mode == WIN},
                                                {"lb_load", mode == Query},
                                                {"Off_load", mode == OffLine},
                                                {"bt_retry", mode == OffLine},
                                                {"bt_Close", mode == WIN || mode == OffLine},
                                                {"Masked", false}};
  // This has to precede the loop: it looks at the old state too, so the screen also dissolves when
  // the overlay goes away.
  if (mode >= WIN || object->Find("TopLoad")->IsActive()) DissolveScreen();
  for (const auto& [name, shown] : parts) object->Find(name)->SetActive(shown);
  if (mode != WIN) return;

  SceneObject* canvas = object->Parent();
  // Raised by half the canvas's height: 540 for a height of 1080.
  EffectManager::S().PlayEffect("LobbyEndEffect", canvas, {0, canvas->Size().y / 2, 0});
  FindChild<Text>("lb_text")->SetText(Format("+{0}", ticket));
}

void UILobbyTeacher::SetHeading(const std::string& text) {
  FindChild<Text>("WinRoot/Heading/Title")->SetText(text);
}

}  // namespace nimbra
