#include <gmock/gmock.h>

#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/ui/Text.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "nimbra/lesson/dialogs/ContinuePanel.h"
#include "nimbra/lesson/dialogs/OfflinePanel.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/sequence/LessonManager.h"
#include "nimbra/schema/assetbundle.pb.h"
#include "tests/nimbra/lesson/Puppet.h"
#include "tests/stage/nimbra/LessonTest.h"
#include "tests/stage/nimbra/Samples.h"

namespace nimbra {
namespace {

struct Review : Giver {};
struct Closing : Puppet {};
struct Film : Puppet {
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Video; }
};
struct Hasty : LessonModule {
  void StartLesson() override {
    LessonModule::StartLesson();
    LessonManager::S().NextModule();
    LessonStars::S().FlyStar(1);  // it is still the current one
  }
};
struct BadStart : LessonModule {
  void OnInit() override { throw std::runtime_error("no words"); }
};
struct BadStory : LessonModule {
  Routine Story() override {
    LessonStars::S().FlyStar(2);
    co_await Seconds(1);
    Ref<SceneObject>()->Destroy();
  }
};
struct BadWait : LessonModule {
  Routine Story() override {
    LessonStars::S().FlyStar(1);
    co_await Reply<float>([] { return Ref<SceneObject>()->IsActive(); });
  }
};

struct BadRound : LessonModule {
  Routine Story() override {
    for (;;) co_await Round(Ask());
  }
  Routine Ask() {
    LessonStars::S().FlyStar(1);
    Ref<SceneObject>()->Destroy();
    co_return;
  }
};
struct Patient : LessonModule {
  Routine Story() override {
    co_await Until([] { return false; });
  }
};
struct Stumbling : Patient {  // it waits for what this was to bring
  void OnStart() override { throw std::runtime_error("no card"); }
};
struct Recovering : Stumbling {
  Routine Story() override {
    for (int word = 0; word < 3; ++word, co_await Seconds(50)) ReportWord(word);
  }
};

class LessonManagerTest : public LessonTest {
 protected:
  LessonManagerTest() { DefineAll(); }

  void DefineAll() {
    Define<Puppet>();
    Define<Giver>();
    Define<Film>();
    Define<Hasty>(kOpening);
    Define<BadStart>();
    Define<BadStory>();
    Define<BadWait>();
    Define<BadRound>();
    Define<Patient>();
    Define<Stumbling>();
    Define<Recovering>();
    Define<Closing>(kClosing);
    Define<Review>(0, {.ConfigName = "Navi",
                       .ResourceName = "Review",
                       .CheckType = CheckReviewExisted::ErrorWords});
  }
  void AddModules(const Texts& names) {
    for (const std::string& name : names) AddModule(name);
  }
  // Plays until the module at that position has started.
  void ReachIndex(int index) {
    ASSERT_TRUE(PlayUntil([&] { return Running() && Running()->lessonIndex == index; }));
  }
  // Breaks the running lesson off there, and starts the app anew.
  void LeaveAt(int position) {
    for (int index = 1; index <= position; ++index) {
      Manager().NextModule();
      ReachIndex(index);
    }
    Manager().RetryLesson(RetryType::Break);
    ASSERT_EQ(PlayLesson(), "-6");
    Restart(DefaultOptions());
    DefineAll();
  }
  static LessonManager& Manager() { return LessonManager::S(); }
};

TEST_F(LessonManagerTest, ALessonDoesWithoutAFewOfItsFilesButNotWithoutMany) {
  AddModule("Review");
  WordData(0)["pic"] = "http://127.0.0.1:1/pictures/dead.png";
  Seat(ChildKind::Right);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Logged("Load Failure:"), 1);

  host.calls.clear();
  lesson = *ParseJson(Replace(WriteJson(lesson), ".png", "-gone.png"));
  EXPECT_EQ(PlayLesson(), "-3");
  EXPECT_THAT(host.Methods({"SessionStart", "CourseEnd"}), testing::IsEmpty());
}

