/*
 * Copies the enabled state, viewport and height of the parent's camera late in the frame, and
 * turns the sticker camera off while the lesson panel is full screen.
 */
#include "nimbra/lesson/hud/StickerLens.h"

#include "engine/draw/Camera.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/lesson/hud/LessonPanel.h"

namespace nimbra {

void StickerLens::OnLateUpdate() {
  const Ref<Camera> stickers = object->Get<Camera>(), child = object->Parent()->Get<Camera>();
  const LessonPanel* hud = UIManager::TryGetUI<LessonPanel>();
  stickers->SetEnabled(child->Enabled() && !(hud && hud->IsFullScreen()));
  stickers->viewport = child->viewport;
  stickers->height = child->height;
}

}  // namespace nimbra
