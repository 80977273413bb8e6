#pragma once

#include <filesystem>

#include "tools/clay/ClayFigure.h"

namespace tools {

// Writes a square PNG of the figure from the front, as much of it as lies above `floor`. It is as
// large as fits, or smaller if `side`, in metres, is more than that.
void WritePortrait(const std::filesystem::path& file, const ClayFigure& figure, float floor,
                   float side = 0);

}  // namespace tools
