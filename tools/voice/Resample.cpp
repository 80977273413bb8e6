/*
 * Converts between sample rates by weighing the input samples around each new position with a
 * Lanczos-windowed sinc.
 */
#include "tools/voice/Resample.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace tools {
namespace {

double Sinc(double x) {
  return x == 0 ? 1 : std::sin(std::numbers::pi * x) / (std::numbers::pi * x);
}

}  // namespace

// Through a windowed sinc filter.
std::vector<float> Resample(std::span<const float> from, double step) {
  if (step == 1) return {from.begin(), from.end()};
  // Above a step of 1 the filter narrows, or pitches too high for the new rate would fold back as
  // false ones: step 2 gives cutoff 0.5 and reach 16.
  const double cutoff = std::min(1.0, 1 / step);
  const double reach = 8 / cutoff;
  std::vector<float> to(static_cast<size_t>(from.size() / step));
  for (size_t i = 0; i < to.size(); ++i) {
    const double at = i * step;
    const long last = std::min<long>(std::floor(at + reach), std::ssize(from) - 1);
    for (long near = std::max<long>(std::ceil(at - reach), 0); near <= last; ++near) {
      to[i] += from[near] * cutoff * Sinc((near - at) * cutoff) * Sinc((near - at) / reach);
    }
  }
  return to;
}

}  // namespace tools
