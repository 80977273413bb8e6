// Listening, reading along, the review and the film.
#include "engine/media/VideoPlayer.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "nimbra/lesson/book/PageWords.h"
#include "nimbra/lesson/mascot/LittleMonsterManager.h"
#include "nimbra/lesson/mascot/Mascot.h"
#include "nimbra/lesson/pause/PauseLatch.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/sequence/LessonManager.h"
#include "nimbra/modules/reading/listen/PointerCoordinateCover.h"
#include "nimbra/sound/AudioManager.h"
#include "tests/nimbra/modules/reading/ReadingTest.h"
#include "tests/stage/nimbra/Samples.h"

namespace nimbra {
namespace {

class ReadingModulesTest : public ReadingTest {
 protected:
  void AddListening(Json content = Json::object()) {
    content["book_cover_question"] = Lines({"question"});
    content["book_cover_answer"] = Lines({"answer"});
    AddModule("ListenStoryModule", std::move(content));
  }
  static PointerCoordinateCover& Hotspots() {
    return *Running()->object->FindBelow<PointerCoordinateCover>();
  }
  static void TapPage(Vec2 place) { Hotspots().OnPageClick((place + 0.5f) / kPageUnits); }

  void AddFilm(Json timeline, const std::string& key = "hello-cat") {
    Config()["videos"] = ReadSample("lessons/three-books.json")["config"]["videos"];
    Config()["videos"]["broken"] = {{"bucket", "lessons"}, {"key", "three-books.json"}};
    AddReading("VoiceActingModule", {{"video", {{"bucket", "lessons"}, {"id", key}}},
                                     {"input_timeline", std::move(timeline)},
                                     {"command_sentence", Lines({"you"})},
                                     {"feedback_positive", Lines({"good"})},
                                     {"feedback_negative", Lines({"bad"})},
                                     {"end_sentence", Lines({"end"})}});
  }
};

// --- Listening ---

TEST_F(ReadingModulesTest, TheStoryTurnsAtATapOnlyAfterItsPageAndGoingBackEndsTheWait) {
  SetBook(4);
  PageData(0)["position"] = "400,300";
  AddBookWord(1, "cat");
  AddListening({{"available_pages_range", {"1", "3", "4"}}});
  StartKnownLesson();
  ASSERT_TRUE(PlayUntil([] { return !desktop::OnOffer().empty(); }));
  TapPage({600, 400});  // just too far
  Play(1);
  EXPECT_EQ(Heard().back(), "question");
  Tap("Finger/Spot");
  EXPECT_LT(AwaitClip("answer"), 0.1);

  AwaitClip("page1");
  Tap("TapArea");
  EXPECT_FALSE(Running()->object->Find("Corner/Hand")->IsShown());
  Play(1.5);
  EXPECT_TRUE(Running()->object->Find("Corner/Hand")->IsShown());
  EXPECT_EQ(Seen(), "page1 1/3");
  EXPECT_EQ(View().Subtitle->LineText->GetText(),
            "<color=#00ACFF>This is page 1.</color><color=#666666></color>");
  Tap("TapArea");
  EXPECT_LT(AwaitClip("page3"), 0.6);

  Play(3.5);
  Tap("PrevPage");
  AwaitClip("page1");
  EXPECT_EQ(Seen(), "page1 1/3");
  EXPECT_NEAR(AwaitClip("page3"), 1 + 3 + 0.45, 0.15);

  Tap("Music");
  EXPECT_FALSE(AudioManager::S().Music().IsPlaying());
  Tap("Music");
  EXPECT_TRUE(AudioManager::S().Music().IsPlaying());
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Heard(), (Texts{"question", "answer", "page1", "page3", "page1", "page3", "page4"}));
  EXPECT_EQ(PageStarts(), (Ints{0, 1, 2, 3, 2, 1, 2, 3, 4}));
}

TEST_F(ReadingModulesTest, ACoverWithoutAPlaceTimesOutAndATapFindsTheNearestWord) {
  AddBookWord(0, "cat", "100,100");
  AddBookWord(0, "dog", "300,100");
  AddListening();
  Reach();
  AwaitClip("question");
  Play(1.2);
  for (const Vec2 place : {Vec2(201, 100), Vec2(900, 900), Vec2(200, 100)}) TapPage(place);
  EXPECT_EQ(Heard(), (Texts{"question", "word-dog", "word-cat"}));
  EXPECT_NEAR(AwaitClip("answer"), 3, 0.1);
}

// --- Reading along ---

TEST_F(ReadingModulesTest, APageReadAloneHasOneTryAndSheReadsAFailedOneAloud) {
  SetBook(4);
  PageData(2)["name"] = "cover page";
  AddReading("ReadAloneModule", {{"command_sentence", Lines({"open", "read"})}});
  scores = {0.4f, kSilence, 0.6f};
  Reach();
  AwaitClip("page3");
  EXPECT_EQ(Seen(), "page3");
  EXPECT_FALSE(AudioManager::S().TeacherVoice().IsPlaying());
  PlayLesson();

  EXPECT_EQ(Heard(), (Texts{"open", "read", "page1", "open", "read", "page3", "read", "page3",
                            "read", "page4"}));
  EXPECT_EQ(Stars(), (Ints{2, 1, 3}));
  EXPECT_EQ(PageStarts(), (Ints{0, 1, 2, 3, 4, 5}));
  EXPECT_EQ(Paths("Eval", 1)[1], "ReadAloneModule/Page_3_ReadAlone/ReadAlone_3.wav");
  EXPECT_EQ(host.Count("VideoGenerate"), 3);
}

TEST_F(ReadingModulesTest, TheHandGoesWithTheReadingWhateverTheWordsScore) {
  SetBook(1);
  PageData(1)["read_json"] = FaceClip("lips", 5);
  AddReading("ReadAloneModule");
  answers = false;
  Reach();
  ASSERT_TRUE(PlayUntil([this] { return host.Count("Eval") == 1; }));
  const SceneObject& hand =
      *dynamic_cast<BookModule&>(*Running()).PageUI->CurrentUIText()->HandTrans;
  for (const char* details : {"this:0.5,is:0,page:0", "this:0.5,is:0.5,page:0"}) {
    Play(1);
    const float before = hand.LocalPosition().x;
    host.Send("EvalReturn", WriteJson({{"finished", 0}, {"details", details}}));
    Play(1);
    EXPECT_GT(hand.LocalPosition().x, before + 50) << details;
    EXPECT_TRUE(hand.IsShown());
  }
  host.Send("EvalReturn", R"({"finished": 1, "status": 0, "all": 0.5})");
  Frames(3);
  EXPECT_FALSE(hand.IsShown());
  Play(0.5);
  EXPECT_FALSE(hand.IsShown()) << "the child was faster";
}

TEST_F(ReadingModulesTest, AfterGoingBackOrAwayThePageIsRecordedAgain) {
  SetBook(3);
  AddReading("ReadAloneModule",
             {{"command_sentence", Lines({"open", "read"})}, {"feedback_negative", Lines({"oh"})}});
  scores = {0.9f, 0.1f, 0.1f};
  StartKnownLesson();
  AwaitClip("oh");
  Tap("PrevPage");
  AwaitClip("page1");
  EXPECT_EQ(Seen(), "page1 1/3");

  AwaitClip("oh");
  GoAway();
  ASSERT_TRUE(PlayUntil([] { return Running()->IsInPause; }));
  ComeBack();
  AwaitClip("rule");
  PlayLesson();
  Texts pages;
  for (const std::string& path : Paths("Eval", 1)) pages.push_back(path.substr(path.size() - 5, 1));
  EXPECT_EQ(pages, (Texts{"1", "2", "1", "1", "2", "3"}));
}

TEST_F(ReadingModulesTest, TogetherSheReadsSlowlyAndAgainForAChildWhoWasAway) {
  SetBook(2);
  AnimateBook(0);
  AddReading("ReadTogetherModule", {{"command_sentence", Lines({"open", "read"})}});
  StartKnownLesson();
  AwaitClip("page1-slow");
  GoAway();
  ASSERT_TRUE(PlayUntil([] { return Running()->IsInPause; }));
  ComeBack();
  AwaitClip("read");
  EXPECT_EQ(Seen(), "book0-1 1");
  EXPECT_EQ(Acting(), "1-alive");
  AwaitClip("page2-slow");
  EXPECT_EQ(Seen(), "page2 2") << "nothing lives there, so it is the whole picture";
  EXPECT_FALSE(Running()->object->Find("PrevPage")->IsShown());
  EXPECT_TRUE(Stars().empty());

  host.On("EvalNoVadStart", [this](const HostCall&) {
    host.Send("EvalReturn", R"({"finished": 1, "status": 0, "all": 0.5})");
  });
  Running()->Perform("BeginRecord");
  PlayLesson();
  EXPECT_EQ(Heard(),
            (Texts{"open", "read", "page1-slow", "read", "page1-slow", "read", "page2-slow"}));
  EXPECT_EQ(Paths("EvalNoVadStart", 1), Texts{"ReadTogetherModule/Page_2/EchoReading_2.wav"});
  EXPECT_EQ(Stars(), Ints{2});
}

TEST_F(ReadingModulesTest, APictureWithoutWordsIsLookedAtAndNobodyIsAskedToReadIt) {
  SetBook(3);
  for (const char* key : {"line", "read_json", "read_sound", "slow_json", "slow_sound"})
    PageData(2).erase(key);
  for (const char* module : {"EchoReadingModule", "EchoReadingModule_L1", "ReadAloneModule",
                             "ReadTogetherModule", "ReviewReadingModule"}) {
    SCOPED_TRACE(module);
    Config()["lessons"] = Json::array();
    AddReading(module);
    Seat(ChildKind::Right);
    Reach();
    EXPECT_GT(SecondsUntil([] { return View().BookPageImage->texture && Seen() == "page2"; }), 0);
    EXPECT_GT(SecondsUntil([] { return Seen() == "page3"; }), 3);
    EXPECT_EQ(PlayLesson(), "0");
  }
  PageData(2)["line"] = "?!";
  Config()["lessons"] = Json::array();
  AddReading("EchoReadingModule");
  EXPECT_EQ(PlayLesson(), "0");
  for (const HostCall& call : host.Heard("Eval")) EXPECT_NE(Trim(call.Text(0)), "");
}

// --- The review ---

TEST_F(ReadingModulesTest, TheReviewTopsStarsUpAndStoresNothing) {
  SetBook(5);
  AddReading("EchoReadingModule");
  AddReading("ReviewReadingModule");
  scores = {0.9f, 0.5f, 0.5f, 0.1f, 0.1f, 0.1f, 0.1f, /* from page 2: */ 0.45f, 0.6f, 0.5f, 0.2f};
  StartLesson();
  ASSERT_TRUE(PlayUntil([&] { return host.Count("Eval") == 9; }, 300));
  Shot("review");
  EXPECT_TRUE(LessonRoom::S().IsReviewModule());
  ASSERT_TRUE(PlayUntil([&] { return host.Count("Eval") == 11; }));
  EXPECT_EQ(SaveLessonManager::S().UserReadingStar.GetTypeSerialValues(LESSON_TYPE::Reading),
            (Ints{1, 3, 2, 2, 1, 1}));

  Running()->LostUserFace();
  Play(20);
  EXPECT_TRUE(Running()->hasPauseModule);
  EXPECT_TRUE(LessonRoom::S().IsReviewModule()) << "it is not over yet";
  Running()->FindUserFace();
  EXPECT_TRUE(PlayUntil([] { return !Running()->hasPauseModule; }, 10));
  PlayLesson();
  EXPECT_EQ(Stars(), (Ints{3, 2, 2, 1, 1, 3, 3}));
  EXPECT_EQ(Reports(E_DATA_TYPE::TotalStar).at(0)["StarNumber"], 9 + 1 + 2);
  const Texts videos = Paths("VideoGenerate", 0);
  EXPECT_EQ(Texts(videos.begin() + 5, videos.end()),
            (Texts{"EchoReadingModule/Page_3_ReviewCorrection/",
                   "EchoReadingModule/Page_4_ReviewCorrection/",
                   "EchoReadingModule/Page_5_ReviewCorrection/"}));
  EXPECT_EQ(Reports(E_DATA_TYPE::Review).size(), 5);
}

TEST_F(ReadingModulesTest, InALessonOfWordsTooAReviewKnowsThePagesThatWereReadWell) {
  lesson["type"] = "vocabulary";
  SetBook(4);
  AddReading("EchoReadingModule");
  AddReading("ReviewReadingModule");
  PlayLesson();
  EXPECT_EQ(Heard(),
            (Texts{"page1", "page2", "page3", "page4", "page1", "page2", "page3", "page4"}));
  EXPECT_EQ(host.Count("Eval"), 4);
}

TEST_F(ReadingModulesTest, WithoutTheMascotAPassInTheReviewGoesOnAtOnce) {
  SetBook(2);
  AddReading("ReviewReadingModule");
  Reach();
  Mascot()->Destroy();
  ASSERT_TRUE(PlayUntil([&] { return !Stars().empty(); }));
  EXPECT_LT(AwaitClip("page2"), 2);
}

TEST_F(ReadingModulesTest, AfterAFailedTryInTheReviewTheBookTurnsOnAtOnce) {
  SetBook(2);
  AddReading("ReviewReadingModule");
  scores = {0.1f};
  Reach();
  ASSERT_TRUE(PlayUntil([&] { return host.Count("Eval") == 1; }));
  EXPECT_LT(AwaitClip("page2"), 1);
  EXPECT_FALSE(Running()->object->Find("Hearts")->IsShown());
  EXPECT_FALSE(AudioManager::S().ZibboVoice().IsPlaying());
}

TEST_F(ReadingModulesTest, AReviewThatIsSkippedIsNoReviewAnyMore) {
  AddReading("ReviewReadingModule");
  AddReading("ReadTogetherModule");
  StartKnownLesson();
  AwaitClip("page1");
  LessonManager::S().ForceNextModule();
  Frames();
  EXPECT_FALSE(LessonRoom::S().IsReviewModule());
}

// --- The film ---

TEST_F(ReadingModulesTest, TheyDubInTurnsAndEachFailedTryCostsAStar) {
  SetBook(5);
  AddFilm({0, "1", 3, 4, 6, 11});
  scores = {0.1f, 0.9f, /**/ 0.1f, 0.1f, 0.1f};
  const VideoPlayer& player = *Reach().object->FindBelow<VideoPlayer>();
  ASSERT_TRUE(PlayUntil([&] { return player.Time() > 0.5; }));
  EXPECT_FALSE(player.mute);
  EXPECT_FALSE(Running()->object->Find("TheEnd")->IsShown());
  PauseLatch::S().PauseLesson(true);
  Frames(90);
  EXPECT_LT(player.Time(), 0.7);
  PauseLatch::S().ResumeLesson();
  AwaitClip("page0");
  Frames(5);
  EXPECT_TRUE(player.mute);
  EXPECT_LT(player.Time(), 0.5);
  Shot("film");

  EXPECT_EQ(PlayLesson(), "0") << "the last part ends with the film";
  EXPECT_EQ(Heard(), (Texts{"page0", "you", "bad", "again", "good", "page2", "you", "bad", "again",
                            "bad", "again", "bad", "page4", "you", "good", "end"}));
  EXPECT_EQ(Stars(), (Ints{2, 3}));
  EXPECT_EQ(Paths("Eval", 1)[0], "VoiceActing_1.wav");
}

TEST_F(ReadingModulesTest, WhoStillSpeaksAsThePartEndsIsScoredForWhatItHasSaid) {
  AddFilm({0, 1, 3});
  answers = false;
  host.On("Eval", [this](const HostCall&) {
    host.Send("DidStartRecording");
    host.Send("DidDetectedSpeechStarted", "0");
  });
  host.On("ForceVadStop", [this](const HostCall&) {
    host.Send("DidStopRecording");
    host.Send("EvalReturn", R"({"finished": 1, "status": 0, "all": 0.9})");
  });
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Stars(), Ints{3});
}

