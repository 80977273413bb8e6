#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// Keeps the camera on its object, which draws the stickers over the UI, in step with the camera of
// the child's picture on the object above.
class StickerLens : public Component {
 private:
  void OnLateUpdate() override;
};

}  // namespace nimbra