TEST_F(LessonManagerTest, NoLessonBeginsWithoutATeacherWhoseBundlesShouldBeThere) {
  AddModule("Giver");
  EXPECT_EQ(PlayLesson(), "0");
  const Assetbundle::ABMappingFile whole = *AssetBundleManager::S().DataBase;
  for (const char* path : {"teacher/Mia.bundle", "teacher/Classroom.bundle"}) {
    const auto mapping = std::make_shared<Assetbundle::ABMappingFile>(whole);
    AssetBundleManager::S().DataBase = mapping;
    mapping->mutable_files()->at(path).mutable_md5()->set_standalonewindows("gone");
    EXPECT_EQ(PlayLesson(), "0") << path << " has an older copy";
    DeleteFile(DownloadManager::GetFilePath(AssetBundleManager::S().GetPathURL(path)));
    EXPECT_EQ(PlayLesson(), "-3") << path;
    mapping->mutable_files()->erase(path);
    EXPECT_EQ(PlayLesson(), "0") << path << " is not in the mapping";
  }
}

TEST_F(LessonManagerTest, ALessonWhoseFilesTheSystemDeletesEndsBeforeItsNextModuleAndGoesOnLater) {
  AddModules({"Puppet", "Puppet", "Puppet", "Closing"});
  const auto deleteFiles = [this](const std::string& kind) {
    for (const std::string& name : ListFiles(CacheFolder()))
      if (name.starts_with(kind)) DeleteFile(CacheFolder() / name);
  };
  Reach();
  deleteFiles("ab_");  // they are in memory
  const Texts own = ListFiles(CacheFolder());
  for (size_t i = 0; i < own.size(); i += 2) DownloadManager::DropDamaged(CacheFolder() / own[i]);
  Manager().NextModule();
  ReachIndex(1);
  deleteFiles("");
  Manager().NextModule();
  EXPECT_EQ(PlayLesson(), "-3");
  EXPECT_EQ(host.Heard("CourseEnd").at(0).Int(0), 1);

  host.On("ResumeCourse", [&](auto&) { host.Send("ResumeCourseFinish", "1"); });
  StartLesson();
  ASSERT_TRUE(PlayUntil([] { return UIManager::TryGetUI<ContinuePanel>(); }));
  Tap("GoOn");
  EXPECT_EQ(Reach().lessonIndex, 1);
  Manager().NextModule();
  ReachIndex(2);
  deleteFiles("");
  Manager().NextModule();
  Reach<Closing>();
}

TEST_F(LessonManagerTest, AMomentWithoutNetworkWhileItLoadsCostsNoLesson) {
  AddModule("Giver");
  for (const bool comesBack : {true, false}) {
    StartLesson();
    ASSERT_TRUE(PlayUntil([] { return LessonManager::IsCreated(); }));
    host.Send("NetworkStatusChange", "0");
    Frames(5);
    EXPECT_FALSE(UIManager::TryGetUI<OfflinePanel>());
    if (comesBack) host.Send("NetworkStatusChange", "1");
    if (!comesBack) {
      ASSERT_TRUE(PlayUntil([] { return UIManager::TryGetUI<OfflinePanel>(); }));
      Play(2);
      Shot("offline-from-the-start");
      Tap("OfflinePanel/Exit");
    }
    EXPECT_EQ(PlayLesson(), comesBack ? "0" : "-6");
  }
}

TEST_F(LessonManagerTest, TheHostHearsALessonInOrder) {
  AddModules({"Giver", "Giver"});
  EXPECT_EQ(PlayLesson(), "0");
  const Texts order{"ResumeCourse", "DoneLoad",   "SessionStart", "SessionEnd",
                    "SessionStart", "SessionEnd", "CourseEnd",    "NimbraToNative"};
  EXPECT_EQ(host.Methods(order), order);
  EXPECT_EQ(host.Heard("ResumeCourse").at(0).Int(0), -1);
  EXPECT_EQ(host.Heard("CourseEnd").at(0).Int(0), 2);
  EXPECT_EQ(Reports(E_DATA_TYPE::StarOfModule).size(), 2u);
  EXPECT_EQ(Reports(E_DATA_TYPE::TotalStar).at(0)["StarNumber"], 6);
}

