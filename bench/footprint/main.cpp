// Runs the program `nimbra` with a warm cache and watches it from outside: how soon a picture moves
// on the screen, and the most memory that it ever holds. It needs an empty screen:
//
//   xvfb-run -s '-screen 0 1280x720x24' footprint [LESSON [SECONDS]]
//
// LESSON is a sample, "animals" unless said. In the window it plays in real time, to its end or for
// SECONDS.

#include <fcntl.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <thread>

#include "engine/core/Stage.h"
#include "engine/io/Files.h"
#include "tests/stage/engine/StageTest.h"

// Last: its macros take common names.
#include <X11/Xlib.h>
#include <X11/Xutil.h>

namespace {

using namespace std::chrono_literals;
using Arguments = std::vector<std::string>;
using WallClock = std::chrono::steady_clock;

constexpr int kStarts = 7;

class Program {
 public:
  Program(Arguments arguments, const Arguments& more) {
    arguments.insert(arguments.begin(), engine::InstallFolder() / "bin/nimbra");
    arguments.insert(arguments.end(), more.begin(), more.end());
    std::vector<char*> list;
    for (std::string& argument : arguments) list.push_back(argument.data());
    list.push_back(nullptr);

    posix_spawn_file_actions_t quiet;
    posix_spawn_file_actions_init(&quiet);
    for (int output : {STDOUT_FILENO, STDERR_FILENO}) {
      posix_spawn_file_actions_addopen(&quiet, output, "/dev/null", O_WRONLY, 0);
    }
    const int error = posix_spawn(&id_, list[0], &quiet, nullptr, list.data(), environ);
    posix_spawn_file_actions_destroy(&quiet);
    if (error) throw std::runtime_error("Can't start " + arguments[0]);
  }

  // Waits for its end, and returns its peak of resident memory in MB.
  double Finish(bool withExitCode) const {
    int status = 0;
    rusage usage{};
    wait4(id_, &status, 0, &usage);
    if (!WIFEXITED(status) || WEXITSTATUS(status) > (withExitCode ? 0 : 1)) {
      throw std::runtime_error("The lesson has failed");
    }
    return usage.ru_maxrss * 1024 / 1e6;
  }

 private:
  pid_t id_ = 0;
};

// A band across the upper screen, where the clouds drift; empty while it has only one colour.
std::vector<uint32_t> Look(Display* screen) {
  const int width = DisplayWidth(screen, 0), height = DisplayHeight(screen, 0);
  XImage* image = XGetImage(screen, DefaultRootWindow(screen), 0, height / 10, width, height / 10,
                            AllPlanes, ZPixmap);
  const auto* first = reinterpret_cast<const uint32_t*>(image->data);
  std::vector<uint32_t> band(first, first + image->bytes_per_line / 4 * image->height);
  XDestroyImage(image);
  if (std::ranges::adjacent_find(band, std::not_equal_to()) == band.end()) band.clear();
  return band;
}

// From before the program is loaded until a second picture has replaced its first.
double SecondsUntilItMoves(Display* screen, const Arguments& lesson) {
  if (!Look(screen).empty()) throw std::runtime_error("The screen is not empty");
  const auto start = WallClock::now();
  const Program program(lesson, {"--limit", "1.5"});
  for (std::vector<uint32_t> before, now; before.empty() || now == before;) {
    if (WallClock::now() - start > 10s) throw std::runtime_error("Nothing moves");
    std::this_thread::sleep_for(4ms);
    before = std::exchange(now, Look(screen));
  }
  const std::chrono::duration<double> passed = WallClock::now() - start;
  program.Finish(false);
  return passed.count();
}

void Measure(const std::string& name, const char* limit) {
  Display* screen = XOpenDisplay(nullptr);
  if (!screen) throw std::runtime_error("There is no screen: try xvfb-run");
  const engine::TemporaryFolder home;
  const Arguments lesson = {"--home",   home.Path(),
                            "--child",  "right",
                            "--course", "http://samples.test/lessons/" + name + ".json,1"};
  const Arguments withShots = {"--headless", "--shots", home.Path() / "shots"};
  Program(lesson, withShots).Finish(true);  // fills our cache, and the driver's of shaders

  std::printf("peak with --headless --shots  %.1f MB\n", Program(lesson, withShots).Finish(true));
  std::vector<double> times;
  for (int i = 0; i < kStarts; ++i) times.push_back(SecondsUntilItMoves(screen, lesson));
  std::ranges::sort(times);
  std::printf("first moving picture          %.2f s (%.2f to %.2f)\n", times[kStarts / 2],
              times.front(), times.back());
  const Arguments window = limit ? Arguments{"--limit", limit} : Arguments();
  std::printf("peak in a window              %.1f MB\n", Program(lesson, window).Finish(!limit));
  XCloseDisplay(screen);
}

}  // namespace

int main(int count, char** arguments) try {
  Measure(count > 1 ? arguments[1] : "animals", count > 2 ? arguments[2] : nullptr);
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
