#pragma once

#include <istream>
#include <stdexcept>

#include "tools/sound/Instruments.h"

namespace tools {

struct RecipeError : std::runtime_error {
  RecipeError(int line, const std::string& why) : std::runtime_error(why), line(line) {}
  int line;
};

// Plays a recipe, whose language README.md describes. Throws `RecipeError`.
Samples Perform(std::istream& recipe);

}  // namespace tools
