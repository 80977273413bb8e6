#include "nimbra/Components.h"

#include "nimbra/teacher/audio/AudioFocusManager.h"
#include "nimbra/teacher/audio/SoundVolume.h"
#include "nimbra/teacher/camera/ForegroundEffectManager.h"
#include "nimbra/teacher/camera/Sticker.h"
#include "nimbra/teacher/camera/StickerManager.h"
#include "nimbra/teacher/camera/UIFrontCamera.h"
#include "nimbra/teacher/camera/UISequenceFrame.h"

namespace nimbra {

void AddTeacherComponents(ComponentTypes& types) {
  types.Add<AudioFocusManager, SoundVolume>();
  types.Add<ForegroundEffect, Sticker, StickerManager, UIFrontCamera, UISequenceFrame>();
}

}  // namespace nimbra
