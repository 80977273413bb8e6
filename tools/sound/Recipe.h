#pragma once

#include <istream>
#include <stdexcept>
#include <vector>

#include "tools/sound/Instruments.h"
#include "tools/voice/Recordings.h"

namespace tools {

struct RecipeError : std::runtime_error {
  RecipeError(int line, const std::string& why) : std::runtime_error(why), line(line) {}
  int line;
};

// Plays a recipe, whose language README.md describes. Throws `RecipeError`.
Samples Perform(std::istream& recipe);

// What is said in it, up to the first fault.
std::vector<SpokenLine> LinesOf(std::istream& recipe);

}  // namespace tools
