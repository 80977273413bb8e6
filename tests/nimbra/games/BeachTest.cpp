/*
 * Checks the game in which the words of a sentence are washed into the sea and dragged back to
 * their slots. The tests write the pages, add one of the two levels, wait until the words can be
 * touched and then drag them one by one. Level one reports each drop, while the other level
 * reports none and is judged by its clips and by where the words lie. Pages have to be set before
 * the game is added, and tests that loop over several lessons empty the lesson list before each.
 */
#include "engine/io/Files.h"
#include "engine/io/Preferences.h"
#include "engine/ui/Input.h"
#include "nimbra/games/beach/LowScorePages.h"
#include "nimbra/props/beach/Beach.h"
#include "nimbra/sound/AudioManager.h"
#include "tests/nimbra/games/BookGameTest.h"
#include "tests/stage/engine/MediaFiles.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using Pages = std::vector<int>;

constexpr char kBeach[] = "SandBeachGameModule";
constexpr char kLevelOne[] = "SandBeachGameModule_L1";

class BeachTest : public BookGameTest {
 protected:
  BeachTest() { lesson["type"] = "reading"; }

  // Once its words have been washed away.
  Beach& AwaitWords() {
    Beach& beach = *Reach().object->FindBelow<Beach>();
    // One touchable word is enough. In a long sentence only as many words leave their slots as the
    // sea has points, so a wait for all of them might not end.
    SecondsUntil([&] { return std::ranges::any_of(beach.Words, &BeachWord::CanBeTouched); });
    return beach;
  }

  static Texts TextsOf(const Beach& beach) {
    Texts texts;
    for (const BeachSlot* slot : beach.Slots) texts.push_back(slot->text);
    return texts;
  }

  // The hand may refuse while a word is out of reach, so the drag is tried again until it is
  // accepted. Waiting for the hand afterwards makes sure that the drop has happened before a test
  // looks at the result.
  void Drag(BeachWord* word, const BeachSlot* slot) {
    SecondsUntil([&] { return Service<Hand>().Drag(*word->object, *slot->object); });
    AwaitHand();
  }
};

TEST_F(BeachTest, TheScoresAndTheRangeChooseThePages) {
  const struct {
    std::vector<float> scores;
    std::optional<Pages> range;
    Pages levelTwo, levelOne;
  } cases[] = {{{0, 0.5, 0.2, 0.2, 0.9}, {}, {2, 3, 1, 4}, {2, 3, 1, 4}},
               {{1, 1, 0.5, 1}, {}, {2, 1, 3}, {2, 1, 3}},
               {{1, 1, 1}, Pages{2}, {1, 2}, {1, 2, 1, 2}},
               {{1, 0.2, 0.9, 1, 1, 1, 1}, Pages{6, 0, 2, 5, 3, 4}, {6, 2, 5, 3}, {2, 3, 4, 5}},
               {{1, 1, 1, 1, 1}, Pages{3, 4}, {3, 4}, {1, 1, 1, 1}},
               {{1, 1, 1, 1, 1}, Pages{3}, {3}, {3}},
               {{}, {}, {}, {}}};
  // Pages come by rising score, equal scores keep their order, and page 0 is left out. In the
  // first case 0.2, 0.2, 0.5 and 0.9 give pages 2, 3, 1, 4. In the fourth, level two takes the
  // range in its own order without page 0 and stops after four, 6, 2, 5, 3, while level one sorts
  // the same pages by score.
  for (const auto& [scores, range, levelTwo, levelOne] : cases) {
    const BookScores book{scores, range, [](int page) { return page == 0; }};
    EXPECT_EQ(GetLowScoreIndex(book, 4), levelTwo);
    EXPECT_EQ(GetLowScoreIndex_LV(book, 4), levelOne);
  }
  EXPECT_EQ(Logged("sentence game round number is bigger than pages number"), 4);
}

