/*
 * Asks whether the child liked the book: the module says its start lines, waits for a tap on
 * ThumbUp or ThumbDown, plays the answer for that thumb if there is one, then the end line. Add
 * builds the lesson and registers the answers' lines, Reach and Play bring it to the question, Tap
 * answers it, and Likes reads what was reported as BookFeedback. What was heard tells which answer
 * was chosen.
 */
#include <gmock/gmock.h>

#include "engine/draw/RawImage.h"
#include "nimbra/modules/reading/BookFeedbackModule.h"
#include "nimbra/sound/AudioManager.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class BookFeedbackTest : public LessonTest {
 protected:
  // Answers come as JSON text; with an empty text the content has no answer key at all. The three
  // lines are registered whatever the answers name, so an id such as lost stays unknown.
  void Add(const std::string& answers, const Texts& start = {"start"}) {
    Lines({"glad", "pity", "other"});
    Json content{{"start_sentence", Lines(start)}, {"end_sentence", Lines({"end"})}};
    if (!answers.empty()) content["answer"] = *ParseJson(answers);
    AddModule("BookFeedbackModule", content);
  }
  std::vector<bool> Likes() const { return Reported<bool>(E_DATA_TYPE::BookFeedback, "IsGood"); }
};

struct Thumb {
  std::string name;
  std::string answers;
  bool up;
  std::vector<std::string> heard;
};

class ThumbTest : public BookFeedbackTest, public testing::WithParamInterface<Thumb> {};

TEST_P(ThumbTest, IsReportedAndTheLessonGoesOn) {
  Add(GetParam().answers);
  Reach();
  // Long enough for the thumbs to take a tap; with four start lines that begins between 1.2 and
  // 2.2 seconds, as a test below shows.
  Play(3);
  Tap(GetParam().up ? "ThumbUp" : "ThumbDown");
  ASSERT_TRUE(PlayUntil([&] { return Heard().back() == "end"; }, 2));
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Likes(), ElementsAre(GetParam().up));
  EXPECT_EQ(Heard(), GetParam().heard);
}

// Two entries answer a thumb_up. The first one is played, so glad is heard and other is not.
constexpr char kBoth[] = R"([{"thumb_up": "glad"}, {"thumb_down": "pity"}, {"thumb_up": "other"}])";

INSTANTIATE_TEST_SUITE_P(
    Answers, ThumbTest,
    testing::Values(Thumb{"Up", kBoth, true, {"start", "glad", "end"}},
                    Thumb{"Down", kBoth, false, {"start", "pity", "end"}},
                    Thumb{"NoneForThatThumb", R"([{"thumb_up": "glad"}])", false, {"start", "end"}},
                    Thumb{"UnknownId", R"([{"thumb_up": "lost"}])", true, {"start", "end"}},
                    Thumb{"OneThatIsEmpty",
                          R"([{"thumb_up": "", "thumb_down": "pity"}, {"thumb_up": "glad"}])",
                          true,
                          {"start", "glad", "end"}},
                    Thumb{"NoneAtAll", "", true, {"start", "end"}}),
    [](const auto& info) { return info.param.name; });

TEST_F(BookFeedbackTest, ALessonThatOnlyAsksForAThumbNeedsNoBook) {
  Config().erase("book_pages");
  Add(kBoth);
  Reach();
  Play(3);
  Shot("no-book");
  Tap("ThumbUp");
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Likes(), ElementsAre(true));
  EXPECT_EQ(Logged("[book_pages]"), 0);
}

TEST_F(BookFeedbackTest, AnIconThatTheLessonNamesIsShownBehindTheThumbs) {
  Add(kBoth, {"start1", "start2", "start3", "start4"});
  Config()["lessons"][0]["icon_image_name"] = "BooksReview";
  const Ref<SceneObject> icon = Reach().object->Find("Icon");
  Play(2.5);
  Shot("icon");
  ASSERT_TRUE(icon && icon->IsShown());
  EXPECT_LT(icon->SiblingIndex(), icon->Parent()->Find("ThumbUp")->SiblingIndex());
}

TEST_F(BookFeedbackTest, TakesOneTapOnceBothThumbsAreThereEvenWhileSheIsAsking) {
  Add(kBoth, {"start1", "start2", "start3", "start4"});
  Reach();
  // At 1.2 seconds a tap does nothing; at 2.2 the first thumb counts and the second is ignored.
  // The tap also cuts the asking short: start4 is not heard.
  Play(1.2);
  Tap("ThumbUp");
  EXPECT_THAT(Likes(), IsEmpty());
  Play(1);
  Tap("ThumbDown");
  Tap("ThumbUp");
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Likes(), ElementsAre(false));
  EXPECT_THAT(Heard(), ElementsAre("start1", "start2", "start3", "pity", "end"));
}

TEST_F(BookFeedbackTest, TheBookLeafsThroughItsPagesOnceAThumbWasTapped) {
  Add(kBoth);
  SceneObject& module = *Reach().object;
  // Looks the picture up on each call, since the page shown changes: page1 at 0.1 seconds after
  // the tap, page2 at 1.5.
  const auto seen = [&] {
    const auto& picture = module.Find("Book/Plate/Window/Cover")->Get<RawImage>()->texture;
    return picture ? picture->name : "";
  };
  Play(3);
  Tap("ThumbDown");
  Play(0.1);
  EXPECT_THAT(seen(), HasSubstr("page1"));
  Play(1.4);
  EXPECT_THAT(seen(), HasSubstr("page2"));
}

TEST_F(BookFeedbackTest, WaitsForAThumbAsLongAsItTakesAndTheMascotAsksAgain) {
  Add(kBoth);
  Reach();
  // The mascot's questions do not show in Heard(), which still holds start alone after three of
  // them and 300 more seconds; hence the look at its voice.
  for (int question = 0; question < 3; ++question) {
    EXPECT_TRUE(PlayUntil([] { return AudioManager::S().ZibboVoice().IsPlaying(); }, 20));
    EXPECT_TRUE(PlayUntil([] { return !AudioManager::S().ZibboVoice().IsPlaying(); }, 5));
  }
  Play(300);
  EXPECT_THAT(Heard(), ElementsAre("start"));
  Tap("ThumbUp");
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Likes(), ElementsAre(true));
}

}  // namespace
}  // namespace nimbra
