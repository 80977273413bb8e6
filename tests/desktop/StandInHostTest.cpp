/*
 * Ends lessons, buys skins, plays games and starts courses against a simulated host, and checks
 * what it keeps: stars, tickets, skins, visits and cached films. Stars are mostly earned through
 * `Platform()`, as a course does it, and then asked for from a fresh `WebService` on the same
 * folder, so that an answer shows what has reached the files. The last tests look at the film
 * cache and the file server by themselves.
 */
#include <gmock/gmock.h>

#include "engine/io/Files.h"
#include "engine/io/Http.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/dialogs/ContinuePanel.h"
#include "nimbra/schema/data.pb.h"
#include "nimbra/service/DataAPIManager.h"
#include "nimbra/service/NimbraApi.h"
#include "tests/stage/nimbra/CourseTest.h"

namespace desktop {
namespace {

using namespace nimbra;

class StandInHostTest : public CourseTest {
 protected:
  // From a service that has just been started, so that only its file remembers.
  Json Ask(const std::string& api, const std::string& body = {}) {
    // A call that the service does not answer becomes the JSON text "failed", so that tests can
    // compare it like any reply.
    WebService service(home.Path() / "service.json", home.Path(), home.Path() / "replies");
    return ParseJson(service.Answer(api, body).value_or("\"failed\"")).value();
  }
  // Reports the stars and an ending but stays in the course. `FinishLesson` leaves it as well, and
  // this decides whether the next stars count anew.
  void End(int stars, int how = 2) {
    UserDataManager::S().SendTotalStar(stars);
    Platform().CourseEnd(how);
    Frames();
  }
  void FinishLesson(int stars, int how = 2) {
    End(stars, how);
    Platform().ExitCourse();
  }
  int Stars() { return IntOf(Member(Ask("nimbra/user/get_ticket"), "data", "star_num"), -1); }
};

TEST_F(StandInHostTest, AFinishedLessonsStarsAreKeptUpToTheDaysLimit) {
  std::vector<int> earned;
  Platform().OnLessonRecordUploaded.Add(
      this, [&](const Proto::RecordLessonArgs& record) { earned.push_back(record.earned_star()); });
  FinishLesson(9, 1);
  FinishLesson(490);
  FinishLesson(30);
  stage->Frame(24 * 3600);
  FinishLesson(7);
  // The 9 stars that ended with 1 bring no record. After 490 the day has room for 10 of the 30, up
  // to 500, and a day later 7 count in full: 490 + 10 + 7 = 507.
  EXPECT_THAT(earned, testing::ElementsAre(490, 10, 7));
  EXPECT_EQ(Stars(), 507);
}

TEST_F(StandInHostTest, AFilmThatIsWatchedAgainBringsItsFurtherStarsOnly) {
  // Within one course only what exceeds the best so far is added: 15, 0, 0 and 3 make 18. Once the
  // course has been left, 15 more count in full, which gives 33.
  for (const int stars : {15, 12, 15, 18}) End(stars);
  EXPECT_EQ(Stars(), 18);
  // A new account has 3 tickets, since its first game leaves 2; the four endings together add one.
  EXPECT_EQ(Ask("nimbra/query_playground_ticket")["playground_ticket"]["num"], 4);
  Platform().ExitCourse();
  FinishLesson(15);
  EXPECT_EQ(Stars(), 33);
}

// Whoever leaves between two modules plays the first of them again.
TEST_F(StandInHostTest, ALessonThatGoesOnBringsAllItsStarsOnce) {
  const std::string lesson = "http://samples.test/lessons/my-ball.json,1";
  PlayCourse(lesson, ChildKind::Right);
  const int all = Stars();
  // Forgets the first run's reports, because `allAreReported` sums up what the host has heard.
  host.calls.clear();
  StartCourse(lesson);
  const auto allAreReported = [&] {
    int stars = 0;
    for (const HostCall& report : host.Heard("RecordNimbraEvent")) {
      if (report.Int(0) == static_cast<int>(E_DATA_TYPE::StarOfModule))
        stars += IntOf(Member(ParseJson(report.Text(1)).value(), "StarNumber"));
    }
    return stars == all;
  };
  // Leaves once all stars have been reported but before the course has ended by itself. Continuing
  // must then add `all` just once more, without counting the reported stars twice.
  ASSERT_TRUE(PlayUntil(allAreReported, 600));
  host.Send("ExitApp", "left");
  EXPECT_EQ(PlayToExit(), "left");

  StartCourse(lesson);
  ASSERT_TRUE(PlayUntil([] { return UIManager::TryGetUI<ContinuePanel>(); }));
  UIManager::TryGetUI<ContinuePanel>()->ContinueLesson();
  PlayToExit();
  EXPECT_EQ(Stars(), 2 * all);
}

TEST_F(StandInHostTest, ASkinIsPaidForOnceAndWornOnlyThen) {
  WriteFile(home.Path() / "skins.json", R"({"ai_teachers": [{"species_name": "Marpo",
      "skinConfigs": [{}, {"cost": 8}, {"cost": 8}]}]})");
  FinishLesson(10);
  // A step is an action, a skin and the expected code, 0 for success. With 10 stars, skin 1 can't
  // be worn before it is bought, and 3 and -1 lie outside 0 to 2. Buying skin 1 leaves 2 stars,
  // buying it again costs nothing, and skin 2 at 8 is then too dear.
  const std::tuple<const char*, int, int> steps[] = {
      {"activate", 1, 1}, {"purchase", 3, 1}, {"purchase", -1, 1}, {"purchase", 1, 0},
      {"purchase", 1, 0}, {"purchase", 2, 1}, {"activate", 1, 0}};
  for (const auto& [action, skin, code] : steps) {
    const Json reply = Ask(std::string("nimbra/skin/") + action + "_skin",
                           WriteJson({{"species_name", "Marpo"}, {"skin_idx", skin}}));
    EXPECT_EQ(reply["code"], code) << action << skin;
  }
  EXPECT_EQ(Stars(), 2);
  EXPECT_EQ(WriteJson(Ask("nimbra/skin/get_skins?species_name=Marpo")["data"]),
            R"({"active":1,"all":[0,1,2],"purchased":[0,1]})");
}