struct Outline {
  const char* name;
  std::vector<std::string> modules;
  std::vector<std::string> started;
  const char* code = "0";
};

class OutlineTest : public LessonManagerTest, public testing::WithParamInterface<Outline> {};

TEST_P(OutlineTest, WhatCannotBePlayedIsSkippedAndTheLessonEnds) {
  BuiltIn().Define("LessonModule/Plain.xml", "<Object/>");
  BuiltIn().Define("LessonModule/Faulty.xml", "<Giver colour='red'/>");
  AddModules(GetParam().modules);
  EXPECT_EQ(PlayLesson(), GetParam().code);
  EXPECT_EQ(StartedModules(), GetParam().started);
}

INSTANTIATE_TEST_SUITE_P(
    Lessons, OutlineTest,
    testing::Values(Outline{"None", {}, {}, "-4"},
                    Outline{"NonePlayable", {"Unknown", "", "Plain", "Faulty"}, {}, "-4"},
                    Outline{"NoneThatStarts", {"BadStart"}, {}, "-4"},
                    Outline{"LastMissing", {"Unknown", "Giver", "Unknown"}, {"Giver"}},
                    Outline{"PathForAName", {"../LessonModule/Giver", "..", "Giver"}, {"Giver"}},
                    Outline{"NothingToReview", {"Navi", "Review"}, {"Review"}},
                    Outline{"Throwing",
                            {"BadStart", "BadStory", "BadWait", "BadRound", "Giver"},
                            {"BadStory", "BadWait", "BadRound", "Giver"}},
                    Outline{
                        "LeavingAtOnce", {"Hasty", "Hasty", "Giver"}, {"Hasty", "Hasty", "Giver"}}),
    [](const auto& info) { return std::string(info.param.name); });

TEST_F(LessonManagerTest, OnlyWhatHasThrownIsPassedOverAndOnlyIfItGetsNowhereForAMinute) {
  AddModules({"Stumbling", "Recovering", "Patient"});
  StartLesson();
  Reach<Stumbling>();
  EXPECT_NEAR(SecondsUntil([] { return dynamic_cast<Recovering*>(Running()); }, 90), 65, 5);
  EXPECT_GT(SecondsUntil([] { return !dynamic_cast<Recovering*>(Running()); }, 200), 150);
  Reach<Patient>();
  Play(1000);
  EXPECT_TRUE(dynamic_cast<Patient*>(Running()));
  EXPECT_EQ(Logged("is passed over"), 1);
}

TEST_F(LessonManagerTest, ALessonThatCannotBeUnderstoodEndsTheCourse) {
  AddModule("Giver");
  Config().erase("teacher_avatar");
  EXPECT_EQ(PlayLesson(), "-2");
  EXPECT_EQ(host.Count("DoneLoad"), 0);
  lesson.erase("config");
  EXPECT_EQ(PlayLesson(), "-2");
}

TEST_F(LessonManagerTest, AKeyThatCannotBeReadCostsOnlyItself) {
  AddModule("Giver", {{"exercises", 7}, {"end_sentence", Lines({"bye"})}});
  Config()["lessons"].push_back(7);
  AddModule("Giver", {{"start_sentence", Lines({"hello"})}});
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Said(), (Texts{"bye", "hello"}));
  EXPECT_EQ(Logged("Lesson: config.lessons.0.exercises: expected a list"), 1);

  lesson["config"] = 7;
  EXPECT_EQ(PlayLesson(), "-2");
}