TEST_F(BeachTest, EqualWordsTradePlacesButNeverShareOneAndLevelOneReportsEachDrop) {
  SetPages({"'Tom's big cat, the cat!'"});
  GivePageWords(1);
  Add(kLevelOne);
  Beach& beach = AwaitWords();
  // Level one strips quotes, comma and exclamation mark from the ends of a word but keeps the
  // apostrophe inside Tom's. The assertion stops the test here because the indices below need all
  // five words.
  ASSERT_THAT(TextsOf(beach), ElementsAre("Tom's", "big", "cat", "the", "cat"));
  EXPECT_EQ(beach.Words[0]->Point, beach.Sea->PointList[3]);
  Frames(2);
  EXPECT_TRUE(HandShows());

  // Words 2 and 4 are both cat, so either may lie in either slot.
  Drag(beach.Words[2], beach.Slots[4]);
  EXPECT_FALSE(HandShows());
  // Slot 4 is taken now, so even the fitting word is turned away: it is reported as wrong and four
  // words stay away.
  Drag(beach.Words[4], beach.Slots[4]);
  EXPECT_EQ(beach.WordsAway(), 4);
  Drag(beach.Words[4], beach.Slots[2]);
  EXPECT_EQ(beach.WordsAway(), 3);

  Texts drops;
  for (const Json& drop : Reports(E_DATA_TYPE::SentenceGame))
    drops.push_back(TextOf(drop["Word"]) + (drop["IsCorrect"] == true ? "+" : "-"));
  EXPECT_THAT(drops, ElementsAre("cat+", "cat-", "cat+"));
}

TEST_F(BeachTest, AWordThatIsOverItsPlaceWhenTheFocusGoesCountsAsPlaced) {
  SetPages({"Go on!", "Go on!", "Go on!", "Go on!"});
  Add(kLevelOne);
  const Beach& beach = AwaitWords();
  Service<Input>().Press(*ReachablePoint(*beach.Words[0]->object));
  Frames();
  Service<Input>().Move(ScreenCenter(*beach.Slots[0]->object));
  Frames();
  // The finger is never lifted. Losing the focus has to end the drag as a drop at the place the
  // word has reached, or it would hang between sea and slot.
  stage->focusChanged(false);
  Frames();
  EXPECT_EQ(beach.WordsAway(), 1);
  ASSERT_THAT(Reports(E_DATA_TYPE::SentenceGame), SizeIs(1));
  EXPECT_EQ(Reports(E_DATA_TYPE::SentenceGame)[0]["IsCorrect"], true);
}

TEST_F(BeachTest, APressSaysTheWordAndThePageWaitsForTheLastOne) {
  SetPages({"The\ndog.", "", "Go", "On"});
  Lines({"the"}, 3);
  // The entry with spaces and a small letter still fits the word The, whereas dog does not fit the
  // word with its full stop, whose drop adds no clip.
  PageData(1)["words"] = {{" the ", "the"}, {"dog", "the"}};
  Add(kBeach, Texts{"1", "2", "3"});
  Beach& beach = AwaitWords();
  ASSERT_THAT(TextsOf(beach), ElementsAre("The", "dog."));
  Drag(beach.Words[1], beach.Slots[1]);
  EXPECT_THAT(Heard(), ElementsAre("start", "page1"));
  Drag(beach.Words[0], beach.Slots[0]);
  // The next page is not read until the clip of the last word has had its time.
  EXPECT_NEAR(AwaitClip("page2"), 2.7, 0.2);

  Seat(ChildKind::Right);
  EXPECT_EQ(PlayLesson(), "0");
  // Page 2 has an empty line and is read all the same. Level one would pass over it.
  EXPECT_THAT(Heard(), ElementsAre("start", "page1", "the", "page2", "page3", "end"));
  EXPECT_THAT(Reports(E_DATA_TYPE::SentenceGame), IsEmpty());
}

