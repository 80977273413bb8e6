// The interactive video class, and what the lesson's module does otherwise.
#include "engine/io/Http.h"
#include "engine/io/Preferences.h"
#include "engine/media/AudioSource.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/pause/PauseLatch.h"
#include "nimbra/video/controls/VideoInteractionPoint.h"
#include "nimbra/video/newer/NewVideoClassManager.h"
#include "nimbra/video/newer/NewVideoClassScene.h"
#include "tests/nimbra/video/VideoTest.h"
#include "tests/stage/engine/WebServer.h"

namespace nimbra {
namespace {

using testing::Contains;
using testing::ElementsAre;

constexpr char kCards[] = R"("answer_img": @, "option_imgs": [#, #])";
constexpr char kSpot[] = R"("point_coordinate": "48,9", "point_radius": 90)";
constexpr char kTwoOptions[] = R"("options": [
    {"index": 1, "url": @, "point_coordinate": "16,18", "point_radius": 150},
    {"index": 2, "url": @, "point_coordinate": "48,18", "point_radius": 150, "correct": 1}])";

class OverlayVideoTest : public VideoTest {
 protected:
  void UseHeader(const std::string& address) {
    content["config"]["videos"]["a"] = {{"has_header_tail", "True"}};
    host.Serve("nimbra/kestovo/config",
               WriteJson({{"video_config", {{"header_video_url", address}}}}));
  }

  static WebServer::Reply RangeOf(const std::string& bytes, const WebServer::Request& request) {
    size_t first = 0, last = 0;
    std::sscanf(Split(request.head, "Range: bytes=").at(1).c_str(), "%zu-%zu", &first, &last);
    WebServer::Reply reply{bytes.substr(first, last + 1 - first), 206};
    reply.headers = Format("Content-Range: bytes {0}-{1}/{2}\r\n", first,
                           first + reply.body.size() - 1, bytes.size());
    return reply;
  }

  void OpenTheBar() {
    Touch("ControlButton");
    Play(0.3);
    Touch("Locked");
  }
};

TEST_F(OverlayVideoTest, EachKindReportsInItsOwnOrder) {
  const struct {
    const char *kind, *config;
    ChildKind child;
    const char* told;  // between its start and the total
  } cases[] = {
      {"VideoQuestionSubject", kCards, ChildKind::Right, "stars 3, end, result 2"},
      {"VideoQuestionSubject", kCards, ChildKind::Silent, "end, result 1"},
      {"VideoQuestionSubject", R"("answer_img": @)", ChildKind::Right, "stars 3, end, result 2"},
      {"VideoQuestionSubject", R"("answer_img": @, "option_imgs": [@, @])", ChildKind::Wrong,
       "stars 3, end, result 2"},
      {"VideoReadSubject", R"("read_text": "cat")", ChildKind::Right,
       "stars 3, end, result 2, end"},
      {"VideoReadSubject", R"("read_text": "cat")", ChildKind::Wrong,
       "stars 2, end, result 1, end"},
      {"VideoTouchSubject", kSpot, ChildKind::Right, "stars 3, end, end, result 2"},
      {"VideoTouchSubject", kSpot, ChildKind::Silent, "end, result 1"},
      {"VideoMultiClick", kTwoOptions, ChildKind::Right, "stars 3, end, end, result 2"},
      {"VideoMultiClick", "", ChildKind::Right, "end, result 1"},
      {"VideoMatchDrag", kTwoOptions, ChildKind::Right, "stars 3, end, end, result 2"},
      {"VideoMatchDrag", kTwoOptions, ChildKind::Silent, "end, result 1"},
      {"Unknown", "", ChildKind::Right, "end, end"},
  };
  for (const auto& [kind, config, who, told] : cases) {
    for (const Player player : {kClass, kModule}) {
      SCOPED_TRACE(Format("{0} {1} in player {2}", kind, told, player));
      Points() = Json::array({{{"session_name", "Never"}}});
      AddPoint(kind, 1, 7, config);
      Seat(who);
      Start(player);
      ASSERT_EQ(PlayToExit(60), "0");

      // The module counts a point only after showing it, so an unknown one ends as the one before.
      const char* index = player == kClass ? "1" : kind == std::string("Unknown") ? "_0" : "_1";
      const std::string point =
          Format("start {0}1, ", kind) + Replace(told, "end", Format("end {0}{1}", kind, index));
      const std::string total = Format("total {0}, CourseEnd 2", told[0] == 's' ? told[6] : '0');
      EXPECT_EQ(Join(Told(), ", "),
                point + ", " + (player == kClass ? total + ", result 0" : "result 0, " + total));
    }
  }
  EXPECT_EQ(Logged("Unknown is passed over"), 2);
}