TEST_F(LessonManagerTest, ALessonThatHasLostItsContentIsNotDone) {
  AddModules({"BadStory", "Closing"});
  const Json whole = lesson;
  for (const char* module : {"BadStart", "NoSuchModule", "WhatIsThisModule", "", "no/name"}) {
    SCOPED_TRACE(module);
    lesson = whole;
    Config()["lessons"][0]["session_name"] = module;
    Config()["words"] = Config()["book_pages"] = Json::object();
    EXPECT_EQ(PlayLesson(), "-4");
    EXPECT_EQ(std::exchange(host.calls, {}).back().Text(0), "-4");
  }
  EXPECT_EQ(Logged("----CourseEnd"), 0);
}

TEST_F(LessonManagerTest, ALessonWhoseWordsOrPagesHaveNoNumbersDoesNotBegin) {
  AddModule("Giver");
  const Json whole = lesson;
  for (const char* content : {"words", "book_pages"}) {
    lesson = whole;
    Json named;
    for (const auto& [key, record] : Config()[content].items()) named["item " + key] = record;
    Config()[content] = named;
    EXPECT_EQ(PlayLesson(), "-4");
    EXPECT_EQ(Logged(Format(R"("{0}" have no keys "0", "1" …, but such as "item 0")", content)), 1);
  }
}

TEST_F(LessonManagerTest, ALessonThatHasShownSomethingIsDone) {
  Config()["videos"] = ReadSample("lessons/first-letters.json")["config"]["videos"];
  Config()["words"] = Config()["book_pages"] = Json::object();
  const std::pair<const char*, Json> modules[] = {
      {"BadStory", {}},  // it breaks off after an award
      {"MTVWordModule", {{"mtv", "picnic-song"}}},
      {"ClassOpeningModule", {{"question", Lines({"hello"})}}},
  };
  for (const auto& [module, content] : modules) {
    SCOPED_TRACE(module);
    Config()["lessons"] = Json::array();
    AddModule(module, content);
    EXPECT_EQ(PlayLesson(), "0");
  }
}

TEST_F(LessonManagerTest, FilesThatCannotBeHadDoNotStopIt) {
  AddModule("Giver", {{"start_sentence", Lines({"lost"})}});
  Config()["animojis"]["lost"]["facetracking"] = "http://published.test/gone/lost.bytes";
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Stars(), std::vector{3});
}

TEST_F(LessonManagerTest, SessionRulesLeaveModulesOut) {
  AddModules({"Puppet", "Film", "Giver", "Review"});
  StartLesson();
  ASSERT_TRUE(PlayUntil([] { return LessonManager::IsCreated(); }));
  ApplicationManager::S().SessionRules = {"null,Puppet", "Puppet,Film", "Absent,Giver", "Review"};
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(StartedModules(), (Texts{"Giver", "Review"}));
}

TEST_F(LessonManagerTest, AModuleEndsAndCountsOnceHoweverOftenItAsks) {
  AddModules({"Puppet", "Puppet", "Closing"});
  Reach();
  LessonStars::S().FlyStar(2);
  for (int i = 0; i < 20; ++i, Frames()) Manager().NextModule();
  Play(3);
  EXPECT_EQ(Manager().GetModuleProgress(), "2/3");
  EXPECT_EQ(Reports(E_DATA_TYPE::ModuleEnd).size(), 1u);

  Manager().NextModule();
  Reach<Closing>();
  LessonStars::S().FlyStar(1);
  Manager().NextModule();
  Play(3);
  EXPECT_TRUE(dynamic_cast<Closing*>(Running()));
  EXPECT_EQ(LessonStars::S().GotStarNumber, 2);

  Manager().FinishLesson(RetryType::Finished);
  Manager().RetryLesson2(RetryType::Finished);
  Manager().RetryLesson(RetryType::Break);
  EXPECT_EQ(PlayLesson(), "-10");
  EXPECT_EQ(host.Count("CourseEnd"), 1);
}

