#include <gmock/gmock.h>

#include "engine/draw/PictureFile.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Files.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/CaptureImages.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/modules/vocabulary/repeat/VocabReviewReadingModule.h"
#include "nimbra/sound/AudioManager.h"
#include "tests/nimbra/modules/vocabulary/VocabularyTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

constexpr char kPlain[] = "ReadAfterMeModule";
constexpr char kTwoTurns[] = "ReadAfterMeModule_L1";
constexpr char kMissed[] = "ReadAfterMeReviewModule";

class ReadAfterMeTest : public VocabularyTest {
 protected:
  ReadAfterMeTest() {
    SetWords({"at"});
    Spell(0, R"([["a", ["AE"]], ["t", ["T"]]])");
    SetReviewWords({"hen"});
    Prefs().SetInt("_USER_SELECTED", 1);
  }

  void Add(const std::string& name, Json content = Json::object()) {
    content.update({{"feedback_command", Lines({"again"})},
                    {"feedback_phonme_repeat", Lines({"sound"})},
                    {"feedback_mute", Lines({"louder"})},
                    {"session_rule", Lines({"rule"})}});
    AddTalking(name, content);
  }
};

struct Tries {
  const char* module;
  std::vector<std::string> scores;
  const char* heard;
  std::vector<int> stars;
  int slowReports;  // of those stars
  const char* recordings;
  const char* videos;
};

class ReadAfterMeTriesTest : public ReadAfterMeTest, public testing::WithParamInterface<Tries> {};

TEST_P(ReadAfterMeTriesTest, ScoresDecideHelpStarsAndVideo) {
  const Tries& tries = GetParam();
  Add(tries.module);
  Score(tries.scores);
  ASSERT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Transcript(), std::string("start ") + tries.heard);
  EXPECT_EQ(Stars(), tries.stars);
  EXPECT_EQ(Reports(E_DATA_TYPE::StarOfSlowRead).size(), tries.slowReports);
  EXPECT_EQ(Reports(E_DATA_TYPE::StarOfFastRead).size(), tries.stars.size() - tries.slowReports);
  EXPECT_EQ(Folders("Word_", "Eval", 1), tries.recordings);
  EXPECT_EQ(Folders("Word_", "VideoGenerate", 0), tries.videos);
}

// clang-format off
INSTANTIATE_TEST_SUITE_P(Rules, ReadAfterMeTriesTest, testing::Values(
    Tries{kPlain, {"0.9"}, "at-normal great", {3}, 0, "0_review", "0_review"},
    // The pass mark itself fails here.
    Tries{kPlain, {"0.4", "0.5"}, "at-normal good AE T at-slow good", {2}, 1,
          "0_review 0_review", "0_review"},
    // Only the first silence is forgiven.
    Tries{kPlain, {"-11"}, "at-normal louder at-normal oops AE T at-slow oops", {1}, 1,
          "0_review 0_review 0_review", "0_review"},
    Tries{kPlain, {"0.5 T", "0.9"}, "at-normal sound T great", {2}, 0, "0_review -", "0_review"},
    // She has no clip for this sound.
    Tries{kPlain, {"0.9 ZH"}, "at-normal great", {3}, 0, "0_review", "0_review"},
    Tries{kMissed, {"0.1", "0.9 T"}, "hen-normal oops again hen-slow great", {3}, 1,
          "0_review 0_review", "0_review"},
    // … and passes here.
    Tries{kTwoTurns, {"0.4", "0.9"}, "at-slow good at-normal great", {2, 3}, 1,
          "0_review_0 0_review_2", "0_review_2"},
    Tries{kTwoTurns, {"-11", "0.9 T", "0.9", "0.5 T"},
          "at-slow louder at-slow sound T great at-normal good", {3, 2}, 1,
          "0_review_0 0_review_0 - 0_review_2", "0_review_0"},
    // The best take is overwritten, so the video is of the best that is left.
    Tries{kTwoTurns, {"0.1", "0.1", "0.9", "0.1", "0.3", "0.2"},
          "at-slow oops AE T again at-slow oops AE T again at-slow great "
          "at-normal oops again at-normal oops again at-normal oops", {3, 1}, 1,
          "0_review_0 0_review_1 0_review_2 0_review_2 0_review_3 0_review_4", "0_review_3"}));
// clang-format on