TEST_F(OverlayVideoTest, ATouchCountsInsideItsSquareOnAnyScreenAndJumpsToThePointsEnd) {
  StageOptions pad = DefaultOptions();
  pad.screen = {960, 720};  // the film is 15 screen pixels a pixel, a canvas unit is half of one
  Restart(pad);
  AddPoint("VideoTouchSubject", 1, 6, kSpot);
  Start(kClass);
  PlayTo(1.1);
  const Vec2 spot{48 * 15, 360 + 9 * 15};
  Touch(spot + Vec2(47, 0));
  EXPECT_TRUE(Stars().empty());
  Touch(spot + Vec2(43, -43));
  EXPECT_THAT(Stars(), ElementsAre(3));
  EXPECT_NEAR(Film().Time(), 6, 0.3);
}

TEST_F(OverlayVideoTest, WithoutARadiusNothingIsHitAndThePointEndsWithItsTime) {
  const auto leaveOutRadius = [](const char* config) {
    return Replace(Replace(config, R"(, "point_radius": 150)", ""), R"(, "point_radius": 90)", "");
  };
  AddPoint("VideoTouchSubject", 1, 3, leaveOutRadius(kSpot));
  AddPoint("VideoMultiClick", 4, 6, leaveOutRadius(kTwoOptions));
  AddPoint("VideoMatchDrag", 7, 9, leaveOutRadius(kTwoOptions));
  for (const Player player : {kClass, kModule}) {
    Restart(DefaultOptions());
    Start(player);
    PlayTo(1.1);
    Touch("Spot");
    PlayTo(4.5);
    Touch(Vec2(320, 360));
    PlayTo(7.5);
    Drag({960, 360}, {320, 360});
    EXPECT_TRUE(PlayUntil([this] { return std::ranges::count(Told(), "result 1") == 3; }));
    for (const ChildKind who : desktop::kChildren) {
      SCOPED_TRACE(Format("{0} in player {1}", desktop::ToString(who), player));
      Seat(who);
      Start(player);
      EXPECT_EQ(PlayToExit(120), "0");
      EXPECT_TRUE(Stars().empty());
    }
  }
}

TEST_F(OverlayVideoTest, TwoFingersOnTheFigureWinOnceAndAMomentLateIsEarlyEnough) {
  AddPoint("VideoTouchSubject", 1, 6, kSpot);
  AddPoint("VideoTouchSubject", 7, 7.5, kSpot);
  Start(kClass);
  PlayTo(1.1);
  TouchBoth("Spot", "Spot");
  EXPECT_THAT(Stars(), ElementsAre(3));
  PlayTo(7.5);
  Frames();
  ASSERT_THAT(Told(), Contains("result 1"));
  TouchBoth("Spot", "Spot");
  AwaitShown("Finish/Yes");
  EXPECT_THAT(Stars(), ElementsAre(3, 3));
  EXPECT_EQ(std::ranges::count(Told(), "result 2"), 2);
}

TEST_F(OverlayVideoTest, APointTakesOverFromOneThatStillLingersAndAReplayEarnsNothingNew) {
  AddPoint("VideoQuestionSubject", 1, 2, kCards);
  AddPoint("VideoQuestionSubject", 2.5, 8, kCards);
  Start(kClass);
  PlayTo(6);
  ASSERT_TRUE(Part("Question").IsShown());
  for (const char* mark : {"Card1/Right", "Card2/Right", "Card3/Right"})
    EXPECT_FALSE(Part("Question").Find(mark)->IsActive()) << "it is the last question's";
  Seat(ChildKind::Right);
  AwaitShown("Finish/Yes");
  Play(1);  // the buttons grow last
  Touch("Again");
  PlayTo(1);
  ASSERT_EQ(PlayToExit(), "0");
  EXPECT_THAT(Stars(), ElementsAre(3, 3, 3));
  EXPECT_THAT(Told(), testing::IsSupersetOf({"total 3", "total 6"}));
  EXPECT_EQ(host.Count("CourseEnd"), 2);
}