TEST_F(StandInHostTest, TheOlderSkinCallsDressTheMascot) {
  WriteFile(home.Path() / "skins.json",
            R"({"ai_teachers": [{"species_name": "Zibbo", "skinConfigs": [{}, {"cost": 8}]}]})");
  // The older calls name no species; the skin they change is that of "Zibbo".
  const std::string skin = R"({"skin_idx": 1})";
  EXPECT_EQ(Ask("nimbra/purchase_skin", skin), "failed");
  EXPECT_EQ(Ask("nimbra/activate_skin", skin), "failed");
  FinishLesson(10);
  EXPECT_EQ(Ask("nimbra/purchase_skin", skin)["star_num"], 2);
  EXPECT_TRUE(Ask("nimbra/activate_skin", skin).is_array());
  EXPECT_EQ(Ask("nimbra/skin/get_skins?species_name=Zibbo")["data"]["active"], 1);
}

TEST_F(StandInHostTest, TheRarerEndpointsAnswerInTheFormOfTheirMessages) {
  const auto answers = [this](const auto& query) {
    // The request is left at its defaults: what counts is that a reply has been taken over as the
    // query's message within three frames.
    query->SendRequest(DataAPIManager::S(), {});
    Frames(3);
    return query->QueryRespons.has_value();
  };
  using namespace NimbraApi;
  EXPECT_TRUE(answers(Vembo_User_Navi_Review_Res::CreateQuery()));
  EXPECT_TRUE(answers(Vembo_User_Navi_Quiz_Res::CreateQuery()));
  EXPECT_TRUE(answers(vembos_user_navi_quiz_res_v2::CreateQuery()));
  EXPECT_TRUE(answers(playground_new_year_activity_info::CreateQuery()));
  EXPECT_TRUE(answers(playground_new_year_get_award::CreateQuery()));
  EXPECT_TRUE(answers(vembos_user_login::CreateQuery()));
}

