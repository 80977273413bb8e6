/*
 * Makes sounds and videos for tests and reads a video's frame number back from its picture. Tone
 * computes its samples in memory, while MakeVideo has ffmpeg write a file through Encode.
 * FrameShownBy undoes the brightness formula in MakeVideo, so the two must change together.
 */
#include "tests/stage/engine/MediaFiles.h"

#include <cstdlib>
#include <numbers>
#include <stdexcept>

#include "engine/draw/Texture.h"
#include "engine/io/Format.h"
#include "engine/media/Wav.h"

namespace engine {

std::string Tone(double seconds, float hertz, int rate) {
  std::vector<float> samples(RoundToInt(seconds * rate));
  for (size_t i = 0; i < samples.size(); ++i) {
    samples[i] = 0.5f * std::sin(2 * std::numbers::pi * hertz * i / rate);
  }
  return EncodeWav(samples, rate);
}

std::string Encode(const std::filesystem::path& file, const std::string& arguments) {
  const std::string command =
      Format("ffmpeg -nostdin -v error -y {0} '{1}'", arguments, file.string());
  if (std::system(command.c_str()) != 0) throw std::runtime_error("Failed: " + command);
  return file;
}

std::string MakeVideo(const std::filesystem::path& file, double seconds, int rate) {
  // Frame 99 has a luma of 20 + 2 * 99 = 218, still below video's white of 235.
  return Encode(file,
                Format("-f lavfi -i 'color=s=64x36:r={1},geq=lum=20+2*N:cb=128:cr=128' "
                       "-f lavfi -i 'aevalsrc=gte(t\\,0.5)*0.5*cos(2*PI*440*t):c=stereo' "
                       "-t {0} -c:v libx264 -qp 1 -g 20 -bf 2 -threads 1 -c:a aac {2}",
                       seconds, rate, file.extension() == ".mp4" ? "-movflags faststart" : ""));
}

int FrameShownBy(const Texture& texture) {
  // Frame 10 has luma 40, which is shown as green 28; that gives 16 + 28 * 219 / 255 = 40.05 and,
  // rounded, 10 again.
  const double brightness = 16 + texture.Read().At(0, 0).g * 219.0 / 255;
  return RoundToInt((brightness - 20) / 2);
}

}  // namespace engine
