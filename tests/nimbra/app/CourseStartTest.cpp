/*
 * Starts courses through messages of a pretended host and checks which exit code, scene, settings
 * and requests come of it. A start asks for the user record, reads the course's JSON and fetches
 * shared data and the day's data before a scene opens. The manager and the settings outlive a
 * course, so many tests start several in a row and look at what is carried over and what is reset.
 * Where a test has to change the order or the content of answers, it replaces the host's handler
 * for that call.
 */
#include <gmock/gmock.h>

#include "engine/io/Files.h"
#include "engine/io/Http.h"
#include "engine/ui/Input.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/modules/vocabulary/spelling/RepeatPhonemeUtil.h"
#include "nimbra/modules/vocabulary/spelling/RepeatWordUtil.h"
#include "nimbra/schema/assetbundle.pb.h"
#include "nimbra/schema/lecture.pb.h"
#include "tests/nimbra/app/AppTest.h"
#include "tests/stage/engine/WebServer.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class CourseStartTest : public AppTest {
 protected:
  std::vector<std::string> TakeTraffic() {
    std::vector<std::string> traffic;
    // Takes the calls out of the host, so the next start is compared on its own. Requests are
    // listed by their address, other calls by their method.
    for (const HostCall& call : std::exchange(host.calls, {})) {
      traffic.push_back(call.method == "GetRequest" ? call.Text(0) : call.method);
    }
    return traffic;
  }
};

TEST_F(CourseStartTest, SharedDataIsFetchedOnceAndTheDaysDataEveryTime) {
  host.Serve("vembos/user/zibbo_growing_star", R"({"day_remain_star": 17})");
  host.Serve("nimbra/kestovo/config", R"({"video_config": {"tail_video_url": "tail"}})");
  EXPECT_EQ(Start(idle), "none");
  EXPECT_THAT(TakeTraffic(),
              ElementsAre("InitApp", "SendUserInfo", "nimbra/res_mapping?app_version=1.0.0",
                          "nimbra/skin/get_asset", "vembos/user/zibbo_growing_star",
                          "nimbra/kestovo/config"));
  EXPECT_EQ(UserDataManager::S().DayRemainStar, 17);
  EXPECT_EQ(Manager().tail_video_url, "tail");

  host.Serve("vembos/user/zibbo_growing_star", "", false);
  host.Serve("nimbra/kestovo/config", "unreadable");
  EXPECT_EQ(Start(idle), "none");
  // The mapping and the skins are not asked for again. The failed and the unreadable answer must
  // reset the stars and the tail video, not leave the 17 and "tail" of the start before.
  EXPECT_THAT(TakeTraffic(), ElementsAre("SendUserInfo", "vembos/user/zibbo_growing_star",
                                         "nimbra/kestovo/config"));
  EXPECT_EQ(UserDataManager::S().DayRemainStar, 0);
  EXPECT_EQ(Manager().tail_video_url, "");
  EXPECT_TRUE(EnterScene::Current());
}

TEST_F(CourseStartTest, ACourseThatCantBeReadEndsWithItsCode) {
  for (const std::string& course : {
           // In turn: a file that doesn't exist, a page that is no JSON, a list in place of an
           // object, a config that is a number, an address without a type, a scheme that isn't
           // accepted, and empty fields.
           Publish("a.json", "{}") + ".gone,5",
           Publish("b.json", "<html>") + ",5",
           Publish("c.json", "[]") + ",5",
           Publish("d.json", R"({"type": "mix", "config": 1})") + ",5",
           Publish("e.json", "{}"),
           std::string("file:///etc/hostname,5"),
           std::string(",;"),
       }) {
    EXPECT_EQ(Start(course), "-2") << course;
  }
  for (const char* record : {R"({"url": ""})", R"({"url": 5})", "{}", "{", "{[]}"}) {
    EXPECT_EQ(Start(record), "-2") << record;
  }
  // These courses fail before the app asks the host for shared data.
  EXPECT_EQ(host.Count("GetRequest"), 0);
}