TEST_F(OverlayVideoTest, OfPointsThatTouchFromTheFilmsStartToItsEndEachIsAskedAndAlone) {
  AddPoint("VideoTouchSubject", 0, 2, kSpot);
  AddPoint("VideoQuestionSubject", 2, 5, kCards);
  AddPoint("VideoMultiClick", 5, 8, kTwoOptions);
  AddPoint("VideoTouchSubject", 8, 10, kSpot);
  for (const Player player : {kClass, kModule}) {
    Seat(ChildKind::Right);
    Start(player);
    ASSERT_TRUE(PlayUntil([] { return Video() && Part("MultiClick").IsShown(); }));
    EXPECT_FALSE(Part("Question").IsShown()) << "it would still show its result";
    EXPECT_EQ(PlayToExit(), "0");
    EXPECT_THAT(Stars(), ElementsAre(3, 3, 3, 3));
  }
}

TEST_F(OverlayVideoTest, WhoAnswersAtOnceLosesNoPointThatOverlaps) {
  AddPoint("VideoTouchSubject", 1, 6, kSpot);
  AddPoint("VideoQuestionSubject", 3, 9, kCards);
  AddPoint("VideoMultiClick", 5, 7, kTwoOptions);
  Seat(ChildKind::Right);
  for (const Player player : {kClass, kModule}) {
    Start(player);
    EXPECT_EQ(PlayToExit(), "0");
    EXPECT_THAT(Stars(), ElementsAre(3, 3, 3));
  }

  // Two at once: the first answer leaves the other point its time.
  child.reset();
  Start(kClass);
  PlayTo(3.5);
  Touch("Touch/Spot");
  Play(1);
  EXPECT_LT(Film().Time(), 5.5);
  EXPECT_TRUE(Part("Question").IsShown());
}

TEST_F(OverlayVideoTest, ALateReadingsStarsGoToItsOwnPointAndNotToTheNext) {
  AddPoint("VideoReadSubject", 1, 2, R"("read_text": "cat")");
  AddPoint("VideoTouchSubject", 2, 8, kSpot);
  for (const Player player : {kClass, kModule}) {
    child.reset();
    Start(player);
    PlayTo(2.5);
    ASSERT_TRUE(standIn->microphone.Waiting());
    standIn->microphone.SayRight();
    ASSERT_TRUE(PlayUntil([this] { return !Stars().empty(); }));
    Seat(ChildKind::Right);
    EXPECT_EQ(PlayToExit(), "0");
    EXPECT_THAT(Told(), Contains("total 6"));
  }
}

TEST_F(OverlayVideoTest, AReadingRightAfterAnotherShowsItsTimeAndALongLineInLargeLetters) {
  AddPoint("VideoReadSubject", 1, 3, R"("read_text": "cat")");
  AddPoint("VideoReadSubject", 3, 6, R"("read_text": "I can see the big rabbit.")");
  Start(kClass);
  for (const double time : {1.5, 3.5}) {
    PlayTo(time);
    EXPECT_TRUE(Part("Read/Time").IsShown()) << "at " << time;
    EXPECT_GT(Part("Read/Word/Text").Get<Text>()->ShownFontSize(), 80) << "at " << time;
  }
}

TEST_F(OverlayVideoTest, APointWhoseTimeIsUpIsReportedBeforeTheNextBegins) {
  AddPoint("VideoQuestionSubject", 1, 3, kCards);
  AddPoint("VideoQuestionSubject", 3, 5, kCards);
  AddPoint("VideoTouchSubject", 5, 6, kSpot);
  Seat(ChildKind::Silent);
  Start(kClass);
  EXPECT_EQ(PlayToExit(), "0");
  EXPECT_EQ(Join(Told(), ", "),
            "start VideoQuestionSubject0, end VideoQuestionSubject0, result 1, "
            "start VideoQuestionSubject1, end VideoQuestionSubject1, result 1, "
            "start VideoTouchSubject2, end VideoTouchSubject2, result 1, total 0, CourseEnd 2");
}

