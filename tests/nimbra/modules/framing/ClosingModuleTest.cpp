/*
 * Checks both closing screens: what they report, which goodbye is said, what they show and how
 * they let the learner out. The fixture adds a closing module with chosen sentences, and where a
 * test needs it, a module before it that earns five stars. By default the host answers the end of
 * the course by itself; a test can silence it and send the record when it likes. Tests that loop
 * clear the lesson's modules and the log as needed, since both outlast a round.
 */
#include "engine/draw/RawImage.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/sequence/LessonManager.h"
#include "nimbra/lesson/show/Garland.h"
#include "nimbra/modules/framing/PostLessonModule.h"
#include "nimbra/modules/framing/PostLessonModule_V1.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/avatar/ZuvoAvatar.h"
#include "tests/nimbra/modules/framing/FramingTest.h"

namespace nimbra {
namespace {

// Earns 3 + 2 = 5 stars and stays for a second, which also gives tests a moment to change things
// before the closing module begins.
class FiveStarsModule : public LessonModule {
  Routine Story() override {
    LessonStars::S().FlyStar(3);
    LessonStars::S().FlyStar(2);
    co_await Seconds(1);
  }
};

class ClosingModuleTest : public FramingTest {
 protected:
  // Each of these sentences is one utterance of a second, named like its key.
  void EndWith(const std::string& module, const Texts& sentences = {"end_lesson"}) {
    Json content = Json::object();
    for (const std::string& key : sentences) content[key] = Lines({key});
    AddModule(module, content);
  }
  void HostKeepsItsRecord() {
    // Replaces the host's answer to the end of the course with one that does nothing, so no record
    // arrives until a test sends it.
    host.On("CourseEnd", [](const HostCall&) {});
  }
  void SendRecord(const std::string& json) {
    // The frame that follows lets the module take in the record before the test looks at the
    // screen.
    host.Send("LessonRecordUploaded", json);
    Frames();
  }
  double SecondsUntilItLeaves() {
    return SecondsUntil([] { return !LessonManager::S().IsLessonStart; });
  }