TEST_F(LessonManagerTest, TheCounterShowsTheStarsWhenTheyHaveLanded) {
  AddModule("Puppet");
  Reach();
  const Text* counter = LessonPanel::OfLesson()->FindChild<Text>("StarCount");
  LessonStars::S().FlyStar(1);
  LessonStars::S().FlyStar(3, 1);
  LessonStars::S().FlyStar(0);
  Play(1);
  Shot("stars");
  EXPECT_EQ(counter->GetText(), "0");
  Play(1);
  EXPECT_EQ(counter->GetText(), "3");
  EXPECT_EQ(LessonStars::S().GotStar, 3);
  EXPECT_EQ(Stars(), (std::vector{1, 3, 0}));
  EXPECT_EQ(LessonStars::S().StartProGress(), 2);
}

TEST_F(LessonManagerTest, NothingOfALessonIsCarriedIntoTheNext) {
  AddModules({"Puppet", "Puppet"});
  Reach();
  LessonStars::S().FlyStar(3);
  LessonStars::S().SetUserReadingScore(LESSON_TYPE::Vocabulary, 0, 0.5f);
  LessonRoom::S().IsToPause = true;
  Manager().NextModule();
  ReachIndex(1);
  Manager().RetryLesson(RetryType::Break);
  ASSERT_EQ(PlayLesson(), "-6");

  lesson["id"] = "another";
  StartLesson();
  Reach();
  EXPECT_EQ(SaveLessonManager::S().UserReadingScore.GetData(LESSON_TYPE::Vocabulary, 0), 1);
  const LessonStars& stars = LessonStars::S();
  EXPECT_EQ(stars.CurrentStar + stars.GotStar + stars.GotStarNumber, 0);
  EXPECT_EQ(stars.AllNum, 1);
  EXPECT_FALSE(LessonRoom::S().IsToPause);
}

TEST_F(LessonManagerTest, AVideoModuleGetsTheWholeScreen) {
  AddModules({"Film", "Puppet"});
  const float wide = Reach<Film>().object->Parent()->Size().x;
  Manager().NextModule();
  ReachIndex(1);
  EXPECT_FLOAT_EQ(Running()->object->Parent()->Size().x, 0.75f * wide);
}

TEST_F(LessonManagerTest, OnlyAChildWhoHasDoneTheCourseJumps) {
  AddModules({"Puppet", "Puppet", "Unknown", "Puppet", "Closing"});
  Reach();
  Manager().ForceNextModule();
  Play(3);
  EXPECT_EQ(Manager().CurrentModuleIndex, 0);

  ApplicationManager::S().HaveLearned = true;
  Manager().ForceNextModule();
  ReachIndex(1);
  EXPECT_FALSE(Manager().CanForceLast());
  Tap("Progress/Next");
  ReachIndex(3);
  Shot("jumps");
  Tap("Progress/Last");
  ReachIndex(1);
  EXPECT_EQ(SaveLessonManager::S().SavedModuleIndex, 1);
}

TEST_F(LessonManagerTest, ASkippedModuleFallsSilentAtOnce) {
  AddModule("Giver", {{"start_sentence", Lines({"one", "two", "three"}, 0.4f)}});
  AddModule("Puppet");
  Reach();
  Manager().ForceNextModule_OnDebugBtnDown();
  Reach<Puppet>();
  EXPECT_EQ(Said(), Texts{"one"});
  EXPECT_TRUE(Stars().empty());
}

struct Return {
  const char* name;
  int leftAt;
  const char* button;
  const char* hostsAnswer;
  int startsAt;
};

class ReturnTest : public LessonManagerTest, public testing::WithParamInterface<Return> {};

