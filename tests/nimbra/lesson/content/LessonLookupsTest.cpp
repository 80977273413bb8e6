/*
 * Checks what the lesson's content gives when it is asked for words, pages, sounds, credits and
 * skeletons, above all when keys are missing, empty or doubled. The tests load small JSON lessons
 * into the one shared LessonAssetsUrlManager, then query it and compare the answers, the logged
 * errors or the reports to the host. The later tests ask which words and pages a child could
 * confuse, and which choices may therefore lie side by side.
 */
#include <gmock/gmock.h>

#include "engine/draw/PictureFile.h"
#include "engine/draw/Texture.h"
#include "engine/io/Files.h"
#include "engine/motion/Skeleton.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/ContentRules.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;

// The manager is a singleton, so what one Configure loads stays until the next Init replaces it.
class LessonLookupsTest : public SystemTest {
 protected:
  // Takes the members of "config" without the outer braces; text that is not valid JSON throws.
  void Configure(const std::string& members) {
    lesson.Init(Json::parse("{\"config\":{" + members + "}}"));
  }

  LessonAssetsUrlManager& lesson = LessonAssetsUrlManager::S();
};

// Three words make the lookup walk the numbers 0 to 2, so key 2 is missed and key 3 is not
// reached. A gap yields an empty text in its place, which keeps the other words at their numbers.
TEST_F(LessonLookupsTest, WhatIsMissingIsEmptyAndLoggedOnce) {
  Configure(
      R"("words": {"0": {"name": "cat", "study_state": "Today"}, "1": {"study_state": "studied"},
                         "3": {"name": "cow", "study_state": "today"}})");
  // The second pass repeats the same lookups, yet the list of errors below holds one line for each
  // gap.
  for (int twice = 0; twice < 2; ++twice) {
    EXPECT_THAT(lesson.GetAllWords(), ElementsAre("cat", "", ""));
    EXPECT_EQ(lesson.GetWordID(0), "");
  }
  EXPECT_THAT(errors,
              ElementsAre("Word 1 has no [name]", "[words] data does not contain the key: 2"));
  // "Today" with a capital counts like "today"; word 3 is left out because the numbers end at 2.
  EXPECT_THAT(lesson.GetTodayWordIndex(), ElementsAre(0));
  EXPECT_THAT(lesson.GetStudiedWordIndex(), ElementsAre(1));

  EXPECT_EQ(lesson.GetStoryPageLineUrl(-1), "");
  EXPECT_TRUE(lesson.GetModuleJsonData(5).is_null());
  EXPECT_FALSE(lesson.PhonemeExist(0));
  EXPECT_EQ(lesson.GetSpinePngName(0), "");
  // A lesson without "config" is refused outright, unlike the gaps above.
  EXPECT_THROW(lesson.Init(Json::parse("{}")), std::invalid_argument);
}

// Null and empty text count as absent, so the search goes on to the next key.
TEST_F(LessonLookupsTest, OfSeveralKeysTheFirstThatHoldsSomethingCounts) {
  Configure(R"(
    "words": {"0": {"normal_json": "json", "normal_proto": "proto", "alphabets": {"a": "small", "A": "big", "B": "", "b": "small"}},
              "1": {"normal_json": "json", "normal_proto": null, "slow_proto": "", "slow_json": "slow"}},
    "animojis": {"big": {"facetracking": "json", "facetracking_proto": "big.face"},
                 "small": {"audio": "small.mp3", "facetracking_proto": "", "facetracking": "small"}},
    "book_pages": {"0": {"pic": "pic", "pic_bg": "", "read_sound": "read", "read_proto": "read", "slow_proto": "", "slow_json": "slow"}, "1": {}},
    "spine_animation": {"json": "", "atlas": "", "png": ""},
    "teacher_brain": [{"face_not_detected_": []}, {"face_not_detected_": ["x"]}, {"face_not_detected_": ["y"]}])");
  EXPECT_EQ(lesson.GetLessonWordNormalJsonUrl(0), "proto");
  // normal_proto is null here, so normal_json steps in.
  EXPECT_EQ(lesson.GetLessonWordNormalJsonUrl(1), "json");
  EXPECT_EQ(lesson.GetLessonWordSlowJsonUrl(1), "slow");
  // Both spellings of the letter are present and the capital one wins, which leads to "big" and
  // its facetracking_proto.
  EXPECT_EQ(lesson.GetAlphabetJsonUrl(0, "a"), "big.face");
  // "B" is empty, so "b" leads to "small", whose empty facetracking_proto gives way to
  // facetracking.
  EXPECT_EQ(lesson.GetAlphabetJsonUrl(0, "b"), "small");
  EXPECT_EQ(lesson.GetAlphabetAudioUrl(0, "B"), "small.mp3");
  EXPECT_EQ(lesson.GetStoryPagePicUrl(0), "pic");
  EXPECT_EQ(lesson.GetSpineCount(), 0);
  EXPECT_EQ(lesson.GetStoryPageSlowAnimojiUrl(0), "slow");
  EXPECT_EQ(lesson.GetStoryPageSlowSoundUrl(0), "read");
  // The first entry holds an empty list, so the second is taken and the third is not reached.
  EXPECT_EQ(WriteJson(lesson.GetFaceNotDetectedSentence()), R"(["x"])");
  EXPECT_EQ(lesson.GetStoryPageSlowSoundUrl(1), "");
  // The fallbacks that succeeded above logged nothing; the one error comes from page 1, which has
  // no sound at all.
  EXPECT_THAT(errors, ElementsAre("No slow_sound or read_sound for animoji : 1"));
}

