/*
 * Checks what the host is told when a course ends, loads or fails, and how the manager chooses
 * skins, gathers teachers and corrects scores. The manager is a singleton and the stage's host
 * lists the calls it gets; PlayOn() lets two seconds pass and takes that list away, so the next
 * step sees only its own calls. A small scene with a one-second download takes the place of a real
 * course.
 */
#include <gmock/gmock.h>

#include "engine/io/Json.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/course/NeedDownloadScene.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/RPCMessage.pb.h"
#include "nimbra/schema/assetbundle.pb.h"
#include "nimbra/schema/data.pb.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;

struct Lecturing : NeedDownloadScene<Lecturing> {
  Lecturing() : NeedDownloadScene("Null", CourseKind::Lesson) {}
  Routine Download() override {
    co_await Seconds(1);
    // Looked up only after the second has passed, so a test can still set it once LoadScene() has
    // returned the scene.
    if (atTheEnd) atTheEnd();
  }
  std::function<void()> atTheEnd;
};

class ApplicationManagerTest : public SystemTest {
 protected:
  std::vector<HostCall> PlayOn() {
    Play(2);
    return std::exchange(host.calls, {});
  }
  static HostCall Exit(const char* code) { return {"NimbraToNative", {code}}; }

  const HostCall exitCourse{"ExitCourse"};
  ApplicationManager& app = ApplicationManager::S();
};

TEST_F(ApplicationManagerTest, ALessonEndsWithItsCodeAndTellsOfTheNextCourse) {
  // The back button gives "-10" with or without `force`; otherwise `force` turns "0" into "-6".
  // The host hears of a next course only if there is one: "Close" for a forced end, "Next" for the
  // others.
  const struct {
    bool haveNext, force, byBackButton;
    const char *code, *event;
  } cases[] = {{false, false, false, "0", nullptr}, {false, true, false, "-6", nullptr},
               {true, false, false, "0", "Next"},   {true, true, false, "-6", "Close"},
               {false, true, true, "-10", nullptr}, {true, false, true, "-10", "Next"}};
  for (const auto& [haveNext, force, byBackButton, code, event] : cases) {
    auto record = std::make_shared<Proto::StartCourseData>();
    record->set_havenext(haveNext);
    app.CourseURL = record;
    byBackButton ? app.ExitLesson2("Bye", force) : app.ExitLesson("Bye", force);

    std::vector<HostCall> calls = PlayOn();
    // The news of the next course must come first; it is taken off so that the rest can be
    // compared in the same way for all cases.
    if (event) {
      EXPECT_EQ(calls.at(0).Text(0), "nimbra_next_course");
      EXPECT_EQ(ParseJson(calls.at(0).Text(1)), Json({{"current_module", "Bye"}, {"type", event}}));
      calls.erase(calls.begin());
    }
    EXPECT_THAT(calls, ElementsAre(exitCourse, Exit(code)));
  }
}

// An exit has to get through at time scale 0, or a paused course could not be left. The second
// request comes before the code is sent: ExitCourse is called again, but one code goes out, the
// later one, and an empty code is sent as "0".
TEST_F(ApplicationManagerTest, TheHostGetsTheLastCodeOnceEvenWhilePaused) {
  SetTimeScale(0);
  ApplicationManager::ExitNimbra("first");
  ASSERT_TRUE(PlayUntil([this] { return host.Count("ExitCourse") == 1; }));
  ApplicationManager::ExitNimbra("");
  EXPECT_THAT(PlayOn(), ElementsAre(exitCourse, exitCourse, Exit("0")));
  EXPECT_TRUE(UIManager::S().UIMasked->IsActive());
}

// Finished and AllFinished both reach the host as 2, and Break as 1.
TEST_F(ApplicationManagerTest, TheHostKnowsOneWayToFinish) {
  for (RetryType how : {RetryType::Finished, RetryType::Break, RetryType::AllFinished}) {
    app.CourseEnd(how);
  }
  EXPECT_THAT(host.calls, ElementsAre(HostCall{"CourseEnd", {2}}, HostCall{"CourseEnd", {1}},
                                      HostCall{"CourseEnd", {2}}));
}

