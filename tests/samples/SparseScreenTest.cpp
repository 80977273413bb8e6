// Screens of somebody else's, which lack what a game can do without.
#include <regex>

#include "engine/core/Assets.h"
#include "engine/io/Files.h"
#include "tests/stage/nimbra/LessonTest.h"
#include "tests/stage/nimbra/Samples.h"

namespace nimbra {
namespace {

// One case: the module to play, the one screen to change for it, and the attributes to take out of
// that screen. The screen may be a part that the module uses rather than its own, so a module can
// have several cases.
struct SparseScreen {
  const char* module;
  const char* screen;  // below "resources/"
  std::vector<std::string> lacks;
};

// Each name must be an attribute that the screen's file really has, or DefineSparsely fails the
// test. A field without which the module can't be played belongs in the slips further down
// instead.
const SparseScreen kScreens[] = {
    {"BooksReview", "LessonModule/BooksReview", {"Figures"}},
    {"BookFeedbackModule", "LessonModule/BookFeedbackModule", {"Friend", "Confetti", "Others"}},
    {"BubbleTouchGameModule", "LessonModule/BubbleTouchGameModule", {"School", "StarCounter"}},
    {"DrawingLessonModule", "LessonModule/DrawingLessonModule", {"Figures"}},
    {"FillWordGameModule", "LessonModule/FillWordGameModule", {"Friend", "Artists", "BgSprites"}},
    {"FlipCardGameModule", "LessonModule/FlipCardGameModule", {"LessonText"}},
    {"FlipCardGame_LV", "LessonModule/Cards/Memory", {"WinEffect"}},
    {"GalleryGameModule_3Selects", "LessonModule/Gallery/Frame", {"Figures"}},
    {"GalleryGameModule_3Selects", "LessonModule/Gallery/Rooms", {"Colors"}},
    {"PhotoAlbumGameModule", "LessonModule/PhotoAlbumGameModule", {"Desk", "Stickers"}},
    {"PuzzleGameModule", "LessonModule/Puzzle/Room", {"Line"}},
    {"QuestionAnswer", "LessonModule/QuestionAnswer", {"Friend"}},
    {"SelectCorrectFirstLetterModule",
     "LessonModule/SelectCorrectFirstLetterModule",
     {"Wall", "Photos", "Zibbo", "Block"}},
    {"SelectCorrectFirstLetterModule", "LessonModule/FirstLetter/Slot", {"text"}},
    {"ShipitGameModule", "LessonModule/Parts/CargoCard", {"Frame", "Effect"}},
    {"TrainGameLessonModule_L1", "Props/Railway/Railway", {"Suns", "Crowd"}},
    {"VocabReviewReadingModule",
     "LessonModule/VocabReviewReadingModule",
     {"Radio", "Parrot", "Flowers"}},
    {"VocabularyTrainGameModule", "LessonModule/VocabularyTrainGameModule", {"layOut"}},
    {"VocabularyTrainGameModule", "Props/Railway/Railway", {"Clouds"}},
    {"VoiceActingModule", "LessonModule/VoiceActingModule", {"Window"}},
    {"WhoIsTrueGameModule", "LessonModule/Monsters/Monster", {"Back"}},
    {"ZibboGetBigerGameModule", "LessonModule/ZibboGetBigerGameModule", {"EffectZibo", "Mark"}},
    {"ZibboRun_Reading", "LessonModule/ZibboRun_Reading", {"floodText", "Effect_win", "Tears"}},
    {"ZibboRun_Reading", "LessonModule/Race/Runner", {"Skeleton"}},
};

class SparseScreenTest : public LessonTest, public testing::WithParamInterface<SparseScreen> {
 protected:
  // Reads the shipped screen, cuts the fields out of its text and defines the result under the
  // same path. It asks the current stage for the folder, so it comes after Restart, and it must
  // come before PlayCourse for the module to meet the changed screen.
  void DefineSparsely() {
    const std::string path = std::string(GetParam().screen) + ".xml";
    // value() throws if there is no such file, so a wrong path in the table can't pass unnoticed.
    std::string text = ReadFile(Stage::Current().Options().resources / path).value();
    for (const std::string& field : GetParam().lacks) {
      // For "Friend" this turns <A Friend="F" Line="L"/> into <A Line="L"/>, in every element of
      // the screen that has it. The blank at the front is part of the match, so an attribute like
      // BestFriend stays whole.
      const std::string without =
          std::regex_replace(text, std::regex("\\s" + field + "=\"[^\"]*\""), "");
      // A field that the screen no longer has would make the case test nothing.
      EXPECT_NE(without, text) << field;
      text = without;
    }
    BuiltIn().Define(path, text);
  }
};

TEST_P(SparseScreenTest, ItIsPlayedToItsEndByAChildWhoIsRightAndOneWhoErrs) {
  for (const ChildKind kind : {ChildKind::Right, ChildKind::Wrong}) {
    Restart(DefaultOptions());
    host.calls.clear();
    DefineSparsely();
    EXPECT_EQ(PlayCourse(CourseOfOnly(GetParam().module), kind), "0");
    // The exit code alone doesn't show this: a course can end with "0" although a complaint was
    // logged, as the Applause case below does.
    EXPECT_EQ(Logged("Exception"), 0);
    EXPECT_EQ(Logged("is passed over"), 0);
  }
}

INSTANTIATE_TEST_SUITE_P(Modules, SparseScreenTest, testing::ValuesIn(kScreens),
                         [](const auto& screen) {
                           const std::string file = screen.param.screen;
                           // "LessonModule/Gallery/Frame" gives GalleryGameModule_3Selects_Frame,
                           // which keeps the cases of one module apart. The inner brackets make a
                           // std::string first, as two C strings can't be added.
                           return screen.param.module + ("_" + file.substr(file.rfind('/') + 1));
                         });

// Takes the last item off a list in the shipped screen. The quote in `items` ties the match to the
// end of the list, and `fewer` puts it back: `; Card1; Card2"` becomes `; Card1"`. If the text
// weren't found, the game would have enough items and the missing complaint would fail the test.
TEST_F(LessonTest, AGameWhoseListIsTooShortToBePlayedSaysSo) {
  const struct {
    const char *module, *items, *fewer, *complaint;
  } cases[] = {
      {"ShipGameLessonModule_L1", "; Card2\"", "\"", "needs 3 cards, has 2"},
      {"TrainGameLessonModule_L1", "; Card4\"", "\"", "needs 5 cards, has 4"},
      {"CatchingThiefGameModule", "; Wheel1\"", "\"", "needs 2 wheels, has 1"},
  };
  for (const auto& [module, items, fewer, complaint] : cases) {
    SCOPED_TRACE(module);
    Restart(DefaultOptions());
    const std::string path = Format("LessonModule/{0}.xml", module);
    BuiltIn().Define(path,
                     Replace(*ReadFile(Stage::Current().Options().resources / path), items, fewer));
    EXPECT_EQ(PlayCourse(CourseOfOnly(module), ChildKind::Right), "-4");
    EXPECT_EQ(Logged(complaint), 1);
  }
}

// Whoever changes a screen makes slips. None may take the app down or leave the child standing.
TEST_F(LessonTest, ASlipInAScreenIsNamedWithItsLineAndTheCourseEnds) {
  // `text` is replaced by `slip`, which either misspells an attribute or leaves it out. Where a
  // complaint holds a number, it is the line in the shipped file, so lines added above that
  // element change what is expected here. An unknown field of the Animator lets the course go on
  // to "0"; the other slips end it with "-4".
  const struct {
    const char *module, *screen, *text, *slip, *complaint, *code;
  } cases[] = {
      {"WhatIsThisModule", "LessonModule/Parts/Applause", " clips=", " clip=",
       "LessonModule/Parts/Applause.xml:5: clip: Animator has no such field", "0"},
      {"BooksReview", "LessonModule/BooksReview",
       "<WordMarker Line=", "<WordMarker Lines=", "Lines: WordMarker has no such field", "-4"},
      {"BooksReview", "LessonModule/Book/Marker", " Stroke=\"Stroke\"", "",
       "LessonModule/Book/Marker.xml:3: WordMarker needs Stroke", "-4"},
      {"PuzzleGameModule_L1", "Props/Jigsaw/Board", " DragTrans=\"DragPanel\"", "",
       "Props/Jigsaw/Board.xml:4: Jigsaw needs DragTrans", "-4"},
      {"SentenceGameModuleTest", "LessonModule/SentenceGameModuleTest", " ContentGO=\"Deal\"", "",
       "SentenceGameModuleTest needs ContentGO", "-4"},
      {"VocabularyShipGameModule", "LessonModule/Ship/Sea", " StartPos=\"Left\"", "",
       "VocabularyShipGameModule is passed over", "-4"},
  };
  for (const auto& [module, screen, text, slip, complaint, code] : cases) {
    SCOPED_TRACE(std::string(screen) + " without" + text);
    Restart(DefaultOptions());
    const std::string path = Format("{0}.xml", screen);
    const std::string whole = *ReadFile(Stage::Current().Options().resources / path);
    const std::string changed = Replace(whole, text, slip);
    // Guards against a shipped screen that no longer holds the text, in which case no slip would
    // be made.
    EXPECT_NE(changed, whole);
    BuiltIn().Define(path, changed);
    EXPECT_EQ(PlayCourse(CourseOfOnly(module), ChildKind::Right), code);
    // The same complaint may come more than once in a course, unlike the one about short lists
    // above.
    EXPECT_GE(Logged(complaint), 1);
  }
}

}  // namespace
}  // namespace nimbra