  // The texts that can be seen in that object, in order.
  static std::string Shown(SceneObject* object) {
    std::string texts;
    // Hidden texts are left out, so an empty string can mean that nothing is shown at all. The
    // texts are joined without a separator.
    for (const Text* text : object->FindAllBelow<Text>(Among::Shown)) texts += text->GetText();
    return texts;
  }
};

TEST_F(ClosingModuleTest, ReportsTheStarsAndTheEndAtOnceAndLeavesByItself) {
  Define<FiveStarsModule>();
  AddModule("FiveStarsModule");
  EndWith("PostLessonModule");
  EXPECT_EQ(Reach<PostLessonModule>().StarText->GetText(), "× 5");
  // The report and the end of the course must be there as soon as the module is reached, before
  // the goodbye, so that they are not lost if the learner leaves early.
  EXPECT_EQ(Reports(E_DATA_TYPE::TotalStar).at(0).at("StarNumber"), 5);
  EXPECT_EQ(host.Count("CourseEnd"), 1);

  ASSERT_TRUE(PlayUntil([this] { return Logged("PostLessonModule.Audio.finish"); }));
  EXPECT_NEAR(SecondsUntilItLeaves(), 14, 0.2);
  EXPECT_EQ(PlayLesson(), "-10");
  EXPECT_EQ(Said(), Texts{"end_lesson"});
  // Counted again after the end, because leaving must not report the stars or end the course a
  // second time.
  EXPECT_EQ(Reports(E_DATA_TYPE::TotalStar).size(), 1);
  EXPECT_EQ(host.Count("CourseEnd"), 1);
}

TEST_F(ClosingModuleTest, EachScreensButtonLeadsOut) {
  const struct {
    const char *module, *businessType, *button, *label, *exitCode;
  } kCases[] = {{"PostLessonModule", "1", "Way/Home", "", "-10"},
                {"PostLessonModule", "4", "Way/Onward", "下一步", "-10"},
                {"PostLessonModule_V1", "1", "Way/Home", "", "0"}};
  for (const auto& [module, businessType, button, label, exitCode] : kCases) {
    // The modules of the round before are still in the lesson and would be played first.
    Config()["lessons"].clear();
    lesson["business_type"] = businessType;
    EndWith(module);
    SceneObject* way = Reach().object->Find("Way");
    Play(3.5);
    Shot(std::string(module) + businessType);
    EXPECT_EQ(Shown(way), label);
    Tap(button);
    // Left alone, the screens stay for 12 seconds or more, so leaving within half a second can
    // only come from the tap.
    EXPECT_LT(SecondsUntilItLeaves(), 0.5);
    EXPECT_EQ(PlayLesson(), exitCode);
  }
}

TEST_F(ClosingModuleTest, TheGoodbyeGoesByTheHour) {
  const Texts byHour = {"end_morning", "end_afternoon", "end_evening"};
  const Texts both = {"end_afternoon", "end_lesson"};
  const struct {
    const char* module;
    const Texts& sentences;
    int hour, minute;
    // The edges are 4, 12 and 18 o'clock: 3:58 is still evening and 4:00 is morning. Where
    // "end_lesson" exists too, the two screens differ: PostLessonModule prefers it at 17:00, while
    // PostLessonModule_V1 takes the one for the hour and falls back on it at 10:00, having no
    // "end_morning".
    const char* said;
  } kCases[] = {{"PostLessonModule", byHour, 3, 58, "end_evening"},
                {"PostLessonModule", byHour, 4, 0, "end_morning"},
                {"PostLessonModule", byHour, 11, 58, "end_morning"},
                {"PostLessonModule", byHour, 12, 0, "end_afternoon"},
                {"PostLessonModule", byHour, 18, 0, "end_evening"},
                {"PostLessonModule", both, 17, 0, "end_lesson"},
                {"PostLessonModule_V1", both, 17, 0, "end_afternoon"},
                {"PostLessonModule_V1", both, 10, 0, "end_lesson"}};
  for (const auto& [module, sentences, hour, minute, said] : kCases) {
    SetClock(hour, minute);
    // Otherwise the goodbye of the round before would be counted among the sentences of this one.
    log.clear();
    Config()["lessons"].clear();
    EndWith(module, sentences);
    PlayLesson();
    EXPECT_EQ(Said(), Texts{said}) << module << " at " << hour;
  }
}

TEST_F(ClosingModuleTest, WithoutARecordItSaysGoodbyeAfterAWhile) {
  HostKeepsItsRecord();
  // The host stays silent here, so these are the seconds that each screen waits for a record
  // before it goes on without one.
  for (const auto& [module, wait] :
       {std::pair{"PostLessonModule", 0.5}, {"PostLessonModule_V1", 3}}) {
    log.clear();
    Config()["lessons"].clear();
    EndWith(module);
    Reach();
    EXPECT_NEAR(SecondsUntil([this] { return !Said().empty(); }), wait, 0.1) << module;

    // By now the goodbye has been said. The record may still come in, but it must not set off the
    // sequence again.
    SendRecord(R"({"rate": 1})");
    EXPECT_NE(PlayLesson(), "none");
    EXPECT_EQ(Said().size(), 1) << "a late record brings no second goodbye";
  }
}

TEST_F(ClosingModuleTest, ShowsEachRecordThatComes) {
  HostKeepsItsRecord();
  EndWith("PostLessonModule_V1");
  const auto& module = Reach<PostLessonModule_V1>();
  const struct {
    double rate;
    const char* score;
    // The percentage is cut, not rounded: 0.999 gives 99.9 and shows "99". Rates above 1 are held
    // at 100, and a negative one shows neither score nor stars. Any score shown brings at least
    // one star, even 7.
    int stars;
  } kCases[] = {{1, "100", 3},  {0.53, "53", 2}, {0.999, "99", 3}, {0.07, "7", 1},
                {0.1, "10", 1}, {-2, "", 0},     {1e20, "100", 3}};
  for (const auto& [rate, score, stars] : kCases) {
    SendRecord(WriteJson({{"rate", rate}}));
    EXPECT_EQ(Shown(module.object->Find("Score")), score);
    EXPECT_EQ(std::ranges::count_if(module.EndStartS, [](auto& star) { return star->IsShown(); }),
              stars)
        << rate;
  }

  // An empty one has put the rewards where the score is now.
  const auto heightOf = [&](const char* part) {
    return module.object->Find(part)->LocalPosition().y;
  };
  // Without a rate there is no score, so the rewards move up to the height of the grade. The full
  // record that follows must move them down again.
  SendRecord("{}");
  EXPECT_EQ(heightOf("Rewards"), heightOf("Grade"));
  SendRecord(R"({"rate": 0.45, "earnedStar": 12, "earnedPlaygroundTicket": 2, "exp": 30,
                 "level": 4})");
  Play(4);
  Shot("record");
  // Score, stars, tickets, experience and level run together: "45", "+12", "+2", "+30" and "4".
  // The four seconds before give any counting up time to finish, and a late change time to show.
  EXPECT_EQ(Shown(module.object->Find("Result")), "45+12+2+304") << "and nothing overwrites it";
  EXPECT_LT(heightOf("Rewards"), heightOf("Grade") - 100);
}

TEST_F(ClosingModuleTest, TheJarHoldsAsManyStarsAsCountThatDay) {
  Define<FiveStarsModule>();
  AddModule("FiveStarsModule");
  EndWith("PostLessonModule");
  // Five stars were earned. With 17 left for the day all 5 count, with 4 left the jar is held at
  // 4, but 0 left does not limit it and 5 are shown.
  for (const auto& [left, inJar] : {std::pair{17, "× 5"}, {4, "× 4"}, {0, "× 5"}}) {
    // Set before the lesson is played, so that the answer is in place whenever the number is asked
    // for.
    host.Serve("vembos/user/zibbo_growing_star", WriteJson({{"day_remain_star", left}}));
    EXPECT_EQ(Reach<PostLessonModule>().StarText->GetText(), inJar);
    PlayLesson();
  }
}

TEST_F(ClosingModuleTest, TheRecordStaysTwelveSecondsAfterTheTeacherWaves) {
  EndWith("PostLessonModule_V1");
  Reach();
  EXPECT_NEAR(SecondsUntilItLeaves(), 12, 0.2);
  EXPECT_EQ(PlayLesson(), "0");
}

TEST_F(ClosingModuleTest, ATeacherWhoNeverWavesKeepsNobodyWaiting) {
  Define<FiveStarsModule>();
  AddModule("FiveStarsModule");
  EndWith("PostLessonModule_V1");
  // Stopping at the module before makes sure that the teacher is there and can be switched off
  // before the closing screen waits for the wave.
  Reach<FiveStarsModule>();
  LessonRoom::S().LessonTeacher->Avatar->SetEnabled(false);
  const float longestWait = Reach<PostLessonModule_V1>().LongestWaveWait;
  // The wait for the wave has to run out first, and then the usual 12 seconds follow. Without that
  // limit the lesson would never end.
  EXPECT_NEAR(SecondsUntilItLeaves(), longestWait + 12, 0.2);
  EXPECT_EQ(PlayLesson(), "0");
}

TEST_F(ClosingModuleTest, HangsUpTheNewWordsOrOnADayOfReviewAllOfThem) {
  // The words are cat, dog and fish. With one studied, dog and fish are new and hang there; with
  // two, fish is left. With all three studied none is new, so all of them hang.
  for (const auto& [studied, hung] : {std::pair{1, "dogfish"}, {2, "fish"}, {3, "catdogfish"}}) {
    Config()["lessons"].clear();
    // The marks stay in the data from round to round, so the counts have to rise: a smaller one
    // after a larger would not take any back.
    for (int word = 0; word < studied; ++word) WordData(word)["study_state"] = "studied";
    EndWith("PostLessonModule");
    const auto& module = Reach<PostLessonModule>();
    Play(3);
    EXPECT_EQ(Shown(module.Pictures->object), hung);
    PlayLesson();
  }
}

TEST_F(ClosingModuleTest, ShowsTheCoursesPictureIfItCanBeRead) {
  Define<FiveStarsModule>();
  AddModule("FiveStarsModule");
  EndWith("PostLessonModule");
  const std::string cat = Config()["words"]["0"]["pic-cartoon-color"];
  // The second address leads to no picture, so the trophy has to stand in for it.
  for (const auto& [url, shown] :
       {std::pair{cat, "cat-color"}, {"http://samples.test/pictures/lost.png", "Trophy"}}) {
    Reach<FiveStarsModule>();
    // The address is set while the earlier module runs, so that the closing module finds it when
    // it chooses its picture.
    ApplicationManager::S().CoursePicUrl = url;
    const std::string name = Reach<PostLessonModule>().EndTexture->texture->name;
    EXPECT_TRUE(Contains(name, shown)) << name;
    PlayLesson();
  }
}

}  // namespace
}  // namespace nimbra
