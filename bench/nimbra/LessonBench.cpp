#include <benchmark/benchmark.h>

#include <fstream>
#include <map>
#include <sstream>

#include "desktop/host/CourseCatalogue.h"
#include "desktop/host/StandInHost.h"
#include "desktop/players/Child.h"
#include "engine/draw/Display.h"
#include "engine/io/Files.h"
#include "engine/io/Http.h"
#include "engine/io/Json.h"
#include "nimbra/app/App.h"
#include "nimbra/app/CourseTypes.h"
#include "nimbra/challenge/base/UIChallengeBG.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/host/HostLink.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/sequence/LessonManager.h"
#include "nimbra/playground/Places.h"
#include "nimbra/playground/lobby/LobbyGame.h"
#include "nimbra/playground/lobby/LobbyScene.h"
#include "tests/stage/engine/StageTest.h"
#include "tests/stage/nimbra/Samples.h"

namespace nimbra {
namespace {

constexpr char kPlayground[] = "http://samples.test/lessons/playground.json,6";

// The animal lesson with its teaching modules played `rounds` times, as a course's address.
std::string LongLesson(const std::filesystem::path& folder, int rounds) {
  Json lesson = *ParseJson(*ReadFile(InstallFolder() / "samples/lessons/animals.json"));
  Json& modules = lesson["config"]["lessons"];
  const Json teaching(modules.begin() + 1, modules.end() - 1);
  for (int i = 1; i < rounds; ++i)
    modules.insert(modules.end() - 1, teaching.begin(), teaching.end());
  WriteFile(folder / "long.json", WriteJson(lesson));
  MakeFolder(folder / "cache");
  return "http://bench.test/long.json,1;0";
}

// The app in the stand-in host, with a child who knows everything.
struct Run {
  Run(const std::filesystem::path& home, const std::string& course, Display::Kind kind)
      : stage({.fixedCalendar = 0, .printFrom = std::nullopt}),
        host({.data = home, .cache = home / "cache"}),
        server(home),
        child(std::in_place, host.microphone, desktop::ChildKind::Right, 1),
        display({.kind = kind, .paced = false}) {
    RouteToLoopback("bench.test", server.Port());
    Service<HostLink>().Connect(&host);
    host.StartCourse(desktop::StandInHost::RecordFor(course));
    StartApp();
  }

  // False when the course ends first.
  bool ReachTheFirstModule() {
    while (!host.exitCode && !(LessonManager::IsCreated() && LessonManager::S().IsLessonStart))
      display.Frame();
    return !host.exitCode;
  }

  // One of the playground's places, without the child.
  void Enter(void (*open)()) {
    child.reset();
    NothingOpened().Add(&host, open);
    while (Now().time < 10) display.Frame();
  }

