#pragma once

#include <span>
#include <string>

namespace engine {

inline constexpr size_t kWavHeaderSize = 44;

// A 16-bit PCM WAV file. The samples are interleaved by channel; what exceeds -1..1 is cut to it.
std::string EncodeWav(std::span<const float> samples, int rate, int channels = 1);

}  // namespace engine
