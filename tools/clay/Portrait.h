#pragma once

#include <filesystem>

#include "tools/clay/ClayFigure.h"

namespace tools {

// Writes a square PNG of the figure from the front, as much of it as lies above `floor`.
void WritePortrait(const std::filesystem::path& file, const ClayFigure& figure, float floor);

}  // namespace tools