TEST_F(OverlayVideoTest, APieceIsJudgedWhereItIsWhenTheFocusGoesAndOnlyOnce) {
  AddPoint("VideoMatchDrag", 1, 9, kTwoOptions);
  Start(kClass);
  PlayTo(1.2);
  const Vec2 target{320, 360}, piece{960, 360};
  Drag(piece, target + Vec2(0, 105));
  Play(0.6);
  EXPECT_TRUE(Stars().empty()) << "the target reaches 100 screen pixels";

  Service<Input>().Press(piece);
  Frames();
  for (const Vec2 step : {Vec2(700, 360), target + Vec2(0, 95)}) {
    Service<Input>().Move(step);
    Frames();
  }
  stage->focusChanged(false);
  Frames();
  stage->focusChanged(true);
  Touch(target + Vec2(0, 95));
  EXPECT_THAT(Stars(), ElementsAre(3));
}

TEST_F(OverlayVideoTest, OfTwoEqualPiecesEachFitsThePlaceOfTheOther) {
  AddPoint("VideoMatchDrag", 1, 9, R"("options": [
    {"index": 1, "url": @, "point_coordinate": "10,10", "point_radius": 90},
    {"index": 2, "url": @, "point_coordinate": "54,10", "point_radius": 90},
    {"index": 3, "url": @, "point_coordinate": "10,30", "correct": 1},
    {"index": 4, "url": @, "point_coordinate": "54,30", "correct": 2}])");
  Start(kClass);
  PlayTo(1.2);
  const Vec2 left{200, 520}, right{1080, 520}, below{0, -400};
  Drag(left + below, right);
  Drag(right + below, right);
  EXPECT_TRUE(Stars().empty()) << "that place has its piece";
  Play(0.6);
  Drag(right + below, left);
  EXPECT_THAT(Stars(), ElementsAre(3));
}

TEST_F(OverlayVideoTest, TheSliderSeeksPastPointsButNeverToTheEnd) {
  AddPoint("VideoTouchSubject", 5, 6, kSpot);
  content["config"]["videos"]["a"] = {
      {"en_srt_url", Publish("films/a.srt", "00:00:01,000 --> 00:00:04,000\nHello")}};
  Start(kClass);
  PlayTo(0.5);
  Touch("ControlButton");
  VideoPlayerPanel& bar = *Video()->VideoControlPanel;
  EXPECT_FALSE(bar.IsShown()) << "not in the first frames";
  PlayTo(1.2);
  OpenTheBar();
  Shot("bar");
  EXPECT_EQ(bar.VideoInteractionPoints.at(0)->object->LocalPosition().x, 760);
  EXPECT_EQ(Part("Subtitle").Get<Text>()->GetText(), "Hello");
  EXPECT_GT(ScreenCenter(Part("Subtitle")).y, ScreenCenter(Part("Seek")).y + 40) << "above the bar";
  Touch("SubtitleOn");
  EXPECT_FALSE(Part("Subtitle").IsShown());

  // The second movement comes while the film is on its way to where the first one led.
  const Vec2 end = ScreenCenter(Part("Seek")) + Vec2(498, 0);
  Service<Input>().Press(end - Vec2(300, 0));
  Frames(3);
  for (const float left : {150, 0}) Service<Input>().Move(end - Vec2(left, 0));
  Play(6);
  EXPECT_EQ(Film().Frame(), 95);
  EXPECT_TRUE(bar.IsShown());
  bar.Hide();  // under the finger
  Service<Input>().Release(end);
  AwaitShown("Finish/Yes");
  Shot("finish");
  EXPECT_THAT(Told(), ElementsAre("total 0", "CourseEnd 2", "result 0"));
}

TEST_F(OverlayVideoTest, TheFilmGoesOnWhereTheFingerWasWhenTheBarCloses) {
  Start(kClass);
  PlayTo(1.2);
  OpenTheBar();
  const Vec2 middle = ScreenCenter(Part("Seek"));
  Service<Input>().Press(middle - Vec2(300, 0));
  Frames(3);
  Part("Seek").FindBelow<Slider>()->onValueChanged.Add(
      Video(), [](float) { Video()->VideoControlPanel->Hide(); });
  Service<Input>().Move(middle);
  ASSERT_TRUE(PlayUntil([] { return Film().IsPlaying(); }));
  EXPECT_NEAR(Film().Frame(), 50, 3);
}