TEST_F(ReadAfterMeTest, EachVariantHasItsOwnWords) {
  SetWords({"cat", "dog", "fish"});
  WordData(0)["study_state"] = "studied";
  SetReviewWords({"hen", "ant"});
  Add(kPlain, {{"available_pages_range", {"2", "7", "0"}}});
  Add("ReadAfterMeModule_L0");
  Add(kMissed);
  Seat(ChildKind::Right);
  EXPECT_EQ(Reach().TotalStar, 9);
  ASSERT_EQ(PlayLesson(), "0");

  Texts shown;
  for (const Json& report : Reports(E_DATA_TYPE::WordInfo))
    shown.push_back(TextOf(report["WordIndex"]) + TextOf(report["Word"]));
  EXPECT_THAT(shown, ElementsAre("0cat", "2fish", "1dog", "2fish", "0hen", "1ant"));
}

TEST_F(ReadAfterMeTest, AWordWithoutASlowReadingIsReadAsUsualAfterAFailure) {
  SetWords({"cat"});
  for (const char* key : {"slow_json", "slow_audio"}) WordData(0).erase(key);
  standIn->Learn({{"review_data", {{"error_words", Config()["words"]}}}});
  Add(kPlain);
  Add(kMissed);
  Score({"0.1", "0.9", "0.1", "0.9"});
  ASSERT_EQ(PlayLesson(), "0");
  EXPECT_EQ(TimesHeard("cat-normal"), 4);
}

TEST_F(ReadAfterMeTest, TheParrotPaintsEachWordAndSitsDownAgain) {
  SetWords({"at", "hen"});
  Add(kPlain);
  Score({"1", "1"});
  SceneObject& screen = *Reach().object;
  const SceneObject& flying = *screen.Find("FlyingParrot");
  const SkeletonView& perched = *screen.Find("Parrot")->Get<SkeletonView>();
  for (int word = 0; word < 2; ++word) {
    ASSERT_TRUE(PlayUntil([&] { return flying.IsShown(); }));
    EXPECT_EQ(perched.Animation(), "away");
    Play(2);
    EXPECT_FALSE(flying.IsShown());
    EXPECT_NE(perched.Animation(), "away");
  }
}

TEST_F(ReadAfterMeTest, TheHareOvertakesTheSnailForTheChildsFastWord) {
  SetWords({"at", "hen", "pig"});
  Add(kTwoTurns);
  Seat(ChildKind::Right);
  SceneObject& lane = *Reach().object->Find("Lane");
  const auto placeOf = [&](const char* name) { return lane.Find(name)->LocalPosition().x; };
  AwaitClip("pig-normal");
  const float before = placeOf("Hare");
  Play(0.5f);
  EXPECT_EQ(placeOf("Hare"), before);  // she reads
  ASSERT_TRUE(PlayUntil([&] { return placeOf("Hare") > before; }));
  Play(1);
  EXPECT_GT(placeOf("Hare"), placeOf("Snail") + 100);
  EXPECT_NEAR(placeOf("Hare"), placeOf("Goal"), 150);
}

TEST_F(ReadAfterMeTest, HoweverManyWordsThereAreHareAndSnailNeverWaitBeforeEachOther) {
  for (const int words : {1, 2, 3, 4, 6}) {
    SetWordCount(words);
    Config()["lessons"] = Json::array();
    Add(kTwoTurns);
    Seat(ChildKind::Right);
    const Ref lane = Reach().object->Find("Lane");
    float before = 0;
    while (lane) {
      const float hare = lane->Find("Hare")->LocalPosition().x;
      const float snail = lane->Find("Snail")->LocalPosition().x;
      if (hare + snail == before) EXPECT_GT(std::abs(hare - snail), 120) << words;
      before = hare + snail;
      Play(0.1f);
    }
    EXPECT_EQ(PlayLesson(), "0");
  }
}

TEST_F(ReadAfterMeTest, ByHandOnlyTheReviewRecordsWithoutATap) {
  Add(kMissed);
  Add(kPlain);
  Score({"0.9"});
  Reach();
  LessonRoom::S().SetIsAuto(false);
  AwaitClip("at-normal");
  Play(90);
  EXPECT_EQ(host.Count("Eval"), 1);
  Seat(ChildKind::Right);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(3, 3));
}

TEST_F(ReadAfterMeTest, AFailureDuringAnAbsenceIsTakenBack) {
  Add(kTwoTurns);
  Score({"-11", "0.1", "0.9"});
  Reach();
  for (const char* reaction : {"louder", "oops"}) {
    AwaitClip(reaction);
    GoAway();
    Play(5);
    EXPECT_TRUE(Running()->IsInPause);
    ComeBack();
  }
  ASSERT_EQ(PlayLesson(), "0");
  EXPECT_EQ(TranscriptFrom("louder"),
            "louder welcome rule at-slow oops welcome rule at-slow great at-normal great");
  EXPECT_EQ(Folders("Word_", "Eval", 1), "0_review_0 0_review_0 0_review_0 0_review_2");
}

