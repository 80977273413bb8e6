/*
 * Builds a WAV file in memory as one string: the header, the samples as little-endian 16-bit
 * numbers and, if a genre is given, a list of tags that names it.
 */
#include "engine/media/Wav.h"

#include <cmath>
#include <cstdint>

namespace engine {

std::string EncodeWav(std::span<const float> samples, int rate, int channels,
                      std::string_view genre) {
  constexpr int kSampleSize = 2;
  constexpr int kPcm = 1;
  const size_t dataSize = samples.size() * kSampleSize;
  // "Speech" has 6 letters, so this gives (6 + 2) / 2 * 2 = 8 bytes, and the whole list takes 20 +
  // 8 = 28.
  const size_t genreSize = (genre.size() + 2) / 2 * 2;  // with its end, and even
  const size_t tagsSize = genre.empty() ? 0 : 20 + genreSize;

  std::string file;
  file.reserve(kWavHeaderSize + dataSize);
  const auto put = [&file](size_t value, int size) {
    for (int i = 0; i < size; ++i) file += static_cast<char>(value >> (8 * i));
  };
  file += "RIFF";
  // Counts what follows this field, so the first 8 bytes are left out, but the tags at the end are
  // in.
  put(kWavHeaderSize - 8 + dataSize + tagsSize, 4);
  file += "WAVEfmt ";
  put(16, 4);
  put(kPcm, 2);
  put(channels, 2);
  put(rate, 4);
  put(rate * channels * kSampleSize, 4);
  put(channels * kSampleSize, 2);
  put(8 * kSampleSize, 2);
  file += "data";
  put(dataSize, 4);
  file.resize(kWavHeaderSize + dataSize);
  for (char* at = &file[kWavHeaderSize]; const float sample : samples) {
    const auto value = static_cast<int16_t>(std::fmin(std::fmax(sample, -1.0f), 1.0f) * 32767);
    *at++ = static_cast<char>(value);
    *at++ = static_cast<char>(value >> 8);
  }
  if (tagsSize == 0) return file;
  file += "LIST";
  put(tagsSize - 8, 4);
  file += "INFOIGNR";
  put(genreSize, 4);
  file += genre;
  // The zeros that this adds end the name and fill it up to its even size.
  file.resize(kWavHeaderSize + dataSize + tagsSize);
  return file;
}

}  // namespace engine