  Stage stage;
  desktop::StandInHost host;
  desktop::SampleServer server;
  std::optional<desktop::Child> child;
  Display display;
};

// Budget: 1 s for 15 minutes. The cache is warm.
void LessonReplay(benchmark::State& state) {
  const TemporaryFolder home;
  const std::string course = LongLesson(home.Path(), 2);
  const auto play = [&] {
    Run run(home.Path(), course, Display::Kind::None);
    while (!run.host.exitCode) run.display.Frame();
    if (run.host.exitCode != "-10") state.SkipWithError("the lesson did not reach its end");
    state.counters["minutes"] = Now().time / 60;
  };
  play();
  for (auto _ : state) play();
}
BENCHMARK(LessonReplay)->Unit(benchmark::kMillisecond)->UseRealTime();

// Budget: 2,500 times faster than it lasts, 300 times with videos. The cache is warm.
void SampleReplay(benchmark::State& state, const std::string& name) {
  const TemporaryFolder home;
  const auto play = [&] {
    Run run(home.Path(), desktop::SampleServer::Address("lessons/" + name + ".json,1;0"),
            Display::Kind::None);
    while (!run.host.exitCode) run.display.Frame();
    state.counters["times_faster"] = {Now().time, benchmark::Counter::kIsIterationInvariantRate};
  };
  play();
  for (auto _ : state) play();
}

double MillisecondsOfAFrame(Run& run) {
  const auto start = std::chrono::steady_clock::now();
  run.display.Frame();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start)
      .count();
}

void Report(benchmark::State& state, std::vector<double> times) {
  std::ranges::sort(times);
  state.counters["over_16_ms"] = times.end() - std::ranges::upper_bound(times, 16.0);
  state.counters["p99_ms"] = times[times.size() * 99 / 100];
  state.counters["worst_ms"] = times.back();
}

void TimeFrames(benchmark::State& state, Run& run) {
  std::vector<double> times;
  for (auto _ : state) times.push_back(MillisecondsOfAFrame(run));
  Report(state, std::move(times));
}

// Budget: 16 ms. Every frame of the lesson, drawn in software at 1280 x 720.
void LessonFrames(benchmark::State& state) {
  const TemporaryFolder home;
  Run run(home.Path(), LongLesson(home.Path(), 1), Display::Kind::Offscreen);
  if (!run.ReachTheFirstModule()) return state.SkipWithError("the lesson did not start");

  TimeFrames(state, run);
}
// "CPU" adds up all of the rasteriser's threads.
BENCHMARK(LessonFrames)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Iterations(5400);

// Budget: 16 ms. Most of the weekly challenge, with confetti after every answer.
void ChallengeFrames(benchmark::State& state) {
  const TemporaryFolder home;
  Run run(home.Path(), "http://samples.test/lessons/weekly-challenge.json,3",
          Display::Kind::Offscreen);
  while (!run.host.exitCode && !UIManager::TryGetUI<UIChallengeBG>()) run.display.Frame();
  if (run.host.exitCode) return state.SkipWithError("the challenge did not start");
  TimeFrames(state, run);
}
BENCHMARK(ChallengeFrames)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Iterations(3300);

// Budget: 16 ms. A film with its questions and subtitles, decoding included.
void VideoClassFrames(benchmark::State& state) {
  const TemporaryFolder home;
  Run run(home.Path(), "http://samples.test/lessons/rabbit-film.json,7", Display::Kind::Offscreen);
  for (int frame = 0; frame < 150; ++frame) run.display.Frame();
  if (run.host.exitCode) return state.SkipWithError("the class did not start");
  TimeFrames(state, run);
}
BENCHMARK(VideoClassFrames)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Iterations(1500);

// Budget: 16 ms. The playground's places that show 3D models, while nobody touches them.
void PlaceFrames(benchmark::State& state, void (*open)()) {
  const TemporaryFolder home;
  Run run(home.Path(), kPlayground, Display::Kind::Offscreen);
  run.Enter(open);
  TimeFrames(state, run);
}
void AsFrames(benchmark::internal::Benchmark* frames) {
  frames->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime()->Iterations(300);
}
BENCHMARK_CAPTURE(PlaceFrames, map, [] { OpenPlayground(); })->Apply(AsFrames);
BENCHMARK_CAPTURE(PlaceFrames, wardrobe, [] { OpenWardrobe(); })->Apply(AsFrames);
BENCHMARK_CAPTURE(PlaceFrames, home, OpenMascotHome)->Apply(AsFrames);

double Megabytes(std::string_view key) {
  double kilobytes = 0;
  std::ifstream status("/proc/self/status");
  for (std::string word; status >> word;) {
    if (word == key) status >> kilobytes;
  }
  return kilobytes * 1024 / 1e6;
}

// The most that this process has held since the last call.
double TakePeakMegabytes() {
  const double peak = Megabytes("VmHWM:");
  std::ofstream("/proc/self/clear_refs") << "5";
  return peak;
}

std::vector<std::string> SampleModules() {
  return desktop::CourseCatalogue(InstallFolder() / "samples").Modules();
}

// Up to a minute, drawn. The memory that a row reports includes what earlier rows have left in the
// process; run one alone for its own. With `films` it includes the video library.
void TimeFirstMinute(benchmark::State& state, Run& run, const std::function<bool()>& goesOn) {
  constexpr size_t kMostFrames = 60 * kFramesPerSecond;
  std::vector<double> times;
  for (auto _ : state) {
    while (goesOn() && times.size() < kMostFrames) times.push_back(MillisecondsOfAFrame(run));
    state.SetIterationTime(std::reduce(times.begin(), times.end()) / times.size() / 1000);
  }
  Report(state, std::move(times));
  state.counters["peak_MB"] = TakePeakMegabytes();
  std::ostringstream libraries;
  libraries << std::ifstream("/proc/self/maps").rdbuf();
  state.counters["films"] = libraries.view().find("libavformat") != std::string::npos;
}

void ModuleFrames(benchmark::State& state, const std::string& module) {
  const TemporaryFolder home;
  TakePeakMegabytes();
  Run run(home.Path(), CourseOfOnly(module), Display::Kind::Offscreen);
  if (!run.ReachTheFirstModule()) return state.SkipWithError("the lesson did not start");
  TimeFirstMinute(state, run, [&] { return !run.host.exitCode; });
}

void PlaygroundGameFrames(benchmark::State& state, int index) {
  const TemporaryFolder home;
  TakePeakMegabytes();
  Run run(home.Path(), kPlayground, Display::Kind::Offscreen);
  run.Enter([] { OpenPlayground(); });
  const Ref<LobbyScene> lobby = LobbyScene::Current();
  const Ref<LobbyGame> game =
      lobby ? lobby->EnterGame(lobby->LobbyData.config().games(index)) : nullptr;
  if (!game) {
    return state.SkipWithError("the game did not start");
  }
  run.child.emplace(run.host.microphone, desktop::ChildKind::Right, 1);
  TimeFirstMinute(state, run, [&] { return game != nullptr; });
}

// One of each module, on all samples' content laid over each other. What the teacher says makes no
// sense there, but takes as much memory. A film comes first, to bring in the video library, and the
// fifth module comes again at the end, so that the same screen is compared.
Json LessonOfEveryModule() {
  Json lesson = Json::object();
  std::map<std::string, Json> modules;
  for (const std::string& name : SampleLessons()) {
    const Json sample = ReadSample("lessons/" + name + ".json");
    lesson.update(sample, /*merge_objects=*/true);
    for (const Json& module : Member(sample, "config", "lessons"))
      modules.emplace(TextOf(Member(module, "session_name")), module);
  }
  Json& list = lesson["config"]["lessons"] = Json::array({modules.at("VocabReviewVideos")});
  for (const auto& [name, module] : modules) {
    if (!name.starts_with("PostLesson")) list.push_back(module);
  }
  list.push_back(Json(list[4]));
  list.push_back(modules.at("PostLessonModule"));  // which ends the lesson
  return lesson;
}

// Budget: 10 MB more than after the fifth. It is drawn now and then.
void MemoryAfterEveryModule(benchmark::State& state) {
  constexpr int kFramesBetweenPictures = 5 * kFramesPerSecond;
  const TemporaryFolder home;
  const Json all = LessonOfEveryModule();
  WriteFile(home.Path() / "all.json", WriteJson(all));
  Run run(home.Path(), "http://bench.test/all.json,1;0", Display::Kind::None);
  Json user = ParseJson(run.host.userRecord).value();
  user.update({{"is_reviewed", true}, {"review_data", WriteJson(all["review_data"])}});
  run.host.userRecord = WriteJson(user);
  if (!run.ReachTheFirstModule()) return state.SkipWithError("the lesson did not start");

  std::vector<double> before;  // each module
  for (auto _ : state) {
    for (Ref<LessonModule> module; !run.host.exitCode; run.display.Frame()) {
      if (Now().frame % kFramesBetweenPictures == 0) TakePicture();
      LessonModule* running = LessonModule::Current();
      if (!running || running == module) continue;
      module = running;
      TakePicture();  // which lets go of what the last one showed
      before.push_back(Megabytes("VmRSS:"));
    }
  }
  state.counters["modules"] = before.size();
  state.counters["minutes"] = Now().time / 60;
  state.counters["fifth_MB"] = before.at(5);
  state.counters["last_MB"] = before.back();
}
BENCHMARK(MemoryAfterEveryModule)->Unit(benchmark::kSecond)->UseRealTime()->Iterations(1);

void AsOneRow(benchmark::internal::Benchmark* row) {
  row->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1);
}

[[maybe_unused]] const bool kSamplesAreListed = [] {
  for (const std::string& name : SampleLessons()) {
    benchmark::RegisterBenchmark(("SampleReplay/" + name).c_str(), SampleReplay, name)
        ->Unit(benchmark::kMillisecond)
        ->UseRealTime();
  }
  for (const std::string& module : SampleModules()) {
    benchmark::RegisterBenchmark(("ModuleFrames/" + module).c_str(), ModuleFrames, module)
        ->Apply(AsOneRow);
  }
  const Json playground = ReadSample("lessons/playground.json");
  for (int index = 0; const Json& game : Member(playground, "config", "lessons")) {
    const std::string name = "PlaygroundGameFrames/" + TextOf(Member(game, "session_name"));
    benchmark::RegisterBenchmark(name.c_str(), PlaygroundGameFrames, index++)->Apply(AsOneRow);
  }
  return true;
}();

}  // namespace
}  // namespace nimbra