TEST_F(ReadAfterMeTest, TheReviewIsHeardWithWhatTheStandInHasRecorded) {
  SetWords({"ice cream"});
  Add(kPlain);
  Add("VocabReviewReadingModule");
  Seat(ChildKind::Right);
  Reach<VocabReviewReadingModule>();
  ASSERT_TRUE(PlayUntil([&] { return Logged("Play Record:") == 1; }, 20));

  const AudioSource& voice = AudioManager::S().TeacherVoice();
  ASSERT_TRUE(voice.IsPlaying());
  EXPECT_NEAR(voice.clip->Length(), 0.1 + 2 * 0.4, 0.01) << "a breath and two words";
}

TEST_F(ReadAfterMeTest, TheReviewKnowsWhichWordEachTakeIsOf) {
  SetWords({"cat", "dog"});
  Add(kPlain);
  Score({"0.9"});
  ASSERT_EQ(PlayLesson(), "0");

  // The next lesson leaves one word out, and its learner still misses another lesson's.
  SetWords({"cow", "pig"});
  Config()["lessons"] = Json::array();
  Add(kPlain, {{"available_pages_range", {"1"}}});
  Add(kMissed);
  Add("VocabReviewReadingModule");
  Score({/* pig: */ "0.9", /* hen: */ "0.9", /* cow: */ "0.1"});
  Reach<VocabReviewReadingModule>();
  const auto& stars = SaveLessonManager::S().UserReadingStar;
  EXPECT_EQ(stars.GetData(LESSON_TYPE::Vocabulary, 0), 1);
  EXPECT_EQ(stars.GetData(LESSON_TYPE::Vocabulary, 1), 3);
  ASSERT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Logged("Play Record:"), 1) << "of the pig";

  // A later one without reading still has both takes.
  const auto review = [this] {
    SetWords({"cat", "pig"});
    Config()["lessons"] = Json::array();
    Add("VocabReviewReadingModule");
    Score({"0.1"});
    return PlayLesson();
  };
  ASSERT_EQ(review(), "0");
  EXPECT_EQ(Logged("Play Record:"), 3) << "of the cat and the pig, too";

  // What is cut off leaves a sound of neither word.
  SetWords({"owl", "pig"});
  Config()["lessons"] = Json::array();
  Add(kPlain);
  Reach();
  host.On("Eval", [this](const HostCall&) { host.Send("ExitApp", "-6"); });
  ASSERT_EQ(PlayLesson(), "-6");
  ASSERT_EQ(review(), "0");
  EXPECT_EQ(Logged("Play Record:"), 4) << "of the pig alone";
}

TEST_F(ReadAfterMeTest, TheReviewPlaysTakesBackAndFillsUpWhatWasBettered) {
  SetWords({"cat", "dog", "fish", "pig"});
  Add(kPlain);
  Add("VocabReviewReadingModule");
  Score({"0.9", "0.1", "0.1", "0.5", "0.1", "0.1", /* the review: */ "0.5", "0.5", "0.1"});
  auto& review = Reach<VocabReviewReadingModule>();
  EXPECT_EQ(LessonStars::S().CurrentStar, 3 + 1 + 2 + 1);

  const std::filesystem::path saved = UserDataManager::S().SavePath();
  for (const auto& [frame, width] : {std::pair(7, 256), {8, 300}, {9, 8}}) {
    WriteFile(saved / GetCaptureImageUrl(review, 0, frame, false),
              EncodePng(Texture({width, 8}, kWhite).Read()));
  }
  const RawImage& photo = *review.object->Find("Photo")->FindBelow<RawImage>();
  ASSERT_TRUE(PlayUntil([&] { return photo.object->IsShown(); }, 20));
  Play(0.2);
  EXPECT_EQ(photo.texture->Size().x, 300);
  EXPECT_EQ(Logged(host.Heard("Eval")[0].Text(1)), 2) << "recorded, and played back";

  AwaitClip("end");
  EXPECT_EQ(LessonStars::S().CurrentStar, 3 + 3 + 2 + 1);
  EXPECT_THAT(Folders("Word_", "Eval", 1),
              EndsWith("1_ReviewCorrection 2_ReviewCorrection 3_ReviewCorrection"));
  EXPECT_EQ(Logged("Play Record:"), 4 + 2);
  const int kinds = 3;  // of flowers, one of which is thrown for each star on a card
  EXPECT_EQ(review.object->Find("Flowers")->ChildCount(), kinds + 3 + 3 + 3 + 1);
  EXPECT_FALSE(LessonRoom::S().IsReviewModule());
}

}  // namespace
}  // namespace nimbra
