/*
 * Plays vocabulary teaching sessions on the test stage and checks what is said, scored, recorded
 * and won. The fixture supplies one spelt word, and a session gets a clip for each of its
 * commands, so a transcript reads as a row of short ids. Scores are queued before the lesson runs;
 * afterwards the tests compare the transcript, the stars and the folders named in the calls to the
 * host. Tests that act midway first fetch the running session with Reach, then wait for a clip or
 * a shown object before they touch anything.
 */
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/modules/vocabulary/session/NextButton.h"
#include "nimbra/modules/vocabulary/session/TeachingPictures.h"
#include "nimbra/modules/vocabulary/session/VocabTeachingSession_Lv0.h"
#include "tests/nimbra/modules/vocabulary/VocabularyTest.h"

namespace nimbra {
namespace {

using Session = VocabTeachingSession;
constexpr char kLevel0[] = "VocabTeachingSession_Lv0";

class TeachingSessionTest : public VocabularyTest {
 protected:
  TeachingSessionTest() {
    SetWords({"at"});
    Spell(0, R"([["a", ["AE"]], ["t", ["T"]]])");
    Prefs().SetInt("_USER_SELECTED", 1);
  }

  // Each command gets a clip named by a short id, so expected transcripts can be written as plain
  // words. AddTalking then adds the sentences common to the vocabulary modules.
  void Add(const std::string& name = "VocabTeachingSession", bool photos = false) {
    Json content{{"use_real_picture", photos}};
    for (const auto& [key, id] : {std::pair{"flip_command", "flip"},
                                  {"lastone_command", "last"},
                                  {"picture_command", "look"},
                                  {"repeat_command", "repeat"},
                                  {"feedback_command", "again"},
                                  {"feedback_phonme_repeat", "sound"},
                                  {"readalone_command", "alone"},
                                  {"wordfinish_command", "finished"},
                                  {"session_rule", "rule"}}) {
      content[key] = Lines({id});
    }
    AddTalking(name, content);
  }

