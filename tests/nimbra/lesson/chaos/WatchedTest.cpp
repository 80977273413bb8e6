/*
 * Plays a lesson frame by frame with a simulated child, and fails when it stalls, contradicts
 * itself or reports wrongly to the host. Begin resets the counters and starts the course, Watch
 * and WatchUntil pass each frame to CheckFrame, and Finish plays on to the exit code and then
 * compares the recorded host calls. Log lines feed SignOfLife, which resets the silence that
 * CheckFrame measures. The seed determines the dice and the child, so a failure can be repeated
 * from its number.
 */
#include "tests/nimbra/lesson/chaos/WatchedTest.h"

#include <numeric>

#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/media/VideoPlayer.h"
#include "engine/ui/Hand.h"
#include "nimbra/course/Answers.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/lesson/LessonScene.h"
#include "nimbra/lesson/dialogs/OfflinePanel.h"
#include "nimbra/lesson/dialogs/PausePanel.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/interrupt/InterruptPanel.h"
#include "nimbra/lesson/mascot/LittleMonsterManager.h"
#include "nimbra/lesson/mascot/Mascot.h"
#include "nimbra/lesson/sequence/LessonManager.h"
#include "nimbra/video/player/InteractiveVideo.h"
#include "tests/nimbra/lesson/chaos/Vandal.h"
#include "tests/stage/nimbra/Samples.h"

