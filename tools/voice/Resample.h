#pragma once

#include <span>
#include <vector>

namespace tools {

// Reads `from` at `step` samples for each new one.
std::vector<float> Resample(std::span<const float> from, double step);

}  // namespace tools