TEST_F(ReadingModulesTest, AfterAPauseTheChildHasTheWholePartToDubIt) {
  AddFilm({0, 1, 5});
  answers = false;
  const VideoPlayer& player = *Reach().object->FindBelow<VideoPlayer>();
  ASSERT_TRUE(PlayUntil([&] { return host.Count("Eval") == 1 && player.Time() > 3; }));
  PauseLatch::S().PauseLesson(true);
  Frames(30);
  PauseLatch::S().ResumeLesson();
  ASSERT_TRUE(PlayUntil([&] { return host.Count("Eval") == 2; }));
  EXPECT_LT(player.Time(), 2);
  EXPECT_EQ(TimesHeard("bad"), 0);
}

TEST_F(ReadingModulesTest, NeitherABrokenFilmNorASilentHostStopsTheDubbing) {
  AddFilm({0, 1}, "broken");
  AddFilm({0, 1, 3, 4});  // one more than it has pages
  answers = false;
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Heard(),
            (Texts{"end", "page0", "you", "bad", "again", "bad", "again", "bad", "page2", "end"}));
}

TEST_F(ReadingModulesTest, APartWithoutWordsIsNotDubbed) {
  AddFilm({0, 1, 3, 4});
  PageData(1)["line"] = "...";
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Heard(), (Texts{"page0", "page2", "end"}));
  EXPECT_EQ(host.Count("Eval"), 0);
}

}  // namespace
}  // namespace nimbra