TEST_F(LessonLookupsTest, ReadsAPage) {
  Configure(R"("animojis": {"1": {}}, "book_pages": {
    "0": {"line": "\tHello\tworld\nagain \r\n", "order_in_week": " +3", "words": {"Apple": "1", "A": "2", "pEAR": "1"}},
    "1": {"order_in_week": "third", "picture_book_words": {}}, "2": {}})");
  // Blanks at both ends go and the inner tab becomes a space, but the line break inside stays.
  EXPECT_EQ(lesson.GetStoryPageLineUrl(0), "Hello world\nagain");
  EXPECT_TRUE(lesson.AnimojiExist(0, "apple"));
  // The word leads to animoji "2", which the lesson lacks, so AnimojiExist denies the same word
  // below.
  EXPECT_EQ(lesson.GetPageWordAnimoji(0, "a"), "2");
  for (const char* word : {"a", "pear", ""}) EXPECT_FALSE(lesson.AnimojiExist(0, word)) << word;
  EXPECT_FALSE(lesson.ContainsWords(1));
  // A sign and a leading space are accepted. An unreadable order leaves 0 and a missing one -1,
  // both with false; 99 shows that the value is overwritten in either case.
  for (const auto& [page, expected] : {std::pair(0, 3), {1, 0}, {2, -1}}) {
    int order = 99;
    EXPECT_EQ(lesson.GetBookPageOrder(page, order), page == 0);
    EXPECT_EQ(order, expected);
  }
}

// Words 1 and 2 have no spelling of their own, so they fall back to their names and do not disturb
// what word 0 left for the report.
TEST_F(LessonLookupsTest, ASeparateSpellingPutsTheNameIntoTheNextReport) {
  Configure(
      R"("words": {"0": {"name": "bat", "spell": "b-a-t"}, "1": {"name": "cat"}, "2": {"name": "cow", "spell": ""}})");
  EXPECT_EQ(lesson.GetLessonWordForASR(0), "b-a-t");
  EXPECT_EQ(lesson.GetLessonWordForASR(1), "cat");
  EXPECT_EQ(lesson.GetLessonWordForASR(2), "cow");
  UserDataManager::S().SendEval("{}");
  EXPECT_EQ(host.Heard("RecordNimbraEvent").at(0).Text(1), R"({"spell":"bat"})");
}

// The author comes from the settings and the illustrator from book_meta's card_illustrator; the
// values "no" sit under keys that must not be read. For book 2 the same card_illustrator key does
// not count.
TEST_F(LessonLookupsTest, CreditsFallBackAndGoWithTheirLesson) {
  lesson.Init(Json::parse(
      R"({"book_meta": {"card_illustrator": "Cy"}, "book_meta_2": {"book_author": "Bo", "card_illustrator": "no"},
                              "config": {"settings": {"book_author": "Al", "book_illustrator": "no"}}})"));
  EXPECT_EQ(lesson.GetBookAuthor(), "Al");
  EXPECT_EQ(lesson.GetBookIllustrator(), "Cy");
  EXPECT_EQ(lesson.GetBookAuthor(2), "Bo");
  EXPECT_EQ(lesson.GetBookIllustrator(2), "");
  // Loading a lesson without credits must not leave the old ones behind.
  Configure("");
  EXPECT_EQ(lesson.GetBookIllustrator(), "");
}