TEST_F(CourseStartTest, AStrayTextThatIsNoRecordDisturbsNoCourse) {
  Start(idle);
  OpenWatchedScene();
  for (const char* message : {"StartCourse", "SendUserJsonInfo", "SendUserJsonInfo"}) {
    // An opening bracket alone can't be parsed. The message is dropped, and the running scene is
    // neither paused nor unloaded.
    host.Send(message, "[");
  }
  EXPECT_EQ(PlayToExit(2), "none");
  EXPECT_THAT(told, IsEmpty());
}

TEST_F(CourseStartTest, OnlyTheTypesFiveAndSixStayOnTheEnterScene) {
  for (const std::string type : {"1", "3", "4", "5", "6", "7", "8", "unknown"}) {
    const bool ended = Start(Publish("course.json", "{}") + "," + type) != "none";
    // The other types may end the course or open another scene; the test accepts both.
    EXPECT_EQ(!ended && EnterScene::Current(), type == "5" || type == "6") << type;
  }
}

TEST_F(CourseStartTest, WithoutSkinsTheCourseEndsAndTheNextOneAsksAgain) {
  // The first answer is no JSON at all. The second is, but holds a cost of 2.5 that the skin data
  // can't take. Neither is kept, so the next start asks again and can succeed.
  for (const char* unreadable : {"[", R"({"ai_teachers": [{"skinConfigs": [{"cost": 2.5}]}]})"}) {
    host.Serve("nimbra/skin/get_asset", unreadable);
    EXPECT_EQ(Start(idle), "-7");
  }
  EXPECT_EQ(Logged("Resouces check Error skin:True DataBase False Teachers.Count=0 "), 2);
  host.Serve("nimbra/skin/get_asset", "{}");
  EXPECT_EQ(Start(idle), "none");
}

TEST_F(CourseStartTest, TheCoursesJsonSettlesItsTypeAndItsBusinessLine) {
  using enum BUSSINESSTYPE;
  // The address says type 0, which leaves the choice to the JSON. Names are compared with their
  // case: "video" gives 7, "Video" gives 1. The business line may be a text or a number, an
  // unknown or absent one gives TUVANE, and a byte order mark before the JSON does no harm.
  const std::tuple<const char*, const char*, BUSSINESSTYPE> cases[] = {
      {R"({"type": "video", "business_type": "4"})", "7", KALORI},
      {R"({"type": "Video", "business_type": "9"})", "1", KALORI_read},
      {R"({"business_type": 5})", "0", KALORI_read},
      {R"({"business_type": "55"})", "0", TUVANE},
      {"\xEF\xBB\xBF{}", "0", TUVANE}};
  for (const auto& [json, type, line] : cases) {
    // Clears the address of the case before, so a type left over from it can't pass for the new
    // one.
    Manager().Url = {};
    Start(Publish("course.json", json) + ",0");
    EXPECT_EQ(Manager().Url.Type, type) << json;
    EXPECT_EQ(Manager().BusinessType, line) << json;
  }
}

TEST_F(CourseStartTest, AKindOfCourseThatIsPlayedAsAnotherTypeIsNamedWithItsOwn) {
  // The last column tells how often the log should complain. Only "challenge" with type 8 agrees
  // with its address.
  const std::tuple<const char*, const char*, int> cases[] = {
      {"challenge", "1", 1}, {"video", "3", 1}, {"reading", "7", 1}, {"challenge", "8", 0}};
  for (const auto& [kind, type, complaints] : cases) {
    log.clear();
    Start(Publish("course.json", WriteJson({{"type", kind}})) + "," + type);
    EXPECT_EQ(Logged("its address wants"), complaints) << kind;
  }
}

