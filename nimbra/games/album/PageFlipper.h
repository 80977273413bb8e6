#pragma once

#include "nimbra/games/album/BookPro.h"

namespace nimbra {

// Turns a page without a finger: its corner flies over the spine in an arc.
struct PageFlipper {
  // False when the book refuses the turn; then nothing moves, and nobody is told.
  static bool FlipPage(BookPro& book, float time, FlipMode mode, Callback<> onComplete = {});
};

}  // namespace nimbra