TEST_F(OverlayVideoTest, AFilmThatIsPausedInItsFirstFramesCanGoOn) {
  Start(kClass);
  PlayTo(1.2);
  OpenTheBar();
  Touch(ScreenCenter(Part("Seek")) - Vec2(498, 0));
  ASSERT_TRUE(PlayUntil([] { return Film().IsPlaying(); }));
  Touch("Pause");
  ASSERT_LT(Film().Frame(), 10);
  SecondsUntil([] { return !Video()->VideoControlPanel->IsShown(); });

  PressBack();
  Touch("Exit/Yes");
  EXPECT_TRUE(Film().IsPlaying());
  Film().SetFrame(0);
  Video()->VideoControlPanel->PauseVideo();
  Play(4);
  Touch("ControlButton");
  Play(0.3);
  Touch("Play");
  AwaitShown("Finish/Yes");
}

TEST_F(OverlayVideoTest, OnlyItsOwnFilmEndsAClassWhenItIsMissing) {
  const std::string gone = Replace(film, "a.mp4", "gone");
  UseHeader(gone + ".mp4");
  content["config"]["videos"]["a"]["en_srt_url"] = gone + ".srt";
  AddPoint("VideoQuestionSubject", 1, 2, kCards);
  Points()[0]["video_session_config"]["option_imgs"][0] = gone + ".png";
  Start(kClass);
  AwaitShown("Finish/Yes");
  Sign(gone);
  for (const Player player : {kClass, kOlder}) {
    Start(player);
    EXPECT_EQ(PlayToExit(), "-3");
  }
}

TEST_F(OverlayVideoTest, AFinishedFilmOfALessonStaysFinishedAfterAPause) {
  AddPoint("VideoTouchSubject", 1, 2, kSpot);
  Start(kModule);
  PlayTo(1.1);
  VideoPlayer& film = Film();
  AwaitClip("bye");
  PauseLatch::S().PauseLesson(true);
  Frames(10);
  PauseLatch::S().ResumeLesson();
  Frames(2);
  EXPECT_FALSE(film.IsPlaying());
  EXPECT_EQ(PlayToExit(), "0");
}

TEST_F(OverlayVideoTest, TheBarGoesByItselfAndLeavingSavesTheStars) {
  AddPoint("VideoTouchSubject", 0.5, 1, kSpot);
  Start(kClass);
  PlayTo(0.6);
  Touch("Spot");
  PlayTo(1.5);
  Touch("ControlButton");
  Play(0.5);
  Shot("locked");
  EXPECT_NEAR(SecondsUntil([] { return !Video()->VideoControlPanel->IsShown(); }), 3.3, 0.15);

  OpenTheBar();
  Touch("Back");
  Shot("exit");
  const int frame = Film().Frame();
  NewVideoClassScene::Current()->HoldForNotice(true);
  NewVideoClassScene::Current()->HoldForNotice(false);
  Play(1);
  EXPECT_EQ(Film().Frame(), frame) << "a notice's end does not play behind the question";

  const std::string user = UserDataManager::S().UserID();
  Touch("Exit/No");
  EXPECT_EQ(PlayToExit(), "-6");
  EXPECT_EQ(Told().back(), "CourseEnd 1");
  EXPECT_EQ(Prefs().GetString(user + "NewVideoClassID"), "class");
  EXPECT_EQ(Prefs().GetInt(user + "NewVideoFrame"), frame);
  EXPECT_EQ(Prefs().GetInt(user + "NewInteractionStar0"), 3);
}

TEST_F(OverlayVideoTest, TheClassBeginsOnceAfterItsHeaderAlsoABrokenOne) {
  const std::string header = *ReadFile(MakeVideo(home.Path() / "header.mp4", 2));
  for (const auto& [name, bytes, seconds] :
       {std::tuple{"whole", header, 2.0}, {"broken", std::string("no film"), 0.0}}) {
    Restart(DefaultOptions());
    const std::string address = Publish(Format("films/{0}.mp4", name), bytes);
    UseHeader(address);
    Start(kClass);
    ASSERT_TRUE(PlayUntil([this] { return host.Count("ResumeCourse") > 0; })) << name;
    PressBack();
    EXPECT_FALSE(Part("Exit").IsShown());
    EXPECT_NEAR(SecondsUntil([] { return Film().IsPlaying(); }), seconds, 0.2) << name;
    Play(1);
    EXPECT_EQ(host.Count("ResumeCourse"), 1) << name;
    EXPECT_EQ(FileExists(DownloadManager::GetFilePath(address)), bytes == header)
        << "the next class fetches a broken one again";
  }
}

