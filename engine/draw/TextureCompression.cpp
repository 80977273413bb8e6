/*
 * Cuts a picture into blocks of 4 x 4 pixels, from the top left, and has stb_dxt encode them one
 * by one.
 */
#include "engine/draw/TextureCompression.h"

#include <array>
#include <cstring>

#define STB_DXT_STATIC
#define STB_DXT_IMPLEMENTATION
#include <stb/stb_dxt.h>

namespace engine {

std::vector<uint8_t> EncodeDxt1(const Pixels& pixels) {
  constexpr int kSide = 4, kBlockBytes = 8;
  std::vector<uint8_t> blocks;
  for (int top = 0; top < pixels.size.y; top += kSide) {
    for (int left = 0; left < pixels.size.x; left += kSide) {
      std::array<Rgba, kSide * kSide> block;
      for (int i = 0; i < std::ssize(block); ++i) {
        // Blocks that reach past the right or bottom edge repeat the last column or row: at width
        // 5 the second block holds column 4 four times.
        block[i] = pixels.At(std::min(left + i % kSide, pixels.size.x - 1),
                             std::min(top + i / kSide, pixels.size.y - 1));
      }
      blocks.resize(blocks.size() + kBlockBytes);
      stb_compress_dxt_block(&blocks.end()[-kBlockBytes], &block[0].r, 0, STB_DXT_HIGHQUAL);
    }
  }
  return blocks;
}

}  // namespace engine