TEST_F(CourseStartTest, ARequestThatGetsNoAnswerIsSentAgain) {
  WebServer server;
  const WebServer::Reply noNetwork{.hangUp = true}, silence{.delay = 600};
  const struct {
    const char* path;
    WebServer::Reply trouble;
    int lost;
    double seconds;
    // The path's first requests, as many as lost says, meet the trouble and later ones get an
    // answer. With 99 the app gives up first and ends with -2. The start must take at least the
    // given seconds and less than five more.
    const char* code;
  } cases[] = {{"/waking", noNetwork, 2, 5, "none"},
               {"/away", noNetwork, 99, 5, "-2"},
               {"/dead-connection", silence, 1, 8, "none"},
               {"/silent", silence, 99, 36, "-2"}};
  SetHttpPatience(0.002);
  for (const auto& [path, trouble, lost, seconds, code] : cases) {
    SCOPED_TRACE(path);
    // Captures copies, because the server keeps the handler beyond this round of the loop.
    const std::string course = server.On(path, [=](const auto& request) {
      return request.attempt <= lost ? trouble : WebServer::Reply{"{}"};
    });
    const double start = Now().realTime;
    StartCourse(course + ",5");
    // Either the course has ended or the manager has taken over its address, which means that the
    // file was read.
    ASSERT_TRUE(PlayUntil([&] { return standIn->exitCode || Manager().Url.Url == course; }));
    EXPECT_GE(Now().realTime - start, seconds);
    EXPECT_LT(Now().realTime - start, seconds + 5);
    EXPECT_EQ(standIn->exitCode.value_or("none"), code);
  }
}

TEST_F(CourseStartTest, NoConnectionThatDiedUnnoticedEndsTheNextCourse) {
  WebServer server;
  const std::string file = server.On("/file", [](const auto&) {
    return WebServer::Reply{"x", 200, "", 0.05};
  });
  std::vector<HttpTransfer> transfers;
  // Six requests at once leave several connections that the app might use again.
  for (int i = 0; i < 6; ++i) transfers.push_back(HttpGet(file));
  ASSERT_TRUE(PlayUntil([&] { return std::ranges::all_of(transfers, &HttpTransfer::Ended); }));

  int last = 0;
  for (const WebServer::Request& request : server.Heard())
    last = std::max(last, request.connection);
  const std::string course = server.On("/course", [last](const WebServer::Request& request) {
    // Connections as old as those above fall silent, and only a newer one answers. The course can
    // therefore load only if a retry opens a fresh connection, which the count of requests
    // confirms.
    return WebServer::Reply{.body = "{}", .delay = request.connection <= last ? 600.0 : 0};
  });
  SetHttpPatience(0.002);
  StartCourse(course + ",5");
  EXPECT_TRUE(PlayUntil([&] { return Manager().Url.Url == course; }, 15));
  EXPECT_GT(server.Count("/course"), 1);
}

TEST_F(CourseStartTest, OnlyTheStateZeroIsUnlearnedAndNoStateChangesNothing) {
  // The order matters, since a start without a state keeps the value of the one before. "00" is
  // not "0" and counts as learned; the first field behind the first semicolon decides, so ";0;1"
  // is unlearned.
  for (const auto& [state, learned] :
       {std::pair{";00", true}, {"", true}, {",extra;0;1", false}, {"", false}}) {
    Start(idle + state);
    EXPECT_EQ(Manager().HaveLearned, learned) << state;
  }
}

TEST_F(CourseStartTest, ANewerStartOrAnExitEndsAStartThatStillWaits) {
  // The requests stay open, so a start waits until answerAll has them answered.
  host.On("GetRequest", [](const HostCall&) {});
  const auto answerAll = [this] {
    for (const HostCall& call : host.Heard("GetRequest")) standIn->Call(call);
    return PlayToExit(2);
  };
  // With skins and database in place, a start waits for the day's data and not for the shared
  // data.
  Manager().SkinConfigs = std::make_shared<Assetbundle::KestovoSkinConfig>();
  AssetBundleManager::S().DataBase = std::make_shared<Assetbundle::ABMappingFile>();

  Start(idle + ";1");
  Start(idle);
  EXPECT_EQ(answerAll(), "none");
  // Both starts got their answers, but only the newer one went on. The older would have logged its
  // state 1 as learned.
  EXPECT_EQ(Logged("HaveLearned=False"), 1);

  Start(idle + ";1");
  host.Send("ExitApp", "bye");
  Frames();
  EXPECT_EQ(answerAll(), "bye");
  // The start with state 1 was ended by the exit, so its late answers must not apply that state.
  EXPECT_FALSE(Manager().HaveLearned);
}