TEST_F(OverlayVideoTest, AStreamAndItsJingleBeginWithTheFirstPicture) {
  const std::string bytes =
      *ReadFile(Encode(home.Path() / "slow.mp4",
                       "-f lavfi -i testsrc2=s=160x90:r=10:d=20,noise=alls=50:allf=t "
                       "-preset ultrafast -crf 10 -pix_fmt yuv420p -movflags +faststart"));
  WebServer server;
  const std::string address = server.On("/films/slow.mp4", [&](const WebServer::Request& request) {
    if (request.head.find("Range") == std::string::npos) return WebServer::Reply{bytes};
    WebServer::Reply reply = RangeOf(bytes, request);
    reply.delay = 0.2;
    return reply;
  });
  host.answers["getSystemVersion"] = "29";
  UseHeader(address);
  Start(kClass);
  ASSERT_TRUE(PlayUntil([] { return Video() && Part("Header").Get<AudioSource>()->IsPlaying(); }));
  EXPECT_EQ(Part("Header").Get<VideoPlayer>()->Frame(), 0);
  EXPECT_FALSE(Part("Loading").IsShown());

  Sign(address);
  UseHeader("");
  for (const Player player : {kClass, kOlder, kModule}) {
    Restart(DefaultOptions());
    Start(player);
    ASSERT_TRUE(PlayUntil([] { return Video() && !Part("Loading").IsShown(); }));
    EXPECT_EQ(Film().Frame(), 0) << player;
  }
}

TEST_F(OverlayVideoTest, AHeaderThatNeverComesHoldsUpNoFilm) {
  WebServer server;
  UseHeader(server.On("/films/never.mp4", [](const WebServer::Request& request) {
    const bool isStream = request.head.find("Range") != std::string::npos;
    return isStream ? WebServer::Reply{.delay = 600} : WebServer::Reply{"for the cache"};
  }));
  host.answers["getSystemVersion"] = "29";
  SetHttpPatience(0.1);
  Start(kClass);
  ASSERT_TRUE(PlayUntil([] { return Video() && Film().IsPrepared(); }));
  SetHttpPatience(0);
  EXPECT_NEAR(SecondsUntil([] { return Film().IsPlaying(); }), 15, 0.2);
  EXPECT_EQ(host.Count("ResumeCourse"), 1);
}

TEST_F(OverlayVideoTest, ATailComesBeforeTheEndAndAReplayLeavesIt) {
  Start(kClass);
  PlayTo(1);
  static_cast<OverlayVideo*>(Video())->SetTailUrl(MakeVideo(home.Path() / "tail.mp4", 2));
  EXPECT_NEAR(SecondsUntil([] { return Part("Finish").IsShown(); }), 11, 0.3);
  Play(1);
  Touch("Again");
  PlayTo(2);
  EXPECT_EQ(Logged("Video begin!"), 1);
}

TEST_F(OverlayVideoTest, AStreamPlaysWithoutTheCacheAndOneThatBreaksIsNoFinishedClass) {
  const std::string bytes =
      *ReadFile(Encode(home.Path() / "long.mp4",
                       "-f lavfi -i testsrc2=s=320x180:r=10:d=90 -preset ultrafast "
                       "-crf 10 -g 10 -pix_fmt yuv420p -movflags +faststart"));
  std::atomic<bool> expired = false;
  WebServer server;
  Sign(server.On("/films/long.mp4", [&](const WebServer::Request& request) {
    return expired ? WebServer::Reply{"expired", 403} : RangeOf(bytes, request);
  }));
  host.answers["getSystemVersion"] = "29";
  for (const Player player : {kClass, kOlder}) {
    Restart(DefaultOptions());
    expired = false;
    Start(player);
    PlayTo(2);
    EXPECT_FALSE(Part("Seek").IsActive());
    EXPECT_FALSE(FileExists(CacheFolder() / "films___long.mp4"));
    expired = true;
    EXPECT_EQ(PlayToExit(200), "-3");
    EXPECT_THAT(Told(), testing::IsEmpty());
  }

  // Who is asked whether to go on loses nothing by it.
  AddExercise("YesOrNoSubject", 1);
  Seat(ChildKind::Right);
  expired = false;
  Start(kOlder);
  PlayTo(2);
  expired = true;
  double seen = 0;
  EXPECT_TRUE(PlayUntil([&] {
    if (Video()) seen = std::max(seen, Film().Time());
    return standIn->exitCode == "-3";
  }));
  child.reset();
  expired = false;
  Start(kOlder);
  AwaitShown("Continue/Yes");
  Touch("Continue/Yes");
  EXPECT_NEAR(Film().Time(), seen, 0.2);
  EXPECT_EQ(PlayToExit(200), "none");
  EXPECT_THAT(Told(), ElementsAre("total 3", "CourseEnd 2"));
}

