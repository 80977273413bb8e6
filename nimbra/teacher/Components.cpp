/*
 * Enters the five component types of the teacher's camera folder, among them stickers and the
 * child's own picture, into the given `ComponentTypes`.
 */
#include "nimbra/Components.h"

#include "nimbra/teacher/camera/ForegroundEffectManager.h"
#include "nimbra/teacher/camera/Sticker.h"
#include "nimbra/teacher/camera/StickerManager.h"
#include "nimbra/teacher/camera/UIFrontCamera.h"
#include "nimbra/teacher/camera/UISequenceFrame.h"

namespace nimbra {

void AddTeacherComponents(ComponentTypes& types) {
  types.Add<ForegroundEffect, Sticker, StickerManager, UIFrontCamera, UISequenceFrame>();
}

}  // namespace nimbra