TEST_F(CourseStartTest, ALateAnswerToACourseThatWasLeftIsNotTheNextOnes) {
  std::vector<HostCall> late;
  host.On("GetRequest", [&](const HostCall& call) { late.push_back(call); });
  Start(idle);
  host.On("GetRequest", [&](const HostCall& call) { standIn->Call(call); });
  EXPECT_EQ(Start(idle), "none");
  const int mayEarn = UserDataManager::S().DayRemainStar;
  // A failed answer sets the stars to 0, so the late failures below could only be noticed if the
  // value is above 0 now.
  EXPECT_GT(mayEarn, 0);
  for (const HostCall& call : late) host.Respond(call, "", false);
  Frames();
  EXPECT_EQ(UserDataManager::S().DayRemainStar, mayEarn);
}

TEST_F(CourseStartTest, TheBackKeyPausesWhatIsNotPausedAndTheNextCourseStartsUnpaused) {
  const auto pressAfter = [this](double seconds) {
    Play(seconds);
    Service<Input>().PressKey(Key::Escape);
    Frames();
  };
  Start(idle);
  OpenWatchedScene();
  SetTimeScale(0);
  // Four presses get three reactions, because one that follows another too soon is dropped. The
  // waiting works although the time scale is 0.
  for (double seconds : {0.0, 0.3, 0.2, 0.6}) pressAfter(seconds);
  EXPECT_THAT(std::exchange(told, {}), ElementsAre("pause", "resume", "pause"));
  static_cast<WatchedScene&>(*Manager().CurrenScence).isPaused = false;  // by a button of its own
  // The scene is asked whether it is paused. A remembered state would have given "resume" here.
  pressAfter(0.6);
  EXPECT_THAT(std::exchange(told, {}), ElementsAre("pause"));

  Start(idle);
  EXPECT_EQ(Now().scale, 1);
  OpenWatchedScene();
  pressAfter(0);
  // The unload belongs to the scene of the course before. The first press in the new one counts at
  // once, without waiting for the last press there.
  EXPECT_THAT(told, ElementsAre("unload", "pause"));
}

TEST_F(CourseStartTest, ALessonLoadsWithItsPictureAndANewStartClearsItAway) {
  const std::string lesson =
      Publish("a/lesson.json",
              R"({"type": "vocabulary", "config": {"teacher_avatar": {}, "lessons": []}})");
  StartCourse(WriteJson({{"url", lesson + ",0"},
                         {"coursePicUrl", Publish("a/cover.svg", "a picture")},
                         {"haveNext", true},
                         {"nextUrl", lesson + ".gone,1"}}));
  ASSERT_TRUE(PlayUntil([] { return UIManager::TryGetUI<LessonPanel>(); }));
  EXPECT_TRUE(Manager().IsLessonScence());
  EXPECT_TRUE(PlayUntil([this] {
    // The slash of the address becomes three underscores in the name of the cached file.
    return ReadFile(CacheFolder() / "a___cover.svg") == "a picture";
  })) << "it comes, but nobody waits for it";
  // The next course's file doesn't exist. That is logged once and leaves the running lesson alone.
  EXPECT_EQ(Logged(".gone got failure:"), 1);
  EXPECT_EQ(Logged("URL OF Lesson:"), 0) << "the lesson was fetched twice";

  EXPECT_EQ(Start(idle), "none");
  EXPECT_FALSE(UIManager::TryGetUI<LessonPanel>());
  EXPECT_EQ(Manager().CoursePicUrl, "");
}

// --- The user record ---