TEST_F(LessonLookupsTest, TheLessonsOwnSkeletonsComeInTwoForms) {
  Configure(R"("spine_animation": {"json": "http://c/a/s.json", "atlas": "http://c/a/s.atlas"})");
  EXPECT_EQ(lesson.GetSpineCount(), 1);
  EXPECT_EQ(lesson.GetSpineTxtName(0), "a___s.atlas");
  Configure(
      R"("spine_animation": {"z": {"json": "http://c/z/s.json"}, "b": {"txt": "http://c/b/s.txt"}})");
  EXPECT_EQ(lesson.GetSpineCount(), 2);
  // Number 1 is "b", the second in the document, though first in the alphabet; "txt" serves in
  // place of "atlas".
  EXPECT_EQ(lesson.GetSpineTxtName(1), "b___s.txt");
  Configure(R"("spine_animation": {"z": {}})");
  EXPECT_EQ(lesson.GetSpineCount(), 0);
}

TEST_F(LessonLookupsTest, AWordsSkeletonNeedsAllThreeFilesWhole) {
  Configure(R"("words": {"0": {"animation_square_json": "http://c/w/cat.json",
      "animation_square_atlas": "http://c/w/cat.atlas", "animation_square_png": "http://c/w/cat.png"}})");
  // The atlas declares a 4 by 4 picture, and the PNG is made in that size to match.
  const std::pair<const char*, std::string> files[] = {
      {"http://c/w/cat.json", R"({"bones": [{"name": "root"}], "animations": {"idle": {}}})"},
      {"http://c/w/cat.atlas", "cat.png\nsize: 4,4\nbody\n  xy: 0,0\n  size: 4,4\n"},
      {"http://c/w/cat.png", EncodePng(Texture({4, 4}).Read())}};
  for (const auto& [url, bytes] : files) WriteFile(DownloadManager::GetFilePath(url), bytes);

  const std::shared_ptr<Skeleton> skeleton = lesson.CreateWordSquareSDA(0);
  ASSERT_TRUE(skeleton && skeleton->Find("idle"));
  EXPECT_EQ(skeleton->Picture()->name, "cat");
  // The files are there for the square form alone, so the other form yields nothing.
  EXPECT_FALSE(lesson.CreateWordSDA(0));

  // Each file is removed, then left empty, then restored, so that one file at a time is at fault.
  for (const auto& [url, bytes] : files) {
    const std::filesystem::path file = DownloadManager::GetFilePath(url);
    DeleteFile(file);
    EXPECT_FALSE(lesson.CreateWordSquareSDA(0)) << "without " << url;
    WriteFile(file, "");
    EXPECT_FALSE(lesson.CreateWordSquareSDA(0)) << "empty " << url;
    WriteFile(file, bytes);
  }
}

// A blank after the comma and a negative fraction are fine; too few numbers, too many or letters
// give no point.
TEST(ContentRulesTest, APointIsExactlyTwoNumbers) {
  EXPECT_EQ(ContentRules::ParsePoint("640, -36.5"), Vec2(640, -36.5f));
  for (const char* text : {"", "10", "10,", "10,20,30", "x,y"}) {
    EXPECT_FALSE(ContentRules::ParsePoint(text)) << text;
  }
}

TEST_F(LessonLookupsTest, WhatNobodyCanTellApartIsAlike) {
  Configure(R"(
    "words": {"0": {"name": "A", "pic-cartoon-color": "apple"}, "1": {"name": "a", "pic-cartoon-color": "ant"},
              "2": {"name": "mum", "pic-cartoon-color": "mum"}, "3": {"name": "mother", "pic-cartoon-color": "mum", "pic-cartoon-live": "photo"},
              "6": {"name": "wave", "pic-cartoon-color": "mum", "animation_rectangular_jsonV2": "a", "animation_square_json": "waves"},
              "7": {"name": "hug", "pic-cartoon-color": "mum", "animation_rectangular_jsonV2": "b", "animation_square_json": "hugs"},
              "8": {"name": "kiss", "pic-cartoon-color": "mum", "animation_rectangular_jsonV2": "c"},
              "4": {"name": ""}, "5": {"name": ""}},
    "book_pages": {"0": {"line": "Run, rabbit, run!", "pic": "a"}, "1": {"line": "Run, rabbit – run!", "pic": "b"},
                   "2": {"line": "Stop!", "pic": "b"}, "3": {}, "4": {}})");
  EXPECT_TRUE(WordsReadAlike(0, 1) && WordsAreTwins(0, 1));
  // The same drawing makes twins of words that read differently. A photo on one side alone keeps
  // the photos apart.
  EXPECT_TRUE(!WordsReadAlike(2, 3) && WordsAreTwins(2, 3) && !PhotosAreTwins(2, 3));
  EXPECT_TRUE(WordsAreDrawnAlike(2, 3) && !WordsAreDrawnAlike(0, 1));
  // Different movements tell two words apart even though the drawing is the same.
  EXPECT_TRUE(WordsAreTwins(6, 7) && !MovingWordsAreTwins(6, 7));
  EXPECT_TRUE(MovingWordsAreTwins(3, 6) && MovingWordsAreTwins(8, 6)) << "one stands still";
  // Empty names do not match each other, yet a word is its own twin.
  EXPECT_TRUE(!WordsReadAlike(4, 5) && !WordsAreTwins(4, 5) && WordsAreTwins(5, 5));
  EXPECT_TRUE(PagesAreTwins(0, 1) && PagesAreTwins(1, 2) && PagesAreTwins(3, 3));
  // Page 1 is a twin of both 0 and 2, by its line and by its picture, but that does not make those
  // two twins.
  EXPECT_FALSE(PagesAreTwins(0, 2) || PagesAreTwins(3, 4));

  EXPECT_TRUE(ReadAlike("I’m here", " i'm here.") && ReadAlike("Ice-cream", "ice cream"));
  // An apostrophe inside a word counts, and texts without any letters match nothing, not even each
  // other.
  EXPECT_FALSE(ReadAlike("its", "it's") || ReadAlike("?", "!") || ReadAlike("", ""));
}

