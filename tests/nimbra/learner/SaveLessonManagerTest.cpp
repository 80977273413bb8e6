#include <gmock/gmock.h>

#include "engine/io/Preferences.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "nimbra/schema/lecture.pb.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using enum LESSON_TYPE;

class SaveLessonManagerTest : public SystemTest {
 protected:
  SaveLessonManager& StartAppAs(const std::string& learner) {
    Restart(DefaultOptions());
    ApplicationManager::S().UserData = std::make_shared<Lecture::AppUserData>();
    ApplicationManager::S().UserData->set_savepath("/data/u/" + learner);
    return SaveLessonManager::S();
  }
};

TEST_F(SaveLessonManagerTest, ALessonThatWasLeftGoesOnForThatLearnerUntilItIsFinished) {
  EXPECT_FALSE(StartAppAs("ann").IsNotFinishLastLesson(""));
  SaveLessonManager::S().StartLesson("L1");
  SaveLessonManager::S().StartModule("A", 4, 6, 9, 3);

  EXPECT_FALSE(StartAppAs("ben").IsNotFinishLastLesson("L1"));
  SaveLessonManager& progress = StartAppAs("ann");
  EXPECT_FALSE(progress.IsNotFinishLastLesson("L2"));
  EXPECT_TRUE(progress.IsNotFinishLastLesson("L1"));
  EXPECT_EQ(progress.CurrentModuleName, "A");
  EXPECT_EQ(progress.SavedModuleIndex, 4);
  EXPECT_EQ(progress.SavedModulePosition, 6);
  EXPECT_EQ(progress.AllFlyNum, 3);
  EXPECT_EQ(progress.CurrentGetStars, 0);

  progress.FinishLesson();
  EXPECT_FALSE(StartAppAs("ann").IsNotFinishLastLesson("L1"));
  EXPECT_EQ(Prefs().GetInt("annIsFinish"), 1);
}

TEST_F(SaveLessonManagerTest, SeriesAreStoredAsFloatsUnderTheirKeys) {
  SaveLessonManager& progress = StartAppAs("7");
  progress.InitUserReadingScore(Reading, 3);
  progress.InitUserReadingScore(Reading, 8);
  progress.SetUserReadingScore(Reading, 1, 0.5f);
  progress.SetUserReadingScore(Reading, 7, 0.8f);
  progress.SetUserBestTurn(Mix, 0, 2);
  EXPECT_THAT(progress.UserReadingScore.GetTypeSerialValues(Reading),
              testing::ElementsAre(1, 0.5f, 1, 0));

  progress.StartModule("A", 1, 1, 0, 1);
  EXPECT_EQ(Prefs().GetInt("7ReadingUserReadingScoreCount"), 4);
  EXPECT_EQ(Prefs().GetInt("7VocabularyUserReadingScoreCount", -1), 0);
  EXPECT_EQ(Prefs().GetFloat("7_Reading_UserReadingScore_7"), 0.8f);
  EXPECT_EQ(Prefs().GetFloat("7_Mix_UserBestTurn_0"), 2);
}

TEST_F(SaveLessonManagerTest, ALessonThatGoesOnKnowsHowItsPagesWere) {
  SaveLessonManager& left = StartAppAs("ann");
  left.StartLesson("L1");
  left.InitUserReadingStar(Reading, 3);
  left.SetUserReadingStar(Reading, 1, 3);
  left.SetUserReadingStar(Reading, 2, 2);
  left.RememberTake("A/Word_0/", "dog");
  left.RememberTake("A/Word_0/", "ice cream");
  left.StartModule("A", 4, 6, 9, 3);

  const auto starsAfterwards = [&] {
    SaveLessonManager& progress = StartAppAs("ann");
    progress.IsNotFinishLastLesson("L1");
    progress.InitUserReadingStar(Reading, 2);  // a page has gone
    progress.LoadReadings();
    return progress.UserReadingStar.GetTypeSerialValues(Reading);
  };
  EXPECT_THAT(starsAfterwards(), testing::ElementsAre(1, 3));
  SaveLessonManager::S().FinishLesson();
  EXPECT_THAT(starsAfterwards(), testing::ElementsAre(1, 1));
  EXPECT_THAT(SaveLessonManager::S().Recordings,
              testing::ElementsAre(testing::Pair("A/Word_0/", "ice cream")));
}

TEST_F(SaveLessonManagerTest, OneLessonsStarsDoNotShowInTheNext) {
  SaveLessonManager& progress = StartAppAs("ann");
  for (const bool finished : {true, false}) {
    progress.SetUserReadingStar(Reading, 0, 3);
    if (finished) progress.FinishLesson();
    if (!finished) progress.IsNotFinishLastLesson("next");
    progress.InitUserReadingStar(Reading, 2);
    EXPECT_THAT(progress.UserReadingStar.GetTypeSerialValues(Reading), testing::ElementsAre(1, 1));
  }
}

}  // namespace
}  // namespace nimbra
