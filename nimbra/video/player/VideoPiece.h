#pragma once

#include "engine/core/Stage.h"
#include "nimbra/props/TouchItem.h"

namespace nimbra {

// What the child drags over a video. It is judged where it is when the app loses its focus, and it
// holds still during a pause.
class VideoPiece : public TouchItem {
 protected:
  VideoPiece() { DropsWhenCutOff = true; }

 private:
  std::optional<Rect> Bounds() const final {
    if (Now().scale != 0) return {};
    const Vec2 here = object->Position();
    return Rect{here, here};
  }
};

}  // namespace nimbra
