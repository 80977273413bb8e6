#include <csignal>
#include <cstdio>
#include <cstdlib>

#include "engine/media/Wav.h"
#include "tools/WriteFile.h"
#include "tools/film/Pictures.h"

namespace {

constexpr int kFramesPerSecond = 20;

// The names of the files reach the encoder through its environment, so no letter of them means
// anything to the shell. The index stands in front: the film can be streamed.
// A jump in the film decodes half a second at most.
std::FILE* StartEncoder(const film::Script& script, const std::string& sound,
                        const std::string& out) {
  setenv("SOUND", sound.c_str(), 1);
  setenv("FILM", out.c_str(), 1);
  const std::string command =
      "ffmpeg -v error -y -f rawvideo -pix_fmt bgr0 -r " + std::to_string(kFramesPerSecond) +
      " -s " + std::to_string(script.width) + "x" + std::to_string(script.height) +
      " -i - -i \"file:$SOUND\" -threads 1 -filter_threads 1 -sws_flags fast_bilinear"
      " -c:v libx264 -preset ultrafast -x264opts deblock=1 -crf 26 -g 10 -pix_fmt yuv420p"
      " -colorspace smpte170m"  // what the scaler makes; a large film that does not say is BT.709
      " -c:a aac -aac_coder fast -b:a 48k -movflags +faststart \"file:$FILM\"";
  return popen(command.c_str(), "w");
}

}  // namespace

int main(int count, char** arguments) try {
  if (count != 3 && count != 4) {
    std::fputs("usage: nimbra-film SCRIPT.json OUT.mp4 [MUSIC.wav]\n", stderr);
    return 2;
  }
  const film::Script script = film::Script::Read(arguments[1]);
  const film::Soundtrack sound(script, count == 4 ? arguments[3] : "");
  const std::string wav = std::string(arguments[2]) + ".wav";
  tools::WriteFile(wav, engine::EncodeWav(sound.Samples(), tools::kSampleRate));

  std::signal(SIGPIPE, SIG_IGN);  // an encoder that gives up says why
  std::FILE* encoder = StartEncoder(script, wav, arguments[2]);
  if (!encoder) throw std::runtime_error("can't start ffmpeg");
  film::Pictures pictures(script, sound);
  for (double frame = 0; frame / kFramesPerSecond < script.seconds; ++frame) {
    const std::vector<uint32_t>& pixels = pictures.At(frame / kFramesPerSecond).pixels;
    if (std::fwrite(pixels.data(), sizeof pixels[0], pixels.size(), encoder) != pixels.size())
      break;
  }
  const bool encoded = pclose(encoder) == 0;
  std::filesystem::remove(wav);
  if (!encoded) throw std::runtime_error("ffmpeg has failed");
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "nimbra-film: %s\n", error.what());
  return 1;
}