TEST_F(OverlayVideoTest, AClassPlaysThoughTheHostNeverAnsweredTheOneBefore) {
  host.answers["getSystemVersion"] = "29";
  for (const Player player : {kOlder, kClass}) {
    bool answers = false;
    host.On("VideoProxy", [&](const HostCall& call) {
      if (answers) host.Send("VideoProxyReturn", call.Text(0));
    });
    Start(player);
    EXPECT_EQ(PlayToExit(60), "none");
    answers = true;
    Start(player);
    PlayTo(2);
  }
}

TEST_F(OverlayVideoTest, AClassWithoutItsVideoEndsAndOneWithOddNumbersPlays) {
  AddPoint("VideoTouchSubject", 1, 2, kSpot);
  Points()[0]["event_time"] = "";
  Seat(ChildKind::Right);
  Start(kClass);
  EXPECT_EQ(PlayToExit(), "0");
  EXPECT_THAT(Told(), Contains("result 0"));

  content.erase("video");
  for (const Player player : {kClass, kOlder}) {
    Start(player);
    EXPECT_EQ(PlayToExit(), "-3");
  }
}

TEST_F(OverlayVideoTest, AReadingOutlastsItsFilmAndAPause) {
  AddPoint("VideoReadSubject", 9, 12, R"("read_text": "cat")");
  for (const Player player : {kClass, kModule}) {
    Restart(DefaultOptions());
    Start(player);
    PlayTo(9.99);
    Play(0.2);
    EXPECT_FALSE(Film().IsPlaying());
    ASSERT_TRUE(standIn->microphone.Waiting());
    player == kClass ? PressBack() : PauseLatch::S().PauseLesson(true);
    Play(70);  // longer than it waits for a score
    EXPECT_FALSE(standIn->microphone.Waiting());
    player == kClass ? Touch("Exit/Yes") : PauseLatch::S().ResumeLesson();
    ASSERT_TRUE(PlayUntil([this] { return standIn->microphone.Waiting(); }));
    EXPECT_FALSE(Film().IsPlaying()) << "it would start anew";
    if (player == kModule) EXPECT_TRUE(Said().empty());
    standIn->microphone.SayRight();
    Seat(ChildKind::Right);
    ASSERT_EQ(PlayToExit(), "0");
    EXPECT_EQ(Told(), Split(player == kClass
                                ? "start VideoReadSubject0|stars 3|end VideoReadSubject0|result 2|"
                                  "end VideoReadSubject0|total 3|CourseEnd 2"
                                : "start VideoReadSubject0|stars 3|end VideoReadSubject_0|result 2|"
                                  "end VideoReadSubject_0|total 3|CourseEnd 2",
                            '|'));
  }
}

TEST_F(OverlayVideoTest, APointThatIsOpenAtTheFilmsEndEndsBeforeTheTotal) {
  AddPoint("VideoTouchSubject", 9, 12, kSpot);
  Seat(ChildKind::Silent);
  Start(kClass);
  ASSERT_EQ(PlayToExit(), "0");
  EXPECT_THAT(Told(), ElementsAre("start VideoTouchSubject0", "end VideoTouchSubject0", "result 1",
                                  "total 0", "CourseEnd 2"));
}

TEST_F(OverlayVideoTest, NothingIsHeardBehindTheExitQuestion) {
  AddPoint("VideoReadSubject", 2, 12, R"("read_text": "cat")");
  Start(kClass);
  PlayTo(2.1);
  for (int pause = 0; pause < 2; ++pause) {  // during the notice, and once it listens
    PressBack();
    PressBack();
    Play(10);
    EXPECT_EQ(host.Count("Eval"), pause);
    EXPECT_FALSE(standIn->microphone.Waiting());
    Touch("Exit/Yes");
    ASSERT_TRUE(PlayUntil([this] { return standIn->microphone.Waiting(); }));
  }
  Shot("asked-again");
  EXPECT_GT(Part("Read/Time/Fill").LocalScale().x, 0.5f);
  standIn->microphone.SayRight();
  PressBack();
  Play(10);
  EXPECT_TRUE(Stars().empty());
  Touch("Exit/Yes");
  Frames(5);
  EXPECT_THAT(Stars(), ElementsAre(3));
  EXPECT_GT(Film().Time(), 9) << "it goes on from the point's end, not from its own start";
}