TEST_F(StandInHostTest, GamesCostTicketsAndFirstVisitsAreRemembered) {
  // Three games use up the tickets and earn 5 stars each; the fourth is answered too, but with no
  // ticket left it earns none.
  for (const auto& [left, reward] : {std::pair{2, 5}, {1, 5}, {0, 5}, {0, 0}}) {
    const Json reply = Ask("nimbra/playground_end", "{}");
    EXPECT_EQ(reply["playground_ticket"]["num"], left);
    EXPECT_EQ(reply["zibbo_ticket"]["star_delta"], reward);
  }
  Ask("nimbra/playground_misc_event_add", R"({"event_type": "a"})");
  EXPECT_TRUE(Ask("nimbra/playground_misc_event_get?event_type=a")["data"].is_object());
  EXPECT_TRUE(Ask("nimbra/playground_misc_event_get?event_type=b")["data"].is_null());
}

TEST_F(StandInHostTest, FilesReplaceRepliesAndADamagedAccountIsSetAside) {
  WriteFile(home.Path() / "service.json", R"({"stars": "many"})");
  EXPECT_EQ(Stars(), 0);
  // The damaged file keeps its content under another name, while the account starts again from 0.
  EXPECT_EQ(ReadFile(home.Path() / "service.json.damaged"), R"({"stars": "many"})");

  WriteFile(home.Path() / "replies/nimbra/res_mapping.json", "42");
  // The call's path, without its query, names the file below `replies`.
  EXPECT_EQ(Ask("nimbra/res_mapping?app_version=1"), 42);
  EXPECT_EQ(Ask("../service"), "failed");
}

TEST_F(StandInHostTest, AFilmThatWasExportedAgainIsFetchedAnew) {
  const std::filesystem::path films = home.Path() / "samples/videos", cache = home.Path() / "films";
  StandInHost host({.data = home.Path(), .cache = cache, .samples = home.Path() / "samples"});
  // Just the first copy may be used again: the second film is younger than its copy, and the third
  // is older but has 5 bytes where the copy has 4.
  const struct {
    const char *name, *film;
    int minutesLater;  // than the copy in the cache
  } cases[] = {
      {"as-it-was", "film", -1}, {"newer", "film", 1}, {"copied-with-its-time", "films", -1}};
  for (const auto& [name, film, minutesLater] : cases) {
    const std::filesystem::path cached = cache / (std::string("videos___") + name);
    WriteFile(cached, "film");
    WriteFile(films / name, film);
    // Set after both files are written, since writing would renew the time.
    last_write_time(films / name, last_write_time(cached) + std::chrono::minutes(minutesLater));
  }
  WriteFile(cache / "lesson___film", "another's");
  host.StartCourse(StandInHost::RecordFor("http://samples.test/lesson.json,1"));
  EXPECT_THAT(ListFiles(cache), testing::ElementsAre("__VERSION_FILE.version", "lesson___film",
                                                     "videos___as-it-was"));
}

TEST_F(StandInHostTest, TheServerServesItsFolderAndNothingElse) {
  WriteFile(home.Path() / "served/a/b.txt", "0123456789");
  WriteFile(home.Path() / "secret", "secret");
  const SampleServer server(home.Path() / "served");
  const auto fetch = [&](const std::string& path, const char* range = nullptr) {
    HttpRequest request{.url = server.Resolved(SampleServer::Address(path))};
    if (range) request.SetHeader("Range", range);
    const HttpTransfer reply = HttpSend(request);
    EXPECT_TRUE(PlayUntil([&] { return reply.Ended(); }));
    return reply.Succeeded() ? reply.Body() : std::to_string(reply.Status());
  };
  EXPECT_EQ(fetch("a/b.txt?size=2"), "0123456789");
  EXPECT_EQ(fetch("a/b.txt", "bytes=7-"), "789");
  EXPECT_EQ(fetch("a"), "404");
  // %2F is an encoded slash, so the path means the file beside the served folder.
  EXPECT_EQ(fetch("..%2Fsecret"), "404");
}

}  // namespace
}  // namespace desktop