TEST_F(CourseStartTest, TheUserRecordTunesTheLesson) {
  // The lists come as JSON inside a text. Their entries are trimmed and numbers become text, so "
  // is " and 7 give "is" and "7".
  standIn->userRecord = R"({"threshold_2": 0.5, "thre_weight_1": 0, "UsePhonemeCorrection": "2",
      "correction_blacklist": "[\" is \", 7]",
      "session_rules": "[{\"subject\": \"A\"}, {\"condition\": \"B\", \"subject\": \"C\"}]"})";
  ASSERT_EQ(Start(idle), "none");
  EXPECT_FLOAT_EQ(Const::S().RIGHT_SCORE, 0.5f);
  // A weight of 0 counts as not sent, so the default of 0.8 holds.
  EXPECT_FLOAT_EQ(Const::S().EVAL_LV_EASY_TRESH, 0.8f);
  EXPECT_EQ(Const::S().USING_WORD_CORRECTION, 1);
  EXPECT_EQ(Const::S().USING_PHONEME_CORRECTION, 2);
  EXPECT_THAT(RepeatWordUtil::_blackList(), ElementsAre("is", "7"));
  EXPECT_THAT(RepeatPhonemeUtil::_blackList(), IsEmpty());
  // A rule without a condition gets "null" in its place.
  EXPECT_THAT(Manager().SessionRules, ElementsAre("null,A", "B,C"));
}

TEST_F(CourseStartTest, WhatARecordLeavesOutIsNotAnotherChilds) {
  const struct {
    const char* child;
    float seconds, kept;
  } records[] = {{"a/1", 0, 4}, {"a/1", 30, 30}, {"b/1", 0, 30}, {"b/2", 0, 4}, {"b/1", 0, 4}};
  for (const auto& [child, seconds, kept] : records) {
    standIn->userRecord = WriteJson({{"SavePath", child}, {"thre_beta", seconds}});
    EXPECT_EQ(Start(idle), "none");
    EXPECT_EQ(Const::S().THRE_BETA, kept) << child << " sent " << seconds;
  }
}

TEST_F(CourseStartTest, WhileACoursePlaysOnlyItsOwnChildsRecordCounts) {
  const auto childAfter = [this](const char* savePath, const char* name) {
    host.Send("SendUserJsonInfo", WriteJson({{"SavePath", savePath}, {"Name", name}}));
    Frames();
    return Manager().User().savepath() + Manager().User().name();
  };
  standIn->userRecord = R"({"SavePath": "1"})";
  Start(idle);
  // Until a scene plays, a record of another child simply replaces the first.
  EXPECT_EQ(childAfter("2", "Mia"), "2Mia") << "it is still loading";
  OpenWatchedScene();
  Play(1);
  EXPECT_EQ(childAfter("1", "Tom"), "2Mia");
  EXPECT_EQ(Logged("another child's record is refused"), 1);
  EXPECT_EQ(childAfter("2", "Mimi"), "2Mimi");
  EXPECT_EQ(childAfter("", "Mimi"), "2Mimi") << "it names nobody";
  host.Send("ExitApp", "left");
  EXPECT_EQ(PlayToExit(2), "left");
  // After the exit no course protects its child any more, so the refused record is accepted now.
  EXPECT_EQ(childAfter("1", "Tom"), "1Tom");

  standIn->userRecord = "{}";
  Start(idle);
  OpenWatchedScene();
  Play(1);
  EXPECT_EQ(childAfter("2", "Mia"), "2Mia") << "nobody had been named";
}

TEST_F(CourseStartTest, OfTwoRecordsThatWereOwedTheHostSaysWhichOneHolds) {
  std::vector<std::string> owed;
  // Notes what should be answered but sends nothing, so two starts leave two records owed.
  host.On("SendUserInfo", [&](const HostCall&) { owed.push_back(standIn->userRecord); });
  const std::pair<std::string, bool> cases[] = {{"2", true}, {"2", false}, {"", true}};
  for (const auto& [second, inOrder] : cases) {
    for (const std::string& child : {std::string("1"), second}) {
      standIn->userRecord = WriteJson({{"SavePath", child}});
      Start(idle);
    }
    ASSERT_EQ(owed.size(), 2u);
    // With inOrder the older record comes first, otherwise the newer one. The app can't tell them
    // apart and asks a third time; that answer, the record of the second child, must hold in each
    // case.
    host.Send("SendUserJsonInfo", owed.at(!inOrder));
    Frames();
    OpenWatchedScene();
    Play(1);
    host.Send("SendUserJsonInfo", owed.at(inOrder));
    Frames();
    ASSERT_EQ(owed.size(), 3u) << "it is asked again";
    host.Send("SendUserJsonInfo", owed.at(2));
    Frames();
    EXPECT_EQ(Manager().User().savepath(), second);
    owed.clear();
    host.Send("ExitApp", "left");
    EXPECT_EQ(PlayToExit(2), "left");
  }
}

