// Sounds and videos made on the spot, whose content tells where in them one is.
#pragma once

#include <filesystem>
#include <string>

namespace engine {

class Texture;

// A WAV file's bytes: a sine at half of full scale.
std::string Tone(double seconds, float hertz = 440, int rate = 8000);

// Has ffmpeg write the file from these arguments; throws when it fails.
std::string Encode(const std::filesystem::path& file, const std::string& arguments);

// 64 x 36, of at most 100 frames, each a little brighter than the one before. It is silent for
// half a second; then a tone sounds. The file's extension chooses its form.
std::string MakeVideo(const std::filesystem::path& file, double seconds, int rate = 25);
int FrameShownBy(const Texture& texture);

}  // namespace engine