TEST_F(ApplicationManagerTest, ADownloadEndsInACourseOrInAnExitCode) {
  int ended = 0;
  app.loadingEnded.Add(this, [&] { ++ended; });
  UIManager::S().ShowTransCam();
  app.LoadScene<Lecturing>();
  EXPECT_THAT(PlayOn(), ElementsAre(HostCall{"DoneLoad"}));
  EXPECT_TRUE(app.IsLessonScence() && !app.IsVideoScence());
  EXPECT_FALSE(UIManager::S().UIMasked->IsActive() || UIManager::S().TransCamera->IsActive());

  // The exit is asked for while the scene is still downloading, so no DoneLoad may follow.
  app.LoadScene<Lecturing>()->atTheEnd = [] { ApplicationManager::ExitNimbra("-4"); };
  EXPECT_THAT(PlayOn(), ElementsAre(exitCourse, Exit("-4")));
  // An exception that leaves the download becomes the code "-3" instead of ending the program.
  app.LoadScene<Lecturing>()->atTheEnd = [] { throw std::runtime_error("unforeseen"); };
  EXPECT_THAT(PlayOn(), ElementsAre(exitCourse, Exit("-3")));
  // Of three loads only the first led into a course, so the two exits must not have raised the
  // event.
  EXPECT_EQ(ended, 1);
  EXPECT_FALSE(Lecturing::Current());
}

TEST_F(ApplicationManagerTest, EachTeacherWearsHerOwnSkin) {
  // No skins have been loaded yet: the answer is null and an error is logged, the first of the two
  // checked at the end.
  EXPECT_FALSE(app.WearSkinByTeacher(AITeacher::Marpo));
  // This piece continues an object that the species name has opened, and closes it. The order and
  // the double "Hoodie" matter: Marpo gets the first entry, Corvan the last one named "Hoodie",
  // and Tessily "HoodieW".
  const std::string skins = R"("skinConfigs": [{"id": "first"}, {"id": "early", "name": "Hoodie"},
      {"id": "w", "name": "HoodieW"}, {"id": "late", "name": "Hoodie"}]})";
  app.SkinConfigs = std::make_shared<Assetbundle::KestovoSkinConfig>(
      JsonTool::Parser<Assetbundle::KestovoSkinConfig>(
          R"({"ai_teachers": [{"species_name": "Zibbo"}, {"species_name": "Corvan",)" + skins +
          R"(, {"species_name": "Tessily",)" + skins + R"(, {"species_name": "Marpo",)" + skins +
          "]}"));
  const auto worn = [&](AITeacher teacher) { return app.WearSkinByTeacher(teacher)->skin_id(); };
  EXPECT_EQ(worn(AITeacher::Marpo), "first");
  EXPECT_EQ(worn(AITeacher::Corvan), "late");
  EXPECT_EQ(worn(AITeacher::Tessily), "w");
  app.BusinessType = BUSSINESSTYPE::TUVANE;
  // With this business type Tessily wears the plain "Hoodie" as well, again the last of that name.
  EXPECT_EQ(worn(AITeacher::Tessily), "late");
  EXPECT_FALSE(app.WearSkinByTeacher(AITeacher::Zibbo));
  EXPECT_THAT(errors, ElementsAre("Nofound skin of Marpo", "Nofound skin of Zibbo"));
}

TEST_F(ApplicationManagerTest, TheTeachersAreAskedForTogetherAndAFailedOneIsLeftOut) {
  const RoutineHandle refresh = app.RefreshTeacher();
  // All four requests are out before any is answered.
  ASSERT_EQ(host.calls.size(), 4u);
  // The answers come out of order and the first request fails. The refresh must go on waiting for
  // request 2, neither stopping at the failure nor counting on the order.
  for (int i : {3, 0, 1}) host.Respond(host.calls[i], R"({"data": {"active": 2}})", i != 0);
  Frames(5);
  EXPECT_TRUE(refresh.Running());
  host.Respond(host.calls[2], "{}");
  Frames();
  EXPECT_FALSE(refresh.Running() || app.Teachers.contains("Zibbo"));
  EXPECT_EQ(app.Teachers.at("Marpo")->active(), 2);
}

// One level is worth 0.1: a score of 0.5 becomes 0.4 at level -1 and 0.6 at level 1. A score of
// -11 is lifted to 0, the bottom of the range.
TEST_F(ApplicationManagerTest, AReportedScoreUndoesTheDifficultyWithinItsRange) {
  const std::tuple<int, float, float> cases[] = {
      {0, -11, 0}, {0, 0.5f, 0.5f}, {-1, 0.5f, 0.4f}, {1, 0.5f, 0.6f}, {1, 0.9f, 1}};
  for (const auto& [level, score, reported] : cases) {
    Const::S().EVAL_LV_PLAYERPRF = level;
    EXPECT_FLOAT_EQ(ApplicationManager::RevertEvalSocre(score), reported);
  }
}

}  // namespace
}  // namespace nimbra