TEST_F(CourseStartTest, AUserRecordThatCantBeAppliedEndsTheCourse) {
  WriteFile(CacheFolder() / "broken.json", "{");
  // In turn: a number where a text is needed, a null, a list that isn't JSON, a rule without a
  // subject, and a named file that can't be parsed.
  for (const char* user : {R"({"UseCorrection": 1})", R"({"UsePhonemeCorrection": null})",
                           R"({"phoneme_blacklist": "a,b"})", R"({"session_rules": "[{}]"})",
                           R"({"JsonPath": "broken.json"})"}) {
    standIn->userRecord = user;
    EXPECT_EQ(Start(idle), "-1") << user;
  }
  EXPECT_EQ(Logged("==type 1:"), 0);
}

TEST_F(CourseStartTest, AFieldOfAWrongTypeKeepsNoChildFromItsCourse) {
  // The age is a number and haveNext a text. Both are passed over, while the threshold beside them
  // still applies.
  standIn->userRecord = R"({"Age": 6, "threshold_2": 0.5})";
  StartCourse(WriteJson({{"url", idle}, {"haveNext", "yes"}}));
  EXPECT_EQ(PlayToExit(2), "none");
  EXPECT_EQ(Manager().Url.Type, "5");
  EXPECT_FLOAT_EQ(Const::S().RIGHT_SCORE, 0.5f);
}

TEST_F(CourseStartTest, TheHostMaySendOneTextThatIsNoUserRecordButNotTwo) {
  // After one unreadable text the app asks again, and the second answer decides: "{}" starts the
  // course, "null" ends it with -1.
  std::vector<std::string> answers{"no record", "{}"};
  host.On("SendUserInfo", [&](const HostCall&) {
    host.Send("SendUserJsonInfo", answers.front());
    answers.erase(answers.begin());
  });
  EXPECT_EQ(Start(idle), "none");
  EXPECT_EQ(Manager().Url.Type, "5");

  answers = {"no record", "null"};
  EXPECT_EQ(Start(idle), "-1");
  EXPECT_THAT(answers, IsEmpty());

  host.On("SendUserInfo", [](const HostCall&) {});
  StartCourse(idle);
  EXPECT_EQ(PlayToExit(300), "none") << "a host that says nothing may take its time";
}

TEST_F(CourseStartTest, TheChildsNameComesFromAReadyFileInTheCacheOnly) {
  WriteFile(CacheFolder() / "ready.json", R"({"status": "Ready", "who": "Mia"})");
  WriteFile(CacheFolder() / "pending.json", R"({"status": "pending", "who": "Tom"})");
  WriteFile(CacheFolder() / "empty.json", "");
  WriteFile(home.Path() / "outside.json", R"({"status": "ready", "who": "a stranger"})");
  const struct {
    const char *child, *path, *who;
  } records[] = {{"1", "ready.json", "Mia"}, {"1", "../outside.json", "Mia"},
                 {"1", "empty.json", "Mia"}, {"2", "empty.json", ""},
                 {"2", "ready.json", "Mia"}, {"2", "pending.json", ""}};
  for (const auto& [child, path, who] : records) {
    standIn->userRecord =
        WriteJson({{"JsonPath", path}, {"SavePath", (home.Path() / child).string()}});
    EXPECT_EQ(Start(idle), "none");
    EXPECT_EQ(TextOf(Member(Manager().NamingData, "who")), who) << child << path;
  }
}

}  // namespace
}  // namespace nimbra
