/*
 * Times frames of a stage that plays a looping video, at several sizes of the target texture.
 */
#include <benchmark/benchmark.h>

#include <cstdlib>

#include "engine/core/SceneObject.h"
#include "engine/core/Stage.h"
#include "engine/draw/Texture.h"
#include "engine/io/Files.h"
#include "engine/media/VideoPlayer.h"

namespace engine {
namespace {

// The frame's own thread, for a 720p video into a texture of that height; 0: nobody looks.
void FrameOfAVideo(benchmark::State& state) {
  Stage stage;
  VideoPlayer& player = *SceneObject::Make("Video")->Add<VideoPlayer>();
  player.url = ScratchFolder() / "video.mp4";
  const std::string make =
      "ffmpeg -nostdin -v error -f lavfi -i testsrc2=s=1280x720:r=30:d=3 -preset veryfast ";
  // The test video has 90 pictures, 3 s at 30 a second. Without ffmpeg there is nothing to play,
  // so the benchmark is skipped.
  if (std::system((make + player.url).c_str()) != 0) return state.SkipWithError("No ffmpeg");

  const int height = state.range(0);
  // Multiplying first keeps the shape: 360 * 16 / 9 is 640, while 16 / 9 alone would be 1.
  player.targetTexture = std::make_shared<Texture>(glm::ivec2(height * 16 / 9, height));
  player.loop = true;
  player.Play();
  for (auto _ : state) {
    stage.Frame();
    if (height > 0) benchmark::DoNotOptimize(player.Picture()->Read());
  }
}
BENCHMARK(FrameOfAVideo)
    ->Arg(0)
    ->Arg(360)
    ->Arg(720)
    ->Iterations(270)
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