TEST_F(OverlayVideoTest, APointThatTheNetworkInterruptedStillEnds) {
  AddPoint("VideoTouchSubject", 1, 3, kSpot);
  Start(kClass);
  PlayTo(2);
  Video()->NetworkStatusChange("0");
  Frames(30);
  Shot("offline");
  Touch("Offline/Yes");
  EXPECT_FALSE(Film().IsPlaying()) << "the network is still away";
  Video()->NetworkStatusChange("1");
  Touch("Offline/Yes");
  AwaitShown("Finish/Yes");
  EXPECT_THAT(Told(), Contains("result 1"));
}

TEST_F(OverlayVideoTest, ASavedClassCanBeContinuedAndADeveloperCanHurryAndFinishIt) {
  AddPoint("VideoTouchSubject", 1, 4, kSpot);
  Start(kClass);
  PlayTo(1.1);
  Touch("Spot");
  PressBack();
  Touch("Exit/No");
  ASSERT_EQ(PlayToExit(), "-6");

  Start(kClass);
  PlayTo(0.1);
  auto& manager = static_cast<NewVideoClassManager&>(*Video());
  manager.ContinueClass(true);
  EXPECT_NEAR(Film().Time(), 4, 0.4);
  manager.VideoSpeedUp();
  EXPECT_LT(SecondsUntil([] { return Film().Time() > 7; }), 0.5);
  manager.FinishClass();
  EXPECT_THAT(Told(), ElementsAre("total 3", "CourseEnd 2"));
}

TEST_F(OverlayVideoTest, OnlyTheModuleGivesUpAReadingThatGetsNoScore) {
  AddPoint("VideoReadSubject", 0.5, 1, R"("read_text": "cat")");
  for (const Player player : {kClass, kModule}) {
    Restart(DefaultOptions());
    Start(player);
    PlayTo(0.8);
    RecordManager::S().CancelRecord();
    PlayTo(5.8);
    EXPECT_TRUE(Stars().empty());
    PlayTo(6.2);
    EXPECT_EQ(Stars(), player == kModule ? std::vector{2} : std::vector<int>());
    if (player == kClass)
      EXPECT_NEAR(SecondsUntil([] { return Part("Finish").IsShown(); }, 100), 3.8, 0.5)
          << "nobody is asked";
  }
}

TEST_F(OverlayVideoTest, AScoreThatComesTooLateDoesNotAnswerTheNextReading) {
  AddPoint("VideoReadSubject", 0.5, 1, R"("read_text": "cat")");
  AddPoint("VideoReadSubject", 7, 9, R"("read_text": "dog")");
  host.On("Eval", [this](const HostCall&) { host.Send("DidStartRecording"); });
  const auto score = [this](const char* all) {
    host.Send("EvalReturn", Format(R"({"finished": 1, "status": 0, "all": {0}})", all));
    Frames(3);
  };
  for (const Player player : {kClass, kModule}) {
    Start(player);
    ASSERT_TRUE(PlayUntil([this] { return host.Count("Eval") == 2; }));
    EXPECT_THAT(Stars(), ElementsAre(2));
    score("0.9");
    EXPECT_THAT(Stars(), ElementsAre(2));
    host.Send("DidStopRecording");
    Frames(3);
    score("0.1");
    EXPECT_THAT(Stars(), ElementsAre(2, 2));
    Restart(DefaultOptions());
  }
}

TEST_F(OverlayVideoTest, TheHostHearsOfAReadingThatIsScoredTooLateButNobodyIsPaidForIt) {
  AddPoint("VideoReadSubject", 0.5, 1,
           R"("read_text": "the cat and the dog sat on the mat in the sun")");
  Start(kModule);
  PlayTo(6.2);
  EXPECT_EQ(Told().back(), "result 1");
  ASSERT_TRUE(standIn->microphone.Waiting());
  standIn->microphone.SayRight();
  EXPECT_TRUE(PlayUntil([this] { return Told().back() == "result 2"; }));
  EXPECT_THAT(Stars(), ElementsAre(2));
}

}  // namespace
}  // namespace nimbra