TEST_F(BeachTest, ASignIsAWordButADashIsNoneAndPolishIsNotSaidAsPolish) {
  SetPages({"Polish & polish – now !"});
  Lines({"from Poland", "rub"});
  // Case alone does not prevent a match, so both entries could serve for polish. The exact
  // spelling has to win, which makes the clip rub and not the one about Poland.
  PageData(1)["words"] = {{"Polish", "from Poland"}, {"polish", "rub"}};
  Add(kBeach, Texts{"1"});
  Beach& beach = AwaitWords();
  ASSERT_THAT(TextsOf(beach), ElementsAre("Polish", "&", "polish", "now"));
  Drag(beach.Words[2], beach.Slots[2]);
  EXPECT_EQ(Heard().back(), "rub");
}

TEST_F(BeachTest, TheMascotAsksOnceMoreAfterTheTeacherUnlessAWordHasFoundItsPlace) {
  // Plays a tone of three seconds over the mascot, as a teacher's message would be, and lets half
  // a second of it pass.
  const auto cutHimShort = [this] {
    Play(0.5);
    WriteFile(CacheFolder() / "hello", Tone(3));
    AudioManager::S().PlatformPlayAudio(CacheFolder() / "hello");
    Play(0.5);
  };
  const auto asks = [] {
    return std::ranges::any_of(
        AudioManager::S().object->FindAllBelow<AudioSource>(), [](const AudioSource* source) {
          return source->IsPlaying() && source->clip->Name() == "Sound/SandBeach/SandBeach_Zibbo";
        });
  };
  for (const bool wordIsPlaced : {false, true}) {
    Config()["lessons"] = Json::array();
    SetBook(3);
    Add(kBeach);
    Beach& beach = *Reach().object->FindBelow<Beach>();
    SecondsUntil(asks);
    cutHimShort();
    if (wordIsPlaced) {
      Drag(beach.Words[0], beach.Slots[0]);
    } else {
      EXPECT_FALSE(asks());
      // About 2.5 seconds of the tone are left at this point, and he starts again shortly after it
      // ends.
      EXPECT_NEAR(SecondsUntil(asks), 2.7, 0.2);
      cutHimShort();
    }
    // Five seconds outlast the rest of the tone, so a further request would be noticed here.
    for (int second = 0; second < 5; ++second, Play(1)) EXPECT_FALSE(asks());
    EXPECT_TRUE(beach.object->Find("Sign")->IsShown());
    Seat(ChildKind::Right);
    EXPECT_EQ(PlayLesson(), "0");
    Seat(ChildKind::Silent);
  }
}

TEST_F(BeachTest, ALongSentenceStaysWithinReachAndKeepsTheWordsThatFindNoPoint) {
  SetPages({Join(Texts(30, "seashell"), " "), "a", "b", "c"});
  Add(kBeach, Texts{"1"});
  Beach& beach = AwaitWords();
  // The sea takes one word for each of its points, and the rest of the thirty remain in the
  // sentence.
  EXPECT_EQ(beach.WordsAway(), beach.Sea->PointList.size());
  for (const BeachSlot* slot : beach.Slots) {
    EXPECT_TRUE(beach.FixationTextParent->LocalRect().Contains(slot->object->LocalPosition()));
    // A word that stays in its slot cannot be dragged, and its slot takes no other word. If the
    // two flags differed, a slot could be filled twice or never.
    EXPECT_EQ(slot->CanEnter, slot->word->CanDrag);
  }
  Seat(ChildKind::Right);
  EXPECT_EQ(PlayLesson(), "0");
}