TEST_P(ReturnTest, AnUnfinishedLessonGoesOnIfChildAndHostAgree) {
  AddModules({"Puppet", "Puppet", "Puppet", "Closing"});
  Reach();
  LeaveAt(GetParam().leftAt);
  host.On("ResumeCourse", [&](auto&) { host.Send("ResumeCourseFinish", GetParam().hostsAnswer); });
  StartLesson();
  ASSERT_TRUE(PlayUntil([] { return UIManager::TryGetUI<ContinuePanel>(); }));
  EXPECT_EQ(Logged("The child is asked whether to go on"), 1);  // the host hears nothing until then
  Shot("continue");
  Tap(GetParam().button);
  EXPECT_EQ(Reach().lessonIndex, GetParam().startsAt);

  Manager().NextModule();
  ReachIndex(GetParam().startsAt + 1);
  LeaveAt(0);
  StartLesson();
  EXPECT_TRUE(PlayUntil([] { return UIManager::TryGetUI<ContinuePanel>(); }))
      << "who leaves again loses nothing either";
}

INSTANTIATE_TEST_SUITE_P(Answers, ReturnTest,
                         testing::Values(Return{"Both", 1, "GoOn", "1", 1},
                                         Return{"LeftAtTheClosing", 3, "GoOn", "1", 2},
                                         Return{"NotTheChild", 2, "Again", "0", 0},
                                         Return{"NotTheHost", 2, "GoOn", "what?", 0}),
                         [](const auto& info) { return std::string(info.param.name); });

TEST_F(LessonManagerTest, WithoutAnIdALessonIsKnownByItsTitleAndItsFilesName) {
  AddModules({"Puppet", "Puppet"});
  lesson.erase("id");
  Reach();
  LeaveAt(1);
  const struct {
    const char *title, *file, *query;
    bool goesOn;
  } cases[] = {{"Test", "lessons/other.json", "", false},
               {"Other", "lessons/test.json", "", false},
               {"Test", "signed/today/test.json", "?key=a/b", true}};
  for (const auto& [title, file, query, goesOn] : cases) {
    lesson["course_name"] = title;
    StartCourse(Publish(file, WriteJson(lesson)) + query + ",1");
    ASSERT_TRUE(PlayUntil([] { return Running() || UIManager::TryGetUI<ContinuePanel>(); }));
    EXPECT_EQ(!Running(), goesOn) << title << file;
    Restart(DefaultOptions());
    DefineAll();
  }
}

// A review leaves the list once nothing is missed.
TEST_F(LessonManagerTest, WhoComesBackFindsTheSameModuleAndItsStars) {
  const Json missed{{"error_words", {{"0", WordData(0)}}}};
  struct {
    const char* type;
    int leftAt;
    const char* module;
    bool olderVersion;
  } const kCases[] = {{"vocabulary", 2, "Giver", false},
                      {"vocabulary_review", 2, "Giver", false},
                      {"reading", 1, "Giver", false},  // in the review itself
                      {"mix", 2, "Puppet", true}};
  AddModules({"Puppet", "Navi", "Giver", "Puppet", "Puppet", "Closing"});
  for (const auto& [type, leftAt, module, olderVersion] : kCases) {
    SCOPED_TRACE(type);
    lesson["type"] = type;
    standIn->Learn({{"review_data", missed}});
    Reach();
    LessonStars::S().SetUserReadingStar(LESSON_TYPE::Vocabulary, 2, 3);
    LeaveAt(leftAt);
    standIn->Learn({{"review_data", Json::object()}});
    StartLesson();
    ASSERT_TRUE(PlayUntil([] { return UIManager::TryGetUI<ContinuePanel>(); }));
    if (olderVersion) SaveLessonManager::S().SavedModulePosition.reset();
    Tap("GoOn");
    EXPECT_EQ(Reach().ModuleName, module);
    EXPECT_EQ(SaveLessonManager::S().UserReadingStar.GetData(LESSON_TYPE::Vocabulary, 2), 3);
    Manager().RetryLesson(RetryType::Finished);
    PlayLesson();
  }
}

}  // namespace
}  // namespace nimbra
