/*
 * Plays the loading screens against a local web server and reads from them what a child would see
 * and hear. Scene() goes the way of a course, from Show() through Fetch() to Hide(), and sets
 * contentStarted if it gets through. Start() leaves it running on the download manager while the
 * test lets time pass, changes the server's replies and looks at the panel. The later tests open
 * panels or place components themselves, without a download.
 */
#include "engine/draw/Image.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/CourseDownload.h"
#include "nimbra/delivery/screens/DownLoad_UI.h"
#include "nimbra/delivery/screens/DownloadPanel.h"
#include "nimbra/delivery/screens/DownloadingPanel.h"
#include "nimbra/delivery/screens/LoadingGameManager.h"
#include "nimbra/delivery/screens/MoveTarget.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/lesson/dialogs/SpaceSceneInitPanel.h"
#include "nimbra/lesson/room/RunningLesson.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"
#include "tests/nimbra/delivery/DeliveryTest.h"

namespace nimbra {
namespace {

using enum CourseDownload::OnFailure;

class LoadingScreenTest : public DeliveryTest {
 protected:
  // Takes the files by value because the routine outlives the call that starts it. If too many
  // have failed it returns before Hide(), so contentStarted stays false.
  Routine Scene(std::vector<UrlParser> files, CourseDownload::OnFailure onFailure) {
    CourseDownload download;
    co_await download.Show(LoadUIType::Pay);
    download.Add(files);
    co_await download.Fetch(CourseDownload::Measure::Files, onFailure);
    if (onFailure == BearAFew && download.ExitIfFailed()) co_return;
    co_await download.Hide();
    contentStarted = true;
    EXPECT_EQ(DownloadPanel::Open()->MaskedAll->color, kBlack);
  }
  void Start(std::vector<UrlParser> files, CourseDownload::OnFailure onFailure = BearAFew) {
    Downloads().StartRoutine(Scene(std::move(files), onFailure));
  }

  bool Shows(const std::string& picture) const {
    return panel->LoadIcon->IsLive() &&
           panel->LoadIcon->sprite == BuiltIn().Get<Sprite>("Texture/LoadingIcons/" + picture);
  }
  static bool MusicPlays() { return AudioManager::S().Music().IsPlaying(); }
  static std::vector<MoveTarget*> Bubbles() {
    std::vector<MoveTarget*> out = LoadingGameManager::S().object->FindAllBelow<MoveTarget>();
    // Bubbles that may not move, such as popped ones, do not count as present.
    std::erase_if(out, [](MoveTarget* bubble) { return !bubble->CanMove; });
    return out;
  }