namespace nimbra {
namespace {

// Longer than any idle help takes, shorter than a story's last resort for a lost answer.
constexpr int kLongestSilence = 50 * kFramesPerSecond;
constexpr int kLongestWaitForTouch = 120 * kFramesPerSecond;  // the silent child has given in
constexpr int kLongestAnswerToTouch = 10 * kFramesPerSecond;  // until somebody speaks again
constexpr int kLongestPause = 300 * kFramesPerSecond;
constexpr int kLongestLesson = 3600 * kFramesPerSecond;
// Beginnings of log lines that prove the lesson is moving. A failed load counts too, since the
// lesson has at least tried to go on.
constexpr const char* kSignsOfLife[] = {
    "Start Module:", "----ParseEvalScore:", "BlendShapeDriver - PlayBlendByUrl",
    "Load blend shape failed", "----SetTeacherAnimoji"};

bool AFilmRuns() {
  const InteractiveVideo* video = World::Current().Find<InteractiveVideo>();
  return video && video->ClassVideoPlayer->IsPlaying();
}

// Something is on offer, or a button on which the child's chance has not fallen yet.
bool AsksForTouch() {
  return !desktop::OnOffer().empty() ||
         std::ranges::any_of(Touchables(), [](const Touchable& thing) {
           return thing.object->Get<WayOn>() != nullptr;
         });
}

bool Is(const HostCall& call, E_DATA_TYPE report) {
  return call.method == "RecordNimbraEvent" && call.Int(0) == static_cast<int>(report);
}

int StarsIn(const HostCall& report) { return ParseJson(report.Text(1))->at("StarNumber"); }

}  // namespace

// With "40,8" the seeds are 40 to 47. With "40" alone the count passed in stays, and text without
// a leading number leaves both defaults.
std::vector<int> Seeds(int count) {
  int first = 0;
  if (const char* wish = std::getenv("NIMBRA_SEEDS")) std::sscanf(wish, "%d,%d", &first, &count);
  std::vector<int> seeds(count);
  std::iota(seeds.begin(), seeds.end(), first);
  return seeds;
}

// Halving the seed gives seeds 0 and 1 the same child, 2 and 3 the next. RestartApp seats that
// child, so childKind must be set before it runs.
WatchedTest::WatchedTest()
    : dice(GetParam()), childKind(kChildren[GetParam() / 2 % kChildren.size()]) {
  RestartApp();
}

void WatchedTest::RestartApp() {
  StageOptions options = DefaultOptions();
  options.seed = GetParam();
  Restart(options);
  Seat(childKind, GetParam());
  // The listener goes on after Restart, because it belongs to the stage that is then current.
  stage->logged.Add(this, [this](Severity, std::string_view line) {
    const auto begins = [line](const char* sign) { return line.starts_with(sign); };
    if (std::ranges::any_of(kSignsOfLife, begins)) SignOfLife();
  });
}

// Shifts the child by one with each round, so that a thing meets another child next time. With 5
// things, seed 7 plays thing 2 in round 1 and takes child 3, wrapped to the number of kinds. The
// count of things must not be zero.
int WatchedTest::TakeTurns(size_t things) {
  const int thing = GetParam() % things, round = GetParam() / things;
  childKind = kChildren[(thing + round) % kChildren.size()];
  Seat(childKind, GetParam());
  return thing;
}

// Ends the longer patience for a touch as well, so the ordinary limit holds again from here.
void WatchedTest::SignOfLife() {
  ++signsOfLife;
  silentFor_ = 0;
  waitsForTouch_ = false;
}

Json WatchedTest::Sample(int number) {
  const std::vector<std::string> names = SampleLessons();
  // Numbers wrap round the list, so with more samples than this constant some would go unplayed by
  // that many seeds.
  EXPECT_LE(names.size(), kSeedsForAllSamples);
  return ReadSample("lessons/" + names[number % names.size()] + ".json");
}

Json WatchedTest::OneModuleTwice(int number) {
  const desktop::CourseCatalogue catalogue(Samples());
  const std::vector<std::string> names = catalogue.Modules();
  EXPECT_LE(names.size(), kSeedsForAllModules);
  const std::string path = "/" + catalogue.PathOfOnly(names[number % names.size()]);
  Json course = ParseJson(catalogue.Answer(path).value()).value();
  Json& modules = course["config"]["lessons"];
  // A closing module ends the lesson.
  if (!TextOf(modules[0]["session_name"]).starts_with("PostLesson")) modules.push_back(modules[0]);
  return course;
}

void WatchedTest::Begin(const Json& course, bool haveLearned, const std::string& type) {
  host.calls.clear();
  begunAt_ = Now().frame;
  pointsBefore_ = Logged("Show interaction: ");
  silentFor_ = pausedFor_ = 0;
  standIn->Learn(course);
  StartCourse(Publish("lesson.json", WriteJson(course)) + "," + type + (haveLearned ? ";1" : ";0"));
}

std::string WatchedTest::Damage(Json& tree, int mostBlows) {
  Vandal vandal(dice, std::bind_front(&WatchedTest::Publish, this));
  std::string harm;
  // Between one and mostBlows blows, where a later one meets the tree as the earlier ones left it.
  for (int left = 1 + Pick(mostBlows); left > 0; --left) harm += vandal.Strike(tree);
  return harm;
}

LessonManager* WatchedTest::Lesson() {
  LessonManager* lesson = LessonScene::Current() ? LessonManager::TryGet() : nullptr;
  return lesson && lesson->IsLessonStart ? lesson : nullptr;
}

void WatchedTest::Note(const std::string& event) {
  log.push_back(Format(">>> frame {0}: {1}", Now().frame, event));
}

void WatchedTest::Watch(int frames) {
  // The test runs before the frame: for 2 it sees 2 and 1, plays two frames, then stops at 0.
  WatchUntil([&frames] { return frames-- <= 0; });
}

// An ASSERT in CheckFrame leaves just that method; Over notices the failure and ends the loop
// here.
void WatchedTest::WatchUntil(const std::function<bool()>& test) {
  while (!Over() && !test()) {
    Frames();
    CheckFrame();
  }
}

void WatchedTest::CheckFrame() {
  const bool paused = Now().scale == 0;
  pausedFor_ = paused ? pausedFor_ + 1 : 0;
  // Silence stands still during a pause, which has its own limit.
  silentFor_ += !paused;
  // A film may run long without a log line, so playing counts as life once a second has passed.
  if (silentFor_ > kFramesPerSecond && AFilmRuns()) silentFor_ = 0;
  // From 40 seconds of silence on, an offer raises the limit from 50 to 120 seconds. The flag
  // outlasts the offer: a touch at 45 seconds that is answered at 52 passes. A touch before 40
  // still leaves ten seconds for the answer.
  if (silentFor_ >= kLongestSilence - kLongestAnswerToTouch && AsksForTouch())
    waitsForTouch_ = true;
  ASSERT_LT(silentFor_, waitsForTouch_ ? kLongestWaitForTouch : kLongestSilence)
      << "it stands still";
  ASSERT_LT(pausedFor_, kLongestPause) << "the child finds no way out of the pause";
  ASSERT_LT(Now().frame - begunAt_, kLongestLesson) << "it goes round in circles";
  const LessonManager* lesson = Lesson();
  if (!lesson) return;

  if (!paused) {
    EXPECT_FALSE(UIManager::TryGetUI<PausePanel>());
    EXPECT_FALSE(UIManager::TryGetUI<OfflinePanel>());
    EXPECT_FALSE(UIManager::TryGetUI<InterruptPanel>());
    EXPECT_FALSE(dynamic_cast<const InterruptState*>(Mascot()->CurrentState()));
  }
  if (RecordManager::S().CurrentState() == RecordManager::State::Idle && !paused) {
    EXPECT_FALSE(LessonPanel::OfLesson()->object->Find("Hud/Listening")->IsActive())
        << "the microphone shows, but nobody listens";
  }
}

std::string WatchedTest::Finish() {
  WatchUntil([] { return false; });
  // Without a failure the loop can have ended only through an exit code, which makes the
  // dereference at the end valid.
  if (HasFailure()) return "none";

  Play(1);
  EXPECT_EQ(host.Count("NimbraToNative"), 1);
  for (SceneObject* root : World::Current().Roots())
    for (const UIPanel* panel : root->FindAllBelow<UIPanel>())
      ADD_FAILURE() << TypeName(typeid(*panel)) << " has outlived the lesson";
  CheckReports();
  return *standIn->exitCode;
}

void WatchedTest::CheckReports() const {
  EXPECT_LE(host.Count("CourseEnd"), 1);
  CheckSessions();
  CheckStars();
}

// The end of the course closes the last one.
void WatchedTest::CheckSessions() const {
  // Starts and ends must alternate, beginning with a start; the last may stay open.
  bool open = false;
  for (const std::string& method : host.Methods({"SessionStart", "SessionEnd"})) {
    open = !open;
    ASSERT_EQ(method, open ? "SessionStart" : "SessionEnd");
  }
  if (const Texts order = host.Methods({"DoneLoad", "SessionStart"}); !order.empty())
    EXPECT_EQ(order.front(), "DoneLoad");
  // A video's points are reported like modules, but are no sessions.
  const int points = Logged("Show interaction: ") - pointsBefore_;
  EXPECT_EQ(host.Count("SessionStart"), std::ssize(StartedModules()) - points);
}

void WatchedTest::CheckStars() const {
  // Stars gather in ofModule until the module's own report, and in ofLesson until the end.
  int ofLesson = 0, ofModule = 0, totals = 0;
  std::string running;
  std::set<std::string> pointsAwarded;
  for (const HostCall& call : host.calls) {
    if (Is(call, E_DATA_TYPE::ModuleStart)) {
      running = ParseJson(call.Text(1))->at("ModuleName");
    } else if (Is(call, E_DATA_TYPE::StarOfPage)) {
      // A film that is wound back asks a point again: each award is reported, the first counts.
      const bool isPoint = running.starts_with("Video") && IsDigit(running.back());
      // A repeated point adds to neither sum.
      if (isPoint && !pointsAwarded.insert(running).second) continue;
      ofLesson += StarsIn(call);
      ofModule += StarsIn(call);
    } else if (Is(call, E_DATA_TYPE::StarOfModule)) {
      const int added = StarsIn(call);
      if (TopsStarsUp(running)) {
        // A topped-up module may report fewer stars than its pages gave, down to a third: after 7,
        // anything from 3 to 7 passes. With 3, the lesson's sum falls by 4.
        EXPECT_TRUE(added <= ofModule && 3 * added >= ofModule) << added << " of " << ofModule;
        ofLesson -= ofModule - added;
      } else {
        EXPECT_EQ(added, ofModule);
      }
      ofModule = 0;
      pointsAwarded.clear();
    } else if (Is(call, E_DATA_TYPE::TotalStar)) {
      EXPECT_EQ(StarsIn(call), ofLesson);
      ++totals;
    }
  }
  // A lesson that was broken off need not report a total or a course end.
  if (standIn->exitCode == ExitCode::Done || standIn->exitCode == ExitCode::LeftAtTheEnd) {
    EXPECT_GT(totals, 0) << "the stars were not reported";
    EXPECT_EQ(host.Count("CourseEnd"), 1);
  }
}

}  // namespace nimbra
