/*
 * Plays the module that reads a book's pages aloud between a start and an end sentence, with music
 * playing along. Each Add appends one such module with its page range, and PlayLesson runs them in
 * turn. Heard shows the order of the pages, AwaitClip their timing. The music tests set BgmVolume
 * after the LessonManager exists and before page1 is read, then expect that value back when the
 * module ends or is skipped.
 */
#include <gmock/gmock.h>

#include "engine/draw/RawImage.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/sequence/LessonManager.h"
#include "nimbra/modules/reading/BooksReview.h"
#include "nimbra/sound/AudioManager.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class BooksReviewTest : public LessonTest {
 protected:
  void Add(const Texts& range = {}) {
    AddModule("BooksReview", {{"available_pages_range", range},
                              {"start_sentence", Lines({"start"})},
                              {"end_sentence", Lines({"end"})}});
  }
  void StartAtMusicLevel(float level) {
    StartLesson();
    ASSERT_TRUE(PlayUntil(LessonManager::IsCreated));
    Audio().BgmVolume = level;
  }
  static AudioManager& Audio() { return AudioManager::S(); }
};

TEST_F(BooksReviewTest, ReadsItsRangeAsGivenOrElseAllButTheCover) {
  Add({"2", "0", "2"});
  Add();
  // Page 3 does not exist here, so the range 1, 3 is given up as a whole and read like the empty
  // one above: page1, page2. The cover, page0, is heard only where a range names it.
  Add({"1", "3"});
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Heard(), ElementsAre("start", "page2", "page0", "page2", "end",  //
                                   "start", "page1", "page2", "end",           //
                                   "start", "page1", "page2", "end"));
  EXPECT_EQ(Logged("names page 3"), 1);
}

TEST_F(BooksReviewTest, PagesComeByTheirNumbersHoweverAServerSortsThem) {
  SetPageCount(11);
  Json& book = Config()["book_pages"];
  // A std::map orders its string keys as text, so 10 and 11 come before 2 in the rewritten book.
  std::map<std::string, Json> byText;
  for (const auto& [number, page] : book.items()) byText[number] = page;
  book = byText;
  Add();
  Add({"10", "2"});
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Transcript(), HasSubstr("start page1 page2 page3 page4 page5 page6 page7 page8 page9 "
                                      "page10 page11 end start page10 page2 end"));
}

TEST_F(BooksReviewTest, ABookWithoutPagesGoesStraightToTheEnd) {
  Config().erase("book_pages");
  Add();
  EXPECT_EQ(PlayLesson(), "-4");
  EXPECT_THAT(Heard(), ElementsAre("start", "end"));
}

TEST_F(BooksReviewTest, APageStaysAsLongAsItsReadingAndTwoSeconds) {
  Lines({"long"}, 6);
  // Page 2 now reads the 6-second line: it comes 4.5 seconds after page1, and the end follows
  // about 6 + 2 = 8 seconds later.
  Config()["book_pages"]["2"]["read_json"] = Config()["animojis"]["long"]["facetracking"];
  Add();
  SceneObject& module = *Reach().object;
  AwaitClip("page1");
  EXPECT_NEAR(AwaitClip("long"), 4.5, 0.1);
  EXPECT_EQ(module.Find("Page/Strip/Line")->Get<Text>()->GetText(), "This is page 2.");
  EXPECT_THAT(module.Find("Page/Photo/Picture")->Get<RawImage>()->texture->name,
              HasSubstr("page2"));
  EXPECT_NEAR(AwaitClip("end"), 7.9, 0.1);
}

TEST_F(BooksReviewTest, TheButtonSwitchesTheMusicButNeverOutlastsTheModule) {
  Add();
  StartAtMusicLevel(0.8f);
  AwaitClip("page1");
  EXPECT_TRUE(Audio().Music().IsPlaying());
  EXPECT_NEAR(Audio().Music().volume, 0.09, 0.01);
  // An odd number of taps leaves the music off, and it must still be off at the end line.
  for (const float volume : {0.0f, 0.09f, 0.0f}) {
    Tap("Music");
    EXPECT_FLOAT_EQ(Audio().Music().volume, volume);
  }

  AwaitClip("end");
  EXPECT_EQ(Audio().Music().volume, 0);
  EXPECT_FALSE(Running()->object->Find("Music")->IsShown());
  Play(1.2);
  EXPECT_FALSE(Audio().Music().IsPlaying());
  EXPECT_EQ(Audio().BgmVolume, 0.8f);
}

TEST_F(BooksReviewTest, LeavingEarlyPutsTheMusicLevelBack) {
  Add();
  AddModule("BookFeedbackModule");
  StartAtMusicLevel(0.8f);
  AwaitClip("page1");
  LessonManager::S().ForceNextModule_OnDebugBtnDown();
  Play(3);
  EXPECT_EQ(Audio().BgmVolume, 0.8f);
  EXPECT_FALSE(Audio().Music().IsPlaying());
}

}  // namespace
}  // namespace nimbra