TEST_F(BeachTest, WordsInTheSeaAreEquallyLargeAndCoverNoOther) {
  for (const char* line : {"Monkey surprises everybody with strawberry sandwiches.",
                           "Bear rides his beautiful bicycle around the whole playground."}) {
    SCOPED_TRACE(line);
    SetPages({line, "a", "b", "c"});
    Config()["lessons"] = Json::array();
    Add(kBeach, Texts{"1"});
    const Beach& beach = AwaitWords();
    Frames(2);
    const float scale = beach.Words[0]->object->LocalScale().x;
    for (const BeachWord* word : beach.Words) {
      EXPECT_FLOAT_EQ(word->object->LocalScale().x, scale) << word->text;
      for (const BeachWord* other : beach.Words) {
        if (other == word) continue;
        const Vec2 tiles =
            scale * (word->object->Find("Tile")->Size() + other->object->Find("Tile")->Size()) /
            2.0f;
        const Vec2 apart =
            glm::abs(Vec2(word->object->LocalPosition() - other->object->LocalPosition()));
        // Two tiles overlap only if they are too close on both axes, so enough distance on one is
        // sufficient. Tiles 2 and 4 wide need centres more than 3 apart, which is half the sum of
        // their widths.
        EXPECT_TRUE(apart.x > tiles.x || apart.y > tiles.y) << word->text << " " << other->text;
      }
    }
    Seat(ChildKind::Right);
    EXPECT_EQ(PlayLesson(), "0");
  }
}

TEST_F(BeachTest, TheLinesOfASentenceDoNotTouch) {
  SetPages({"Bear rides his little blue bike to town.", "a", "b", "c"});
  Add(kBeach, Texts{"1"});
  const Beach& beach = AwaitWords();
  const SceneObject &first = *beach.Slots.front()->object, &last = *beach.Slots.back()->object;
  // The first and the last word stand on different lines. If the sentence fitted on one line, the
  // distance would be 0 and the check would fail as well.
  EXPECT_GT(first.LocalPosition().y - last.LocalPosition().y,
            beach.Words[0]->object->Find("Side")->Size().y * first.LocalScale().y);
}

TEST_F(BeachTest, NoWordLiesDryAtEbb) {
  SetPages({"He takes a boat across the pond.", "a", "b", "c"});
  Add(kBeach, Texts{"1"});
  const Beach& beach = AwaitWords();
  const SceneObject& sea = *beach.object->Find("WhaterDown");
  float driest = 0;
  for (int frame = 0; frame < 200; ++frame, Frames()) {
    for (const BeachWord* word : beach.Words) {
      const Vec3 top = word->object->ToWorld({0, word->object->LocalRect().max.y, 0});
      // Positive only when the top of a word lies below the lower edge of the water. With the edge
      // at -100, a top at -90 gives -10 and leaves the maximum at 0, while a top at -110 gives 10.
      // Since the maximum starts at 0, the exact comparison below is sound.
      driest = std::max(driest, sea.LocalRect().min.y - sea.ToLocal(top).y);
    }
  }
  EXPECT_EQ(driest, 0);
}

TEST_F(BeachTest, EachPageGetsOneBigWaveOfTheSameHeight) {
  SetPages({"a", "b", "c", "d"});
  Add(kBeach);
  Surf& sea = *Reach().object->FindBelow<Surf>();
  for (int page = 0; page < 3; ++page) {
    Beach& beach = AwaitWords();
    // The swell stays at 3 while the word is out and falls to 1 once it is placed. Each page has a
    // single word, so one drag completes it.
    EXPECT_EQ(sea.Swell(), 3);
    Drag(beach.Words[0], beach.Slots[0]);
    Frames();
    EXPECT_EQ(sea.Swell(), 1);
  }
}

TEST_F(BeachTest, LevelOnePassesOverPagesWithoutWordsAndABookOfNoOthers) {
  SetPages({"...", "", "Go!", "?"});
  Add(kLevelOne);
  Seat(ChildKind::Wrong);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Heard(), ElementsAre("start", "page3", "end"));

  // Page 3 was the last one with a word, so now there is nothing to play and the lesson ends with
  // -4.
  PageData(3)["line"] = "";
  EXPECT_EQ(PlayLesson(), "-4");

  SetPages({"...", "", "Go!", "On!", "Up!", "In!"});
  EXPECT_EQ(PlayLesson(), "0");
  // The clips of the earlier lesson are still in the list: its one page and the four with words
  // from this book.
  EXPECT_THAT(HeardLike("page"), SizeIs(1 + 4));
}

}  // namespace
}  // namespace nimbra