TEST_F(LessonLookupsTest, WordsThatSoundAlikeLieApartIfEnoughAreLeft) {
  Configure(R"(
    "words": {"0": {"name": "bee", "phonemes": [[["b", ["B"]], ["ee", ["IY"]]]]},
              "1": {"name": "B", "phonemes": [[["B", ["B", "IY"]]]]},
              "2": {"name": "cat", "phonemes": [[["c", ["K"]], ["at", ["AE", "T"]]]]},
              "3": {"name": "dog"}, "4": {"name": "pig", "phonemes": ["?"]},
              "5": {"name": "owl", "phonemes": [[["owl", [""]]]]}, "6": {"name": "ox", "phonemes": [[["ox", [""]]]]}})");
  // The sounds are compared in sequence: B and IY in two groups equal B and IY in one.
  EXPECT_TRUE(WordsSoundAlike(0, 1));
  // Missing, malformed or empty phonemes never make two words alike.
  EXPECT_FALSE(WordsSoundAlike(0, 2) || WordsSoundAlike(3, 4) || WordsSoundAlike(5, 6));
  // Word 1 goes and two remain, which is enough. In the next line just one would remain, so the
  // list comes back whole.
  EXPECT_EQ(ApartByEar(0, {1, 2, 3}, 2), (std::vector{2, 3}));
  EXPECT_EQ(ApartByEar(0, {1, 2}, 2), (std::vector{1, 2}));
}

TEST_F(LessonLookupsTest, WordsOfOneFigureLieApartUnlessTheirSceneryIsWhatTellsThemApart) {
  Configure(R"(
    "words": {"0": {"name": "carrot", "pic-cartoon-color": "carrot in a park", "pic-cartoon-select": "carrot"},
              "1": {"name": "orange", "pic-cartoon-color": "carrot on a farm", "pic-cartoon-select": "carrot"},
              "2": {"name": "house", "pic-cartoon-color": "house", "animation_rectangular_jsonV2": "a", "animation_square_json": "sways"},
              "3": {"name": "home", "pic-cartoon-color": "house", "animation_rectangular_jsonV2": "b", "animation_square_json": "hops"},
              "4": {"name": "park", "pic-cartoon-color": "rabbit in a park", "pic-cartoon-select": "rabbit"},
              "5": {"name": "farm", "pic-cartoon-color": "rabbit on a farm", "pic-cartoon-select": "rabbit"},
              "6": {"name": "sea", "pic-cartoon-color": "rabbit by the sea", "pic-cartoon-select": "rabbit"},
              "7": {"name": "cow"}, "8": {"name": "duck"}})");
  const std::vector<int> rabbits{4, 5, 7};
  // Word 0 shares the figure of the carrot, and word 1 is the asked word itself; both go.
  EXPECT_EQ(ApartByEye(1, {0, 1, 7, 8}), (std::vector{7, 8}));
  EXPECT_EQ(ApartByEye(2, {2, 3, 7}), std::vector{7});
  // Words 4 to 6 show one rabbit in three places, so the place tells them apart and the list stays
  // whole.
  EXPECT_EQ(ApartByEye(6, rabbits), rabbits);
  EXPECT_EQ(ApartByEye(0, {0, 1}), std::vector{1}) << "else it would lie alone";
  // Looking alike is wider than being twins: the figure is shared, but the full pictures differ.
  EXPECT_TRUE(WordsLookAlike(0, 1) && !WordsAreTwins(0, 1) && !WordsLookAlike(7, 8));

  // Shown as text the two words have no figure in common; shown as photos, which neither has, the
  // shared figure still counts.
  EXPECT_FALSE(HaveOneFigure(lesson.FindWord(0), lesson.FindWord(1), Shown::Text));
  EXPECT_TRUE(HaveOneFigure(lesson.FindWord(0), lesson.FindWord(1), Shown::Photo)) << "without any";
}

}  // namespace
}  // namespace nimbra
