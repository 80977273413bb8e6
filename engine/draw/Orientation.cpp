#include "engine/draw/Orientation.h"

namespace engine {

TakeStrip CopyUpright(Orientation stored, Pixels& upright) {
  return
      [stored, size = stored.Turned(upright.size), &upright](std::span<Rgba> strip, int firstRow) {
        const int rows = static_cast<int>(strip.size() / size.x);
        // Column by column: of a picture that lay sideways, each is a piece of a row.
        for (int column = 0; column < size.x; ++column) {
          for (int row = 0; row < rows; ++row) {
            int x = stored.fromRight ? size.x - 1 - column : column;
            int y = stored.fromBelow ? size.y - 1 - firstRow - row : firstRow + row;
            if (stored.sideways) std::swap(x, y);
            upright.At(x, y) = strip[static_cast<size_t>(row) * size.x + column];
          }
        }
      };
}

}  // namespace engine
