/*
 * Plays the module that opens a lesson, from its greeting through the end sentence to the change
 * to the next module. The fixture puts it first and a PostLessonModule behind it, so entry 0 of
 * the configured lessons is the one that tests rewrite. The lesson's type decides what is seen: a
 * cover for vocabulary or reading, the Greeter without a cover for a mix. Type, words and clock
 * are set before the lesson is started by Reach or PlayLesson.
 */
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/RawImage.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/pause/PauseLatch.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/sequence/LessonManager.h"
#include "nimbra/modules/framing/PostLessonModule.h"
#include "nimbra/modules/framing/ReadingClassOpenPanel.h"
#include "nimbra/modules/framing/StartClassModule.h"
#include "nimbra/modules/framing/VocabularyClassOpenPanel.h"
#include "tests/nimbra/modules/framing/FramingTest.h"

namespace nimbra {
namespace {

class StartClassModuleTest : public FramingTest {
 protected:
  StartClassModuleTest() {
    AddModule("StartClassModule", {{"start_sentence", Lines({"hello", "hi", "welcome"})},
                                   {"end_sentence", Lines({"look", "go"})}});
    AddModule("PostLessonModule");
  }

  static ClassOpenPanel* Cover() {
    if (ClassOpenPanel* cover = UIManager::TryGetUI<ReadingClassOpenPanel>()) return cover;
    return UIManager::TryGetUI<VocabularyClassOpenPanel>();
  }
};

TEST_F(StartClassModuleTest, GreetsOnceThenTheCoverClearsTheStageAndTheLessonGoesOn) {
  Reach<StartClassModule>();
  // A Ref turns false once its panel is destroyed, which the wait for !cover below relies on; a
  // plain pointer would keep its old value.
  const Ref<ClassOpenPanel> cover = UIManager::TryGetUI<VocabularyClassOpenPanel>();
  ASSERT_TRUE(cover);
  EXPECT_TRUE(Contains(cover->_page->texture->name, "cat-choose"));
  EXPECT_EQ(cover->_info->GetText(), "") << "the word is not given away";

  Frames(2);
  const Vec3 book = cover->_book->Position();
  const Vec3 balloons = cover->_rightUp->Position();
  ASSERT_TRUE(PlayUntil([&] { return cover->_rightUp->Position() != balloons; }));
  ASSERT_EQ(Said().size(), 3) << "one of the greetings, and all of the end sentence";
  EXPECT_EQ(Said()[1] + Said()[2], "lookgo");

  Play(0.7);
  // The balloons take about 0.7 seconds to go 10 units along x and y, and the cover is gone some
  // 0.7 seconds later, about 1.4 after they first moved.
  EXPECT_NEAR(distance(cover->_rightUp->Position(), balloons + Vec3(10, 10, 0)), 0, 0.01);
  EXPECT_EQ(cover->_book->Position(), book) << "the book goes last";
  EXPECT_NEAR(SecondsUntil([&] { return !cover; }), 0.7, 0.1);
  EXPECT_LT(SecondsUntil([&] { return StartedModules().size() == 2; }), 0.5) << "no slide";
}

TEST_F(StartClassModuleTest, TheGreetingGoesByTheHourWhereTheLessonHasOneForIt) {
  using namespace std::chrono;
  const Texts byHour = {"morning_start", "afternoon_start", "evening_start", "start_sentence"};
  const Texts holiday = {"afternoon_start", "holiday_start"};
  const sys_days today = March / 5 / 2024;
  // Hours 3 and 4 fix the border between evening and morning: 3 still counts as evening. At 15 a
  // lesson without afternoon_start falls back to start_sentence. On 25 January 2020 holiday_start
  // wins over the afternoon line, while fifteen days later it no longer does.
  const struct {
    Texts sentences;
    int hour;
    sys_days day;
    const char* said;
  } kCases[] = {{byHour, 3, today, "evening_start"},
                {byHour, 4, today, "morning_start"},
                {byHour, 12, today, "afternoon_start"},
                {byHour, 18, today, "evening_start"},
                {{"morning_start", "start_sentence"}, 15, today, "start_sentence"},
                {holiday, 15, January / 25 / 2020, "holiday_start"},
                {holiday, 15, February / 9 / 2020, "afternoon_start"}};
  for (const auto& [sentences, hour, day, said] : kCases) {
    SetClock(hour, 0, day);
    log.clear();
    // The whole entry is replaced, which drops the fixture's sentences. Each key then gets one
    // line named after itself, so what is said tells which key was chosen.
    Config()["lessons"][0] = {{"session_name", "StartClassModule"}};
    for (const std::string& key : sentences) Config()["lessons"][0][key] = Lines({key});
    EXPECT_EQ(PlayLesson(), "-10");
    EXPECT_EQ(Said(), Texts{said}) << "at " << hour;
  }
}

TEST_F(StartClassModuleTest, AReadingLessonShowsItsFirstPageWithItsLine) {
  lesson["type"] = "reading";
  Reach<StartClassModule>();
  const ClassOpenPanel* cover = UIManager::TryGetUI<ReadingClassOpenPanel>();
  ASSERT_TRUE(cover);
  EXPECT_TRUE(Contains(cover->_page->texture->name, "page0"));
  EXPECT_EQ(cover->_info->GetText(), "This is page 0.");
  EXPECT_EQ(PlayLesson(), "-10");
}

TEST_F(StartClassModuleTest, TheDecorationsTakeTheTighterOfTheTwoScales) {
  Reach<StartClassModule>();
  const auto cover = UIManager::TryGetUI<VocabularyClassOpenPanel>();
  for (const auto& [room, scale] : {std::pair{Vec2(2, 3), 2.0f}, {Vec2(2, 0.5f), 0.5f}}) {
    // The panel's size is divided by the wanted scales: room (2, 3) makes ScalRect half as wide
    // and a third as high, and the smaller factor, 2, wins. With (2, 0.5) it is 0.5.
    cover->ScalRect->SetSize(cover->object->Size() / room);
    cover->SetBookInfo(nullptr, "", {});
    Frames(2);
    EXPECT_FLOAT_EQ(cover->_leftDown->LocalScale().x, scale);
  }
}

TEST_F(StartClassModuleTest, AMixedLessonHasNoCoverAndGoesOnAllTheSame) {
  lesson["type"] = "mix";
  EXPECT_TRUE(Reach<StartClassModule>().Greeter->IsShown());
  EXPECT_FALSE(Cover());
  Play(1);
  Shot("greeter");
  EXPECT_EQ(PlayLesson(), "-10");
  EXPECT_EQ(Said().size(), 3);
}

TEST_F(StartClassModuleTest, TheGreeterSlidesOffWithTheHillsWhileTheNextModuleFadesIn) {
  lesson["type"] = "mix";
  const Ref<SceneObject> greeter = Reach<StartClassModule>().Greeter;
  const float place = greeter->Position().x;
  // Running() changes before the greeter has left: 0.2 seconds on it is still sliding while the
  // new module is less than half opaque, and a second later it is destroyed.
  ASSERT_TRUE(PlayUntil([] { return !dynamic_cast<StartClassModule*>(Running()); }));
  Play(0.2);
  ASSERT_TRUE(greeter);
  EXPECT_GT(greeter->Position().x, place + 1);
  EXPECT_LT(Running()->object->Get<CanvasGroup>()->alpha, 0.5f);
  Play(1);
  EXPECT_FALSE(greeter);
  EXPECT_EQ(Running()->object->Get<CanvasGroup>()->alpha, 1);
}

TEST_F(StartClassModuleTest, ALessonWithoutWordsOrSentencesGoesOn) {
  SetWords({});
  Config()["lessons"][0] = {{"session_name", "StartClassModule"}};
  EXPECT_EQ(PlayLesson(), "-10");
  EXPECT_EQ(Logged("can't go on"), 0);
}

TEST_F(StartClassModuleTest, SkippedItTakesItsCoverAlong) {
  Reach<StartClassModule>();
  ASSERT_TRUE(Cover());
  LessonManager::S().ForceNextModule_OnDebugBtnDown();
  Reach<PostLessonModule>();
  EXPECT_FALSE(Cover());
}

TEST_F(StartClassModuleTest, WaitsAfterTheGreetingForAChildWhoHasGone) {
  const StartClassModule& module = Reach<StartClassModule>();
  // Asked for at the start, the pause takes hold after one line, the greeting, and before the end
  // sentence.
  LessonRoom::S().IsToPause = true;
  ASSERT_TRUE(PlayUntil([&] { return module.IsInPause; }));
  EXPECT_EQ(Said().size(), 1);

  LessonRoom::S().CancelFaceLost();
  PauseLatch::S().GoOn();
  LessonModule::Current()->OnUserBack();
  EXPECT_EQ(PlayLesson(), "-10");
  EXPECT_EQ(Said().size(), 3);
}

}  // namespace
}  // namespace nimbra