  Ref<DownloadPanel> panel = DownloadPanel::Open();
  bool contentStarted = false;
};

TEST_F(LoadingScreenTest, WarnsWhileTheNetworkIsAwayAndThenHandsOver) {
  // A single reply is repeated for good, so both files stay at 503 until the test serves them.
  Start({InTurn("/a/1", {{.status = 503}}), InTurn("/a/2", {{.status = 503}})});
  Play(5);
  EXPECT_TRUE(Shows("ai_kl_loading"));
  EXPECT_TRUE(MusicPlays());
  Play(1.5);
  EXPECT_TRUE(Shows("network_error"));
  Shot("loading-no-network");
  EXPECT_FALSE(MusicPlays());

  // 1234 x 512 bytes are 617 KB. The panel shows 1,234 KB/s, as a rate taken over half a second
  // would.
  server.Serve("/a/1", std::string(1234 * 512, 'x'));
  ASSERT_TRUE(PlayUntil([&] { return Shows("ai_kl_loading"); }));
  EXPECT_EQ(panel->DownloadSpeedText->GetText(), "1,234 KB/s");
  Play(2);
  EXPECT_TRUE(MusicPlays());
  // Progress is measured in files: one of two is half, whatever their sizes. The bar's width is
  // compared with its parent's for the same 0.5.
  EXPECT_EQ(panel->text->GetText(), "50.00%");
  Shot("loading-halfway");
  EXPECT_NEAR(panel->side->object->Size().x / panel->side->object->Parent()->Size().x, 0.5, 0.03);

  server.Serve("/a/2", "x");
  ASSERT_TRUE(PlayUntil([&] { return contentStarted; }));
  EXPECT_FALSE(panel->bodyRoot->IsShown());
  Play(0.6);
  EXPECT_FALSE(panel);
  EXPECT_FALSE(MusicPlays());
  EXPECT_THAT(errors, IsEmpty());
}

TEST_F(LoadingScreenTest, ADeadAddressIsNoLostNetwork) {
  Start({"http://127.0.0.1:1/a/dead", server.Url("/a/gone"), server.Serve("/a/1", "x")}, GoOn);
  // Stops at either outcome, so the next line tells whether the course began or the warning came
  // first.
  ASSERT_TRUE(PlayUntil([&] { return contentStarted || Shows("network_error"); }, 15));
  EXPECT_TRUE(contentStarted);
}

TEST_F(LoadingScreenTest, MusicThatFallsDueInTheFadeNeverStarts) {
  Downloads().TryAddDownLoadFile("http://h/a/file");
  // Each wait ends shortly before the music would start, so the start falls into the fade. The
  // five seconds that follow would let it be heard if the fade had not called it off.
  for (const double secondsBeforeFade : {3.2, 3.5, 3.9}) {
    DownloadPanel::Open()->SetProgress(0);
    Play(secondsBeforeFade);
    DownloadPanel::Open()->ShowHide();
    Play(5);
    EXPECT_FALSE(MusicPlays()) << secondsBeforeFade;
  }
}

TEST_F(LoadingScreenTest, AFileThatIsGoneEndsOnlyACourseThatCannotDoWithout) {
  Start({server.Url("/a/gone")}, GoOn);
  Play(10);
  // Reads the flag and clears it for the second run.
  EXPECT_TRUE(std::exchange(contentStarted, false));
  EXPECT_EQ(ExitCodeHeard(), "none");
  // Four files are gone for good, which is more than a few. The fifth is busy for ever, and the
  // course must end without waiting for it.
  std::vector<UrlParser> files{InTurn("/a/busy", {{.status = 503}})};
  for (const char* gone : {"/a/1", "/a/2", "/a/3", "/a/4"}) files.emplace_back(server.Url(gone));
  Start(files);
  Play(15);
  EXPECT_FALSE(contentStarted);
  EXPECT_EQ(ExitCodeHeard(), "-3");
}

TEST_F(LoadingScreenTest, ThePictureFollowsTheCourseAndTheButtonLeavesIt) {
  ApplicationManager::S().BusinessType = BUSSINESSTYPE::TUVANE;
  panel->ShowType(LoadUIType::UnZip);
  Play(7);
  // Seven seconds are longer than the network warning takes in the first test, and still no
  // picture is up.
  EXPECT_FALSE(panel->LoadIcon->IsLive());
  for (const auto& [type, picture] : {std::pair{LoadUIType::FreeTrial, "ai_trial_loading"},
                                      {LoadUIType::Pay, "ai_pay_loading"}}) {
    panel->ShowType(type);
    Play(0.4);
    EXPECT_TRUE(Shows(picture)) << picture;
    Shot(picture);
    EXPECT_EQ(panel->LoadIcon->color, kWhite);
  }
  ASSERT_TRUE(Service<Hand>().Tap(*panel->object->Find("Leave")));
  EXPECT_EQ(ExitCodeHeard(), "-6");
  EXPECT_FALSE(panel);
}

TEST_F(LoadingScreenTest, BubblesSpellTheNameStayInSightAndComeBack) {
  ApplicationManager::S().UserData = std::make_shared<Lecture::AppUserData>();
  ApplicationManager::S().UserData->set_name("A 安");
  // The space gets no bubble: each one shows "A" or "安".
  RandomSource untouched = stage->random;
  LoadingGameManager& game = LoadingGameManager::S();
  Play(2);
  const Vec3 before = Bubbles().at(0)->object->LocalPosition();
  Frames();
  // The distance covered in a single frame, about 4 units.
  EXPECT_NEAR(glm::distance(Bubbles()[0]->object->LocalPosition(), before), 4, 1.5);
  Play(120);
  ASSERT_EQ(Bubbles().size(), 6u);
  for (MoveTarget* bubble : Bubbles()) {
    EXPECT_THAT(bubble->text_Content->GetText(), testing::AnyOf("A", "安"));
    // Positive only outside the limits; after two minutes no bubble may be 20 units or more beyond
    // them.
    const Vec2 beyond = glm::abs(Vec2(bubble->object->LocalPosition())) - game.LimitPos();
    EXPECT_LT(std::max(beyond.x, beyond.y), 20);
  }

  MoveTarget* tapped = Bubbles().back();
  ASSERT_TRUE(Service<Hand>().Tap(*tapped->object));
  ASSERT_TRUE(PlayUntil([&] { return tapped->Effect->IsShown(); }, 1));
  // A second pop of the same bubble must change nothing: one is missing after 1.2 seconds, and one
  // comes back.
  tapped->Pop();
  Play(1.2);
  EXPECT_EQ(Bubbles().size(), 5u);
  Play(1);
  EXPECT_EQ(Bubbles().size(), 6u);

  game.DealBubbleHide();
  Play(3);
  EXPECT_THAT(Bubbles(), IsEmpty());
  // The copy was made before the bubbles began. Equal next draws show that they took nothing from
  // the stage's random source, so they cannot change what a course draws.
  EXPECT_EQ(stage->random.Int(0, 1 << 30), untouched.Int(0, 1 << 30));
}

TEST_F(LoadingScreenTest, TheHintCountsSecondsInDots) {
  const DownloadingPanel* hint = UIManager::S().OpenUIPanel<DownloadingPanel>();
  // Half a second puts each look in the middle of a step, away from the moment when the text
  // changes. After two dots it starts again with none.
  Play(0.5);
  for (const char* text : {"Downloading", "Downloading.", "Downloading..", "Downloading"}) {
    EXPECT_EQ(hint->text->GetText(), text);
    Play(1);
  }
}

TEST_F(LoadingScreenTest, TheOtherHintBlinksUntilTheLessonIsSetUp) {
  struct : RunningLesson, Object {
    float GetInitProgress() const override { return progress; }
    float progress = 0;
  } lesson;
  lesson.Open(&lesson);
  const Ref<SpaceSceneInitPanel> hint = UIManager::S().OpenUIPanel<SpaceSceneInitPanel>();
  Play(0.5);
  // The colour changes each second between the first two entries of FontColorS.
  for (const int color : {0, 1, 0}) {
    EXPECT_EQ(hint->DownloadText->color, hint->FontColorS[color]);
    Play(1);
  }
  // Full progress closes the hint within a frame, and the reference to it becomes empty.
  lesson.progress = 1;
  Frames();
  EXPECT_FALSE(hint);
}

TEST_F(LoadingScreenTest, TheDecorationsLayersNeverLeaveAGap) {
  SceneObject* screen = Screen(R"(<Object>
      <DownLoad_UI Phone="Phone" Phone_End="End" Teacher="Any" Teacher_End="End" TwoTeacher="Any"
                   Col="#ffffff00; #ffffff" EndPhoneRect="End" DownImageRect="Box" BGRect="Box"
                   FillImage_rect="Line" Line01="A; B; C"/>
      <Object name="Phone"/> <Object name="End" at="300,0"/> <Image name="Any"/>
      <Object name="Box"/> <Object name="Line"/>
      <Object><Object name="A" at="-200,0"/><Object name="B" at="-100,0"/><Object name="C"/></Object>
    </Object>)");
  // The three tiles are 100 wide and wrap round after 300. In 7.5 tiles each moves 750, which
  // leaves them at -150, -50 and 50.
  Play(28 * 7.5);  // seven and a half tiles have gone by
  std::vector<float> places;
  for (const char* tile : {"A", "B", "C"}) places.push_back(screen->Find(tile)->Position().x);
  // Wrapping changes the order of the tiles, so the places are sorted before they are compared.
  std::ranges::sort(places);
  EXPECT_THAT(places, testing::Pointwise(testing::FloatNear(1), {-150, -50, 50}));
  EXPECT_EQ(screen->Find("Phone")->Position().x, 300);
  EXPECT_EQ(screen->Find("Any")->Get<Image>()->color, kWhite);
  // However small the share, the line keeps a width of 40.
  screen->Get<DownLoad_UI>()->SetLineWidth(0.001f);
  EXPECT_EQ(screen->Find("Line")->Size().x, 40);
}

}  // namespace
}  // namespace nimbra