  // A fatal assertion in a helper leaves only the helper, so after a timeout the calling test
  // still goes on; the object's name in the message tells which wait failed.
  void AwaitShown(const SceneObject& thing, bool shown = true) {
    ASSERT_TRUE(PlayUntil([&] { return thing.IsShown() == shown; }, 300)) << thing.name;
  }
};

// One score is used per take, and the last one serves again when takes outnumber scores: "0.9 ZH"
// alone marks both takes of its case. A sound after the number is the weak one. Practising a
// single sound wins no star, so four takes can give three stars.
struct Repeating {
  const char* module;
  std::vector<std::string> scores;
  const char* heard;  // from the repeat command on
  std::vector<int> stars;
  // Folder endings, one per take; a single sound has no review folder and shows as "-".
  const char* recordings;
  // Folder endings of the takes that the videos are made from.
  const char* videos;
};

class RepeatingTest : public TeachingSessionTest, public testing::WithParamInterface<Repeating> {};

TEST_P(RepeatingTest, TheScoresDecideTurnsHelpStarsAndTheVideo) {
  const Repeating& expected = GetParam();
  Add(expected.module);
  Score(expected.scores);
  ASSERT_EQ(PlayLesson(), "0");

  // Only the ending of the normal reading is cut, so a slow reading would still stand out as
  // "at-slow".
  EXPECT_EQ(Replace(TranscriptFrom("repeat"), "at-normal", "at"), expected.heard);
  EXPECT_EQ(Stars(), expected.stars);
  EXPECT_EQ(Folders("_review_", "Eval", 1), expected.recordings);
  EXPECT_EQ(Folders("_review_", "VideoGenerate", 0), expected.videos);
  for (const HostCall& take : host.Heard("Eval"))
    EXPECT_EQ(take.Text(3), take.Int(2) == 1 ? R"("")" : "") << "the keywords";
  // The name is compared as a std::string because two char pointers would compare addresses. The
  // result counts as 1 or 0: one such report from the ordinary session, none from the first level.
  EXPECT_EQ(Reports(E_DATA_TYPE::WordDuringTime).size(), expected.module != std::string(kLevel0));
}

// A take's folder number is twice its turn, counted from 0, plus the failures so far in that turn.
// Three failures in the first turn give 0 1 2 and the second turn begins at 2 again, so its first
// take replaces the 0.35 with a 0.1. The best one left is folder 1 with 0.2, hence the videos "1
// 1". In the second case 0.4 lies in folder 0 and 0.5 in folder 2, so the videos use 2.
INSTANTIATE_TEST_SUITE_P(
    Sessions, RepeatingTest,
    testing::Values(
        // Top marks end both turns.
        Repeating{"VocabTeachingSession",
                  {"0.6", "0.1"},
                  "repeat at great alone end",
                  {3, 1},
                  "0 0",
                  "0 0"},
        // A weak sound is practised after the first turn only, and only if she can say it.
        Repeating{"VocabTeachingSession",
                  {"0.4 T", "0.9", "0.5 T"},
                  "repeat at sound T great at good alone good end",
                  {2, 2, 2},
                  "0 - 2 0",
                  "2 2"},
        Repeating{"VocabTeachingSession",
                  {"0.9 ZH"},
                  "repeat at great alone great end",
                  {3, 3},
                  "0 0",
                  "0 0"},
        // Three failures a turn. The best of them, the third, is overwritten by the fourth.
        Repeating{"VocabTeachingSession",
                  {"0.1", "0.2", "0.35", "0.1"},
                  "repeat at AE T again at AE T again at at again at again at alone end",
                  {1, 1, 1},
                  "0 1 2 2 3 4 0",
                  "1 1"},
        // The first level leaves sounds alone, asks for one video and has no last reading.
        Repeating{kLevel0,
                  {"0.1", "0.5 T", "0.45"},
                  "repeat at oops again at great at great finished end",
                  {2, 2},
                  "0 1 2",
                  "1"}));

TEST_F(TeachingSessionTest, AWordIsBuiltReadShownAndSpelt) {
  WordData(0)["etymon_config"]["items"] = {{{"chars", "a"}, {"animoji_id", Lines({"root"})[0]}},
                                           {{"chars", "t"}, {"state", "assist"}}};
  // With no live picture the photo must fall back to the drawing, which is checked by the
  // texture's name below.
  WordData(0)["pic-cartoon-live"] = "";
  Add("VocabTeachingSession", true);
  Score({"0.9"});
  Session& session = Reach<Session>();

  ASSERT_TRUE(PlayUntil([&] { return session.Grid->IsOffering(); }));
  // Nobody touches the grid, so the offer has to end by itself after ten seconds.
  EXPECT_NEAR(SecondsUntil([&] { return !session.Grid->IsOffering(); }), 10, 0.2);
  AwaitClip("at-normal");
  // The picked card must not give the word away while it is still being put together.
  EXPECT_EQ(session.Grid->Picked().WordText->GetText(), "");
  EXPECT_GT(session.object->Find("After")->Position().x,
            session.object->Find("Root")->Position().x);

  // A tap on the photo has the word read again, and gives the child more time.
  AwaitShown(*session.NextStepButton->object);
  const std::string picture = Part("Photo").FindBelow<RawImage>()->texture->name;
  EXPECT_TRUE(Contains(picture, "choose")) << picture << ": without a photo it is its drawing";
  Tap("Photo");
  // The wait is measured from the tap: the next button presses itself a full 20 seconds later.
  EXPECT_NEAR(SecondsUntil([&] { return session.NextStepButton->WasPressed(); }), 20, 0.3);

  PlayLesson();
  // The at-normal just before the letters is the extra reading that the tap on the photo asked
  // for.
  EXPECT_EQ(Transcript(),
            "start last root root at-normal at-normal at-slow look at-slow at-normal a t AE T "
            "at-normal repeat at-normal great alone great end");
}

TEST_F(TeachingSessionTest, APhraseWithoutSoundsStaysInSightWhileItIsRead) {
  // No letter groups are given, so there is nothing to spell and the text itself has to remain
  // visible during the reading.
  SetWords({"ice cream"});
  Add();
  Score({"0.9"});
  const Session& session = Reach<Session>();
  AwaitShown(*session.Pictures->CartoonImageGO);
  AwaitClip("ice cream-normal");
  EXPECT_GT(session.WordText->color.a, 0);
}

TEST_F(TeachingSessionTest, ExtraTurnsWinNothingWhenWrongAndEndAtTheTenth) {
  Add();
  // The first take wins three stars; the 0.1 then serves for the extra turns and the reading
  // alone.
  Score({"0.9", "0.1"});
  Lines({"again"}, 0.1f);  // or the next button would press itself first
  Session& session = Reach<Session>();
  // Being shown is not enough, because the button can be in sight while it does not yet take a
  // click.
  const auto offered = [&] {
    return session._evalRepeatBtn->object->IsShown() && session._evalRepeatBtn->interactable;
  };
  const auto isOver = [&] { return TimesHeard("alone") > 0; };
  const auto& stored = SaveLessonManager::S().UserReadingStar;
  // Both buttons are clicked within one frame and the extra turn must win. The bound of 8 lets a
  // session that offers turns forever fail instead of looping.
  for (int taps = 0; !isOver(); ++taps) {
    ASSERT_LE(taps, 8);
    ASSERT_TRUE(PlayUntil(offered));
    // The clock presses the other button in this very frame.
    session.NextStepButton->object->Get<Button>()->onClick();
    session._evalRepeatBtn->onClick();
    // The click needs a moment to take effect; without these frames the next wait could see the
    // old offer and end at once.
    Frames(2);
    ASSERT_TRUE(PlayUntil([&] { return offered() || isOver(); }));
    EXPECT_EQ(stored.GetData(LESSON_TYPE::Vocabulary, 0), 3) << "nor does it lose any";
  }
  PlayLesson();
  // The top mark skips the second turn, so the extra ones are turns 2 to 9, counted from 0, and
  // start at folders 4, 6 and so on to 18. The closing 0 is the reading alone.
  EXPECT_EQ(Folders("_review_", "Eval", 1), "0 4 6 8 10 12 14 16 18 0");
  // Three stars for the first take, none for the eight extra ones, and one for reading alone at
  // 0.1.
  EXPECT_EQ(Stars(), (std::vector{3, 0, 0, 0, 0, 0, 0, 0, 0, 1}));
}

// Whichever word that is: the session deals them anew each time.
TEST_F(TeachingSessionTest, TheReviewAsksOnceMoreForTheWordThatFailedHere) {
  SetWords({"cat", "dog", "pig"});
  // The correction is the word's index in the configured list, which stays the same however the
  // cards are dealt.
  for (const auto& [missed, correction] : {std::pair{"cat", "0"}, {"dog", "1"}, {"pig", "2"}}) {
    // Without emptying the list, the modules of the previous round would be played again.
    Config()["lessons"] = Json::array();
    Add();
    AddTalking("VocabReviewReadingModule");
    // Folders reads the recorded host calls, so those of the last word must be gone before this
    // round.
    host.calls.clear();
    // The mark depends on the text to be read and not on the order of takes, since that order
    // changes with the dealing.
    host.On("Eval", [&, missed](const HostCall& call) {
      const char* score = call.Text(0) == missed ? "0.1" : "0.9";
      host.Send("EvalReturn", WriteJson({{"all", score}, {"finished", "1"}}));
    });
    ASSERT_EQ(PlayLesson(), "0");
    Texts corrections = Split(Folders("ReadAfterMeModule/Word_", "Eval", 1), ' ');
    // Takes recorded outside the review module's folders come back as "-" and are not corrections.
    std::erase(corrections, "-");
    EXPECT_EQ(corrections, Texts{correction + std::string("_ReviewCorrection")});
    // Two videos for each of the three words, all from the first take: the missed word gets 0.1
    // each time, and an equal mark does not displace an earlier one.
    EXPECT_EQ(Folders("Word_", "VideoGenerate", 0),
              "0_review_0 0_review_0 1_review_0 1_review_0 2_review_0 2_review_0");
    EXPECT_EQ(Logged("Play Record:"), 0) << "nothing was recorded for it";
  }
}

TEST_F(TeachingSessionTest, AChildWhoComesBackHearsTheRuleAndTheSameAgain) {
  Add();
  Score({"0.9"});
  Session& session = Reach<Session>();
  // The absences fall into three stages: the teaching, the repeat turn and the reading alone.
  // "repeat" is awaited first in the second so that the at-normal after it is the one meant.
  for (const Texts& clips : {Texts{"at-normal"}, {"repeat", "at-normal"}, {"alone"}}) {
    for (const std::string& clip : clips) AwaitClip(clip);
    GoAway();
    ASSERT_TRUE(PlayUntil([&] { return session.IsInPause; }));
    // The clips are compared before and after five seconds of absence, which shows that nothing is
    // said to an empty seat.
    const Texts heard = Heard();
    Play(5);
    EXPECT_EQ(Heard(), heard);
    ComeBack();
    AwaitClip("rule");
    Play(1.5);
  }
  EXPECT_EQ(PlayLesson(), "0");
  // After each "welcome rule" stands the clip that was cut off: at, at and alone.
  EXPECT_EQ(Replace(Transcript(), "at-normal", "at"),
            "start last at welcome rule at at-slow at-slow a t AE T at repeat at welcome rule at "
            "great alone welcome rule alone great end");
  EXPECT_EQ(Stars(), (std::vector{3, 3}));
}

TEST_F(TeachingSessionTest, ByHandEveryTakeAndTheSingleSoundWaitForTheMicrophone) {
  Add();
  Score({"0.9 T"});
  Reach<Session>();
  LessonRoom::S().SetIsAuto(false);
  // The word is also read while it is taught, so the loop may start only once the repeat command
  // has come.
  AwaitClip("repeat");
  int takes = 0;
  for (const char* clip : {"at-normal", "T", "alone"}) {
    AwaitClip(clip);
    // Thirty seconds without a child must not start a take by themselves.
    Play(30);
    EXPECT_EQ(host.Count("Eval"), takes);
    Seat(ChildKind::Right);
    ++takes;
    ASSERT_TRUE(PlayUntil([&] { return host.Count("Eval") == takes; }, 10));
    // The child leaves again, or the next take would not have to wait.
    child.reset();
  }
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Stars(), (std::vector{3, 3}));
}

TEST_F(TeachingSessionTest, AScreenMayHaveOnlyTodaysWordsTaught) {
  SetWords({"cat", "dog", "fish"});
  for (int word = 0; word < 3; ++word)
    WordData(word)["study_state"] = word == 1 ? "today" : "studied";
  const std::string screen = "LessonModule/VocabTeachingSession.xml";
  // The attribute is slipped in before an existing one, so the rest of the screen stays as it is.
  // It has to be defined before the session is reached.
  BuiltIn().Define(screen, Replace(*ReadFile(Stage::Current().Options().resources / screen),
                                   "IconImageName=", "IsLv1='true' IconImageName="));
  Add();
  const Session& session = Reach<Session>();
  EXPECT_EQ(session._allWordsList, std::vector{1});
  // Three stars can be won per word, and one word is left.
  EXPECT_EQ(session.TotalStar, 3);
}

TEST_F(TeachingSessionTest, MoreWordsThanSlotsAreDealtAnew) {
  // The seventh word has an empty name but still counts: 8 words at 3 stars make 24.
  SetWords({"a", "b", "c", "d", "e", "f", "", "h"});
  Add();
  Seat(ChildKind::Right);
  EXPECT_EQ(Reach<Session>().TotalStar, 24);
  ASSERT_EQ(PlayLesson(), "0");

  // A set drops repeated reports, so eight entries mean that eight different words were taught.
  std::set<std::string> taught;
  for (const Json& report : Reports(E_DATA_TYPE::WordInfo)) taught.insert(WriteJson(report));
  EXPECT_EQ(taught.size(), 8);
  // The last card has its own sentence in place of the flip command, so 7 and 1 make up the eight
  // words.
  EXPECT_EQ(std::ranges::count(Said(), "flip"), 7);
  EXPECT_EQ(std::ranges::count(Said(), "last"), 1);
}

TEST_F(TeachingSessionTest, TheSampleLeadsAChildWhoErrsToASingleSound) {
  StartCourse("http://samples.test/lessons/jobs.json,1");
  Seat(ChildKind::Wrong);
  // Another module may be running, or none; the cast then gives null and the wait goes on. The
  // black colour tag marks the sound being practised in the word.
  const auto practises = [] {
    const auto* session = dynamic_cast<Session*>(Running());
    return session && Contains(session->WordText->GetText(), "<color=#000000ff>");
  };
  EXPECT_TRUE(PlayUntil(practises, 200));
}

TEST_F(TeachingSessionTest, WithoutWordsBothSayTheirEndSentence) {
  SetWords({});
  Add();
  Add(kLevel0);
  EXPECT_EQ(PlayLesson(), "-4");
  // The second pair shows that the lesson goes on to the next module although the first had no
  // words.
  EXPECT_EQ(Transcript(), "start end start end");
}

TEST_F(TeachingSessionTest, TheFirstLevelTeachesOneWordBesideTheKnownOnes) {
  SetWords({"a", "b", "c", "d", "e", "f", "ice cream"});
  for (int word = 0; word < 6; ++word) WordData(word)["study_state"] = "studied";
  WordData(6)["alphabets"] = {{"ice", Lines({"ice"})[0]}, {"cream", Lines({"cream"})[0]}};
  Add(kLevel0, true);
  Score({"0.9"});
  Session& session = Reach<Session>();
  // Six words are known, yet only five finished cards are laid out beside the new one.
  EXPECT_EQ(std::ranges::count_if(session.Grid->_cardList, [](auto& c) { return c->IsFinished(); }),
            5);

  // Dragging swaps photo and card, and a touch stops neither on its way.
  AwaitShown(*session.NextStepButton->object);
  // Taken before the drag, because this place is later compared with where the card has landed.
  const Vec2 middle = ScreenCenter(*session.Pictures->LiveImageGO);
  Service<Hand>().Drag(middle, middle + Vec2(120, 0));
  // At 0.4 s the swap is still under way, so the button is locked and the tap that follows hits a
  // moving picture.
  Play(0.4);
  EXPECT_FALSE(session.NextStepButton->object->Get<Button>()->interactable);
  Service<Hand>().Tap(middle);
  Play(1);
  // The card now lies where the photo was, and the photo can no longer be touched.
  const Vec2 card = ScreenCenter(*session.Grid->Picked().object);
  EXPECT_NEAR(card.x, middle.x, 1);
  EXPECT_FALSE(ReachablePoint(*session.Pictures->LiveImageGO));
  Tap("Next");

  AwaitShown(*session._evalRepeatBtn->object);
  AwaitShown(*session._evalRepeatBtn->object, false);
  // The taps fall where the card lies; its height, compared below, must not have changed.
  for (int taps = 0; taps < 8; ++taps) Service<Hand>().Tap(middle);
  AwaitClip("finished");
  EXPECT_NEAR(ScreenCenter(*session.Grid->Picked().object).y, card.y, 1);

  EXPECT_EQ(PlayLesson(), "0");
  // Only the names with a hyphen lose their front part. The "ice cream" that remains is two clips,
  // one for each word of the phrase.
  EXPECT_EQ(Replace(Transcript(), "ice cream-", ""),
            "start flip normal slow look slow ice cream normal repeat normal great finished end");
}

}  // namespace
}  // namespace nimbra
