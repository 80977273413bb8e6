#include <cstdio>
#include <optional>
#include <stdexcept>
#include <string>

#include "desktop/host/OpenService.h"
#include "desktop/host/StandInHost.h"
#include "desktop/host/Trace.h"
#include "desktop/players/Child.h"
#include "desktop/players/Person.h"
#include "desktop/program/CommandLine.h"
#include "desktop/program/RecentErrors.h"
#include "engine/draw/Display.h"
#include "engine/io/Format.h"
#include "engine/media/CameraDevice.h"
#include "engine/media/SoundDevice.h"
#include "engine/ui/Hand.h"
#include "nimbra/app/App.h"
#include "nimbra/app/CourseTypes.h"
#include "nimbra/host/HostLink.h"
#include "nimbra/lesson/module/LessonModule.h"

namespace desktop {
namespace {

using namespace nimbra;

constexpr int64_t kFixedCalendar = 1'772'445'600'000;  // 2 March 2026, 10:00
constexpr int kFramesBeforeTheLoadingScreen = 12;      // each hands one step to the next
constexpr double kSecondsBetweenShots = 5;

// Without a window every run has the same date, so that it can be repeated. Only a course with a
// scheduled start needs today's.
int64_t HeadlessCalendar(const std::string& startRecord) {
  using namespace std::chrono;
  const Json record = ParseJson(startRecord).value_or(Json());
  if (Int64Of(Member(record, "courseStartTime")) <= 0) return kFixedCalendar;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

StageOptions OptionsFor(const CommandLine& line) {
  StageOptions options{.home = line.data,
                       .screen = line.size,
                       .seed = line.seed,
                       .audible = !line.headless,
                       .printFrom = line.verbose ? std::optional(Severity::Info) : std::nullopt};
  if (line.headless) options.fixedCalendar = HeadlessCalendar(line.startRecord);
  return options;
}

bool HasPassed(double seconds) { return Now().realTime + kFrameSeconds / 2 >= seconds; }

// Until the course has ended or turns out to be empty, its time is up or the window is closed.
void Play(const CommandLine& line, const StandInHost& host, const bool& isEmpty) {
  Display display({.kind = line.headless ? Display::Kind::None : Display::Kind::Window,
                   .paced = !line.headless,
                   .hastyFrames = kFramesBeforeTheLoadingScreen,
                   .title = "Nimbra"});
  StartApp();
  const double every = line.every.value_or(kSecondsBetweenShots);
  double nextShot = every;
  while (!host.exitCode && !isEmpty && !(line.limit && HasPassed(*line.limit)) && display.Frame()) {
    if (line.shots.empty() || !HasPassed(nextShot)) continue;
    const std::filesystem::path file = line.shots / Format("{0:0000.00}.png", Now().realTime);
    if (!SavePicture(file)) throw std::runtime_error("can't make the picture " + file.string());
    nextShot += every;
  }
}

// What somebody wants to know whose module has come to no end.
void PrintWhereItStands() {
  const LessonModule* module = LessonModule::Current();
  const std::string where =
      module ? Format("{0} is {1}, after \"{2}\"", module->ModuleName,
                      module->CurrentStep > 1 ? "in its story" : "at its beginning",
                      module->LatestKey())
             : "no module is running";
  std::fprintf(stderr, "The time is up, and %s.\n", where.c_str());
  const std::vector<Answers::Move> moves = OnOffer();
  if (moves.empty())
    std::fputs("  nothing is on offer: what waits for touches lists them, see Answers.h\n", stderr);
  for (const Answers::Move& move : moves) {
    if (!move.object) continue;
    const char* kind = move.onto ? "drag" : move.stroke.empty() ? "tap" : "stroke";
    const std::string onto = move.onto ? " onto " + move.onto->name : "";
    std::fprintf(
        stderr, "  on offer: %s %s%s%s%s\n", kind, move.object->name.c_str(), onto.c_str(),
        move.right ? "" : ", which is wrong",
        ReachablePoint(*move.object)
            ? ""
            : ", but no finger reaches it: it is covered, or no graphic there takes presses");
  }
}

std::optional<std::string> RunCourse(const CommandLine& line) {
  Stage stage(OptionsFor(line));
  RecentErrors errors;
  std::optional<Trace> trace;
  if (!line.trace.empty()) trace.emplace(line.trace);
  if (!line.headless && !OpenSoundDevice()) {
    std::fputs("nimbra: there is no sound device, so the course plays in silence\n", stderr);
  }
  if (line.camera) Service<CameraDevice>().source = *line.camera;

  StandInHost host({.data = line.data, .cache = line.cache, .replies = line.replies});
  if (!line.verbose) errors.PrintAndForget();  // the host's own, such as a damaged account
  // All headless runs share one date, so the stars would run out, and nobody can try a game without
  // a ticket.
  if (line.headless || line.open) host.BeginDay();
  if (line.userRecord) host.userRecord = *line.userRecord;
  Service<HostLink>().Connect(&host);
  host.StartCourse(line.startRecord);

  std::optional<Child> child;
  std::optional<Person> person;
  if (line.child) {
    child.emplace(host.microphone, *line.child, line.seed);
  } else {
    person.emplace(host.microphone);
  }
  bool isEmpty = false;
  NothingOpened().Add(&host.microphone, [&] { line.open ? line.open() : void(isEmpty = true); });
  Play(line, host, isEmpty);
  if (isEmpty) {
    throw std::invalid_argument(
        "a course of this type opens nothing by itself; name a place, such as --open playground");
  }
  if (line.limit && !host.exitCode) PrintWhereItStands();
  if (!line.verbose) {
    errors.PrintPassedOver();
    errors.PrintAndForget();
  }
  if (trace && !trace->IsWhole()) throw std::runtime_error("can't write " + line.trace.string());
  return host.exitCode;
}

void Serve(const CommandLine& line) {
  const OpenService service{.port = *line.serve, .data = line.data, .replies = line.replies};
  service.Run([](const std::string& root) {
    std::printf("serving %s until Ctrl+C\n", root.c_str());
    std::fflush(stdout);
  });
}

}  // namespace
}  // namespace desktop

int main(int count, char** arguments) {
  using namespace desktop;
  try {
    const CommandLine line = CommandLine::Read(std::span(arguments, count).subspan(1));
    if (line.help) return std::fputs(CommandLine::Help().c_str(), stdout) < 0;
    if (line.serve) return Serve(line), 0;
    const std::optional<std::string> code = RunCourse(line);
    std::printf("exit code: %s\n", code.value_or("none").c_str());
    return code ? 0 : 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "nimbra: %s\n", error.what());
    return 2;
  }
}
