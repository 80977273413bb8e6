#include <benchmark/benchmark.h>

#include "engine/core/Stage.h"
#include "engine/draw/Display.h"
#include "engine/io/Files.h"
#include "nimbra/Components.h"
#include "nimbra/host/HostLink.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"
#include "tests/stage/nimbra/SampleTeacher.h"
#include "tests/stage/nimbra/ScriptedHost.h"

namespace nimbra {
namespace {

// She waves and says the same line over and over.
void TeacherFrames(benchmark::State& state, Display::Kind kind) {
  ScriptedHost host;
  Stage stage({.printFrom = Severity::Error});
  host.answers["getCachePath"] = ScratchFolder();
  AddComponents();
  Service<HostLink>().Connect(&host);
  CacheSampleBundles();
  const std::string face = CacheSample("teacher/hello/welcome.bytes");
  const std::string voice = CacheSample("teacher/hello/welcome.ogg");
  Teacher& teacher = LoadTeacher(SampleAvatar(), {"greet"});

  Display display({.kind = kind, .paced = false});
  display.Frame();
  for (auto _ : state) {
    if (teacher.TeacherBlendShapes->Turn().Ended()) {
      teacher.TeacherBlendShapes->PlayBlendByUrl(face, voice);
      teacher.PlayAnimation("greet");
    }
    display.Frame();
  }
}

// Budget: 12 ms. "CPU" adds up all of the rasteriser's threads.
BENCHMARK_CAPTURE(TeacherFrames, Drawn, Display::Kind::Offscreen)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();
// A whole lesson may take 37 µs a frame.
BENCHMARK_CAPTURE(TeacherFrames, Undrawn, Display::Kind::None)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace nimbra
