#pragma once

#include <span>
#include <string>
#include <string_view>

namespace engine {

inline constexpr size_t kWavHeaderSize = 44;

// What the file of a sound in which somebody speaks names as its genre.
inline constexpr std::string_view kSpeechGenre = "Speech";

// A 16-bit PCM WAV file. The samples are interleaved by channel; what exceeds -1..1 is cut to it.
std::string EncodeWav(std::span<const float> samples, int rate, int channels = 1,
                      std::string_view genre = "");

}  // namespace engine
