#include <csignal>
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
#include "desktop/program/Pictures.h"
#include "desktop/program/RecentErrors.h"
#include "desktop/program/Tally.h"
#include "engine/draw/Display.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/media/CameraDevice.h"
#include "engine/media/SoundDevice.h"
#include "engine/ui/Hand.h"
#include "nimbra/app/App.h"
#include "nimbra/app/CourseTypes.h"
#include "nimbra/course/ExitCodes.h"
#include "nimbra/host/HostLink.h"
#include "nimbra/lesson/module/LessonModule.h"

// For the sanitizer: a look for a display loads a library that keeps what it allocates.
extern "C" [[gnu::visibility("default")]] const char* __lsan_default_options() {
  return "print_suppressions=0";
}
extern "C" [[gnu::visibility("default")]] const char* __lsan_default_suppressions() {
  return "leak:libdbus";
}

namespace desktop {
namespace {

using namespace nimbra;

constexpr int64_t kFixedCalendar = 1'772'445'600'000;  // 2 March 2026, 10:00
constexpr int kFramesBeforeTheLoadingScreen = 12;      // each hands one step to the next
constexpr double kSecondsBetweenShots = 5;
constexpr double kSecondsOfStandstill = 30;  // so long a child may only listen
constexpr double kSecondsOfPatience = 300;   // the slowest child takes a good half of that

volatile std::sig_atomic_t interrupted = 0;  // see `BeginUnseen`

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

// What has ended a course that has no exit code; null while it goes on.
const char* Obstacle(const CommandLine& line, const Tally& tally) {
  if (interrupted) return "Interrupted";
  if (line.limit && HasPassed(*line.limit)) return "The time is up";
  const bool standsStill = line.unseen && tally.SecondsOfSilence() > kSecondsOfPatience;
  return standsStill ? "Nothing happens any more" : nullptr;
}

// Until the course has ended, turns out to be empty or meets an obstacle, or the window is closed.
Pictures Play(const CommandLine& line, const StandInHost& host, const Tally& tally,
              const bool& isEmpty) {
  Display display({.kind = line.headless ? Display::Kind::None : Display::Kind::Window,
                   .paced = !line.headless,
                   .hastyFrames = kFramesBeforeTheLoadingScreen,
                   .title = "Nimbra"});
  Pictures pictures(line.shots, line.every.value_or(kSecondsBetweenShots));
  StartApp();
  while (!host.exitCode && !isEmpty && !Obstacle(line, tally) && display.Frame()) {
    pictures.TakeIfDue();
  }
  pictures.TakeOfTheEnd();
  return pictures;
}

// What somebody wants to know whose module has come to no end.
void PrintWhereItStands(const char* obstacle, bool standsStill) {
  const LessonModule* module = LessonModule::Current();
  const std::string where =
      module ? Format("{0} is {1}, after \"{2}\"", module->ModuleName,
                      module->CurrentStep > 1 ? "in its story" : "at its beginning",
                      module->LatestKey())
             : "no module is running";
  std::fprintf(stderr, "%s, and %s.\n", obstacle, where.c_str());
  const std::vector<Answers::Move> moves = OnOffer();
  if (moves.empty() && standsStill)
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

// An interrupt ends the run as it does in a window, so that nothing stays of what is forgotten.
void BeginUnseen(const CommandLine& line, const StandInHost& host) {
  std::signal(SIGINT, [](int) {
    interrupted = 1;
    std::signal(SIGINT, SIG_DFL);
  });
  std::printf(
      "There is no display here, so a simulated child plays \"%s\", and you get pictures of it.\n",
      (line.name.empty() ? host.courseName : line.name).c_str());
  std::fflush(stdout);
}

const char* EndOf(const std::string& exitCode) {
  if (exitCode == ExitCode::Done || exitCode == ExitCode::LeftAtTheEnd) return "Finished";
  return exitCode == ExitCode::LeftEarly ? "Left early" : "Broken off";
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

  const bool isForgotten = line.data.empty();
  StandInHost host({.data = isForgotten ? ScratchFolder() : line.data,
                    .cache = isForgotten ? ScratchFolder() / "cache" : line.cache,
                    .replies = line.replies});
  if (!line.verbose) errors.PrintAndForget();  // the host's own, such as a damaged account
  // All headless runs share one date, so the stars would run out, and nobody can try a game without
  // a ticket.
  if (line.headless || line.open) host.BeginDay();
  if (line.userRecord) host.userRecord = *line.userRecord;
  Service<HostLink>().Connect(&host);
  host.StartCourse(line.startRecord);
  const Tally tally(host);
  if (line.unseen) BeginUnseen(line, host);

  std::optional<Child> child;
  std::optional<Person> person;
  if (line.child) {
    child.emplace(host.microphone, *line.child, line.seed);
  } else {
    person.emplace(host.microphone);
  }
  bool isEmpty = false;
  NothingOpened().Add(&host.microphone, [&] { line.open ? line.open() : void(isEmpty = true); });
  const Pictures pictures = Play(line, host, tally, isEmpty);
  if (isEmpty) {
    throw std::invalid_argument(
        "a course of this type opens nothing by itself; name a place, such as --open playground");
  }
  const char* obstacle = host.exitCode ? nullptr : Obstacle(line, tally);
  if (line.unseen) {
    std::printf("%s: %s.\nPictures: %s\n", obstacle ? obstacle : EndOf(*host.exitCode),
                tally.Summary(line.startRecord).c_str(), pictures.Summary().c_str());
    std::fflush(stdout);
  }
  if (obstacle && !interrupted) {
    PrintWhereItStands(obstacle, tally.SecondsOfSilence() > kSecondsOfStandstill);
  }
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
