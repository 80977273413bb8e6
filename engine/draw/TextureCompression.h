#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/draw/Pixels.h"

namespace engine {

// Whether textures that allow it are kept as DXT1. A service of the stage; the renderer sets it.
struct TextureCompression {
  std::optional<bool> supported;  // unknown while nothing is drawn
};

// Eight bytes for each block of 4 x 4 pixels, row by row. Alpha is lost.
std::vector<uint8_t> EncodeDxt1(const Pixels& pixels);

}  // namespace engine
