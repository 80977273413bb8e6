/*
 * Runs a stage under the control of a test, which alone decides when a frame passes. The
 * constructor goes through Restart, which builds the stage and listens to its log. Play,
 * PlayUntil, SecondsUntil and AwaitHand all advance it through Frames. The log and the errors
 * belong to the test, not to the stage, so they go on growing over restarts.
 */
#include "tests/stage/engine/StageTest.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "engine/core/Progress.h"
#include "engine/draw/Display.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Hand.h"

namespace engine {
namespace {

constexpr int64_t kMondayMorning = 1'772'445'600'000;  // 2 March 2026, 10:00
constexpr size_t kLogLinesShownOnFailure = 40;

}  // namespace

TemporaryFolder::TemporaryFolder() {
  std::string pattern = std::filesystem::temp_directory_path() / "nimbra-XXXXXX";
  // mkdtemp writes the folder's real name into the pattern, which is therefore copied only
  // afterwards.
  if (!mkdtemp(pattern.data())) throw std::runtime_error("can't make " + pattern);
  path_ = pattern;
}

TemporaryFolder::~TemporaryFolder() {
  std::error_code ignored;
  // With an error code remove_all reports a failure instead of throwing out of the destructor.
  std::filesystem::remove_all(path_, ignored);
}

StageTest::StageTest() { Restart(DefaultOptions()); }

StageTest::~StageTest() {
  if (!HasFailure()) return;
  // The minimum keeps the unsigned difference from wrapping: 100 lines start at 60, and 10 lines
  // start at 0.
  const size_t first = log.size() - std::min(log.size(), kLogLinesShownOnFailure);
  for (size_t i = first; i < log.size(); ++i) std::printf("log: %.300s\n", log[i].c_str());
}

StageOptions StageTest::DefaultOptions() const {
  return {.home = home.Path(), .fixedCalendar = kMondayMorning, .printFrom = std::nullopt};
}

void StageTest::Restart(const StageOptions& options) {
  // emplace destroys the old stage before it builds the new one, so the two never share the home
  // folder. The listener went with the old stage and has to be added again.
  stage.emplace(options);
  stage->logged.Add(this, [this](Severity severity, std::string_view line) {
    log.emplace_back(line);
    if (severity == Severity::Error && !IsProgress()) errors.emplace_back(line);
  });
}

void StageTest::Frames(int count) {
  for (int i = 0; i < count; ++i) stage->Frame(FrameSeconds());
}

void StageTest::Play(double seconds) { Frames(RoundToInt(seconds * kFramesPerSecond)); }

bool StageTest::PlayUntil(const std::function<bool()>& test, double seconds) {
  // The test is asked before the first frame, so one that already holds costs no time, and once
  // more after the last.
  for (int left = RoundToInt(seconds * kFramesPerSecond); !test(); --left) {
    if (left <= 0) return false;
    Frames();
  }
  return true;
}

double StageTest::SecondsUntil(const std::function<bool()>& test, double seconds) {
  const double start = Now().time;
  EXPECT_TRUE(PlayUntil(test, seconds));
  return Now().time - start;
}

void StageTest::AwaitHand() {
  ASSERT_TRUE(PlayUntil([] { return !Service<Hand>().Busy(); }));
}

SceneObject* StageTest::Screen(const std::string& xml, SceneObject* parent) {
  BuiltIn().Define("Test.xml", xml);
  return Instantiate("Test", parent);
}

void StageTest::Shot(const std::string& name) {
  const char* folder = std::getenv("NIMBRA_SHOTS");
  if (!folder) return;
  const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
  const std::string file = std::string(test.test_suite_name()) + "." + test.name() + "." + name;
  EXPECT_TRUE(SavePicture(std::filesystem::path(folder) / (file + ".png")));
}

void StageTest::Look(const std::string& name) {
  const glm::ivec2 screen = stage->ScreenSize();
  stage->SetScreenSize({1024, 768});
  Shot(name + "-pad");
  // The size is put back before the second shot, and the test goes on with the screen it had.
  stage->SetScreenSize(screen);
  Shot(name);
}

int StageTest::Logged(std::string_view text) const {
  return static_cast<int>(std::count_if(log.begin(), log.end(), [text](const std::string& line) {
    return line.find(text) != line.npos;
  }));
}

}  // namespace engine
