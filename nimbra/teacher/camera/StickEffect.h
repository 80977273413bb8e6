#pragma once

#include <string>

#include "nimbra/teacher/camera/StickerManager.h"

namespace nimbra::StickEffect {

// The teacher puts one sticker on the child's face, in place of all others.
inline void AddStickerEffect(const std::string& name,
                             float displayTime = StickerManager::kUntilHidden) {
  StickerManager::S().HideAll();
  StickerManager::S().ShowSticker(name, displayTime);
}

}  // namespace nimbra::StickEffect
