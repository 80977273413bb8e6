/*
 * Panel of a stopped lesson: it shows an icon, and a press of its button makes `InterruptManager`
 * end the interruption before the panel closes itself.
 */
#include "nimbra/lesson/interrupt/InterruptPanel.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/ui/Button.h"
#include "nimbra/lesson/interrupt/InterruptManager.h"

namespace nimbra {

void InterruptPanel::Describe(Fields& fields) { fields("QuitButton", QuitButton)("Icon", Icon); }

void InterruptPanel::OnOpen() {
  QuitButton->onClick.Add(this, [this] { OnQuitClick(); });
}

void InterruptPanel::ShowQuitBtn() { QuitButton->object->SetActive(true); }

void InterruptPanel::SetIcon(std::shared_ptr<Sprite> sprite) {
  // Tested before the move below, which leaves `sprite` null.
  Icon->SetAlpha(sprite ? 1 : 0);
  Icon->sprite = std::move(sprite);
}

void InterruptPanel::OnQuitClick() {
  InterruptManager::S().ForceQuit();
  Close();
}

}  // namespace nimbra
