/*
 * Runs a lesson and checks what may stop it, what lets it go on and what must not disturb it: the
 * pause panel, the app's return from the background, a lost network, notices, attention checks and
 * the mascot's interruptions. Most tests send host messages through Hear or tap buttons, let time
 * pass with Play, and then read the time scale through Paused. Several holds can overlap, and many
 * tests check that ending one neither releases another nor leaves one behind. The fixture starts
 * in Puppet, which may be interrupted; Busy, the next module, may not. After an interruption the
 * same check rests for a while, which explains the long waits between rounds.
 */
#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "engine/io/Preferences.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Input.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/lesson/LessonScene.h"
#include "nimbra/lesson/dialogs/PausePanel.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/interrupt/InterruptManager.h"
#include "nimbra/lesson/interrupt/InterruptPanel.h"
#include "nimbra/lesson/mascot/LittleMonsterManager.h"
#include "nimbra/lesson/mascot/Mascot.h"
#include "nimbra/lesson/pause/PauseLatch.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/room/RunningLesson.h"
#include "nimbra/lesson/sequence/LessonManager.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/camera/StickerManager.h"
#include "tests/nimbra/lesson/Puppet.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

// Modules are defined by type, so a type of its own lets the same puppet be registered a second
// time with kNoInterrupt.
struct Busy : Puppet {};

// A lesson that runs, for all that stops it.
class PauseTest : public LessonTest {
 protected:
  PauseTest() {
    Define<Puppet>();
    Define<Busy>(kNoInterrupt);
    AddModule("Puppet");
    AddModule("Busy");
    Reach();
    Play(2);
  }

  // A stopped lesson is one whose time scale is zero, whichever hold caused it; tests that need
  // the cause also ask for the panel or the check's mode.
  static bool Paused() { return Now().scale == 0; }
  static InterruptManager& Checks() { return InterruptManager::S(); }
  static LittleMonsterManager& Mascot() { return *nimbra::Mascot(); }
  void Hear(const std::string& message, const std::string& text = {}) {
    host.Send(message, text);
    // The checks read their result right after Hear, so it gives the lesson two frames to act on
    // the message.
    Frames(2);
  }
  void OpenPausePanel() {
    Tap("Hud/Pause");
    Play(0.5);
  }
  static bool IsHeard(const std::string& name) {
    return std::ranges::any_of(
        AudioManager::S().object->FindAllBelow<AudioSource>(), [&](const AudioSource* source) {
          return source->IsPlaying() && source->clip->Name() == "Sound/" + name;
        });
  }
  void SitTooClose() {
    Hear("GetFaceDistice", "1,0.9");
    // Four seconds cover both stages: the warning, which still shows after 2.5 seconds, and the
    // stop that follows it.
    Play(4);
  }
};

// --- The pause panel and its relatives ---

TEST_F(PauseTest, TheChildGoesOnSkipsOrLeaves) {
  OpenPausePanel();
  Shot("pause");
  EXPECT_TRUE(Paused());
  Tap("Resume");
  EXPECT_FALSE(Paused());
  EXPECT_FALSE(UIManager::TryGetUI<PausePanel>());

  OpenPausePanel();
  Tap("Skip");
  Reach<Busy>();
  EXPECT_FALSE(LessonRoom::LessonPause());
  EXPECT_EQ(Reports(E_DATA_TYPE::AppPause).size(), 2);
  // Skip has to end the pause as Resume does: two pauses, two reports of resuming, and no latch
  // carried into Busy.
  EXPECT_EQ(Reports(E_DATA_TYPE::AppResume).size(), 2);

  OpenPausePanel();
  Tap("Leave");
  Shot("goodbye");
  const Pixels farewell = TakePicture();
  EXPECT_EQ(PlayLesson(), "-6");
  // Only the last value of the picture data is compared, not the whole picture.
  EXPECT_EQ(TakePicture().data.back(), farewell.data.back()) << "it stays in sight";
  EXPECT_EQ(host.Heard("CourseEnd").at(0).Int(0), 1);
}

TEST_F(PauseTest, TwoFingersOnTwoButtonsGetOneAnswer) {
  const auto pressBoth = [](const char* first, const char* second) {
    SceneObject& panel = *UIManager::TryGetUI<PausePanel>()->object;
    // Both places are looked up before any press, because the first answer may close the panel.
    // Both fingers are down before either lifts, so each button has a press waiting when the first
    // one is released.
    const Vec2 places[] = {*ReachablePoint(*panel.Find(first)),
                           *ReachablePoint(*panel.Find(second))};
    for (const Finger finger : {0, 1}) Service<Input>().Press(places[finger], finger);
    for (const Finger finger : {0, 1}) Service<Input>().Release(places[finger], finger);
  };
  OpenPausePanel();
  pressBoth("Resume", "Leave");
  Play(2);
  EXPECT_FALSE(Paused());
  EXPECT_FALSE(standIn->exitCode);

  OpenPausePanel();
  pressBoth("Leave", "Skip");
  EXPECT_EQ(PlayLesson(), "-6");
  // Leave was released first, so Skip must not start Busy: Puppet stays the only module begun.
  EXPECT_EQ(StartedModules().size(), 1u);
}

TEST_F(PauseTest, WhatSoundedGoesOnUnlessItsModuleIsSkippedAndThePanelFallsSilent) {
  constexpr char kSiren[] = "get_star", kQuestion[] = "course/ask_exit";
  AudioManager::S().PlaySoundEffect(kSiren, 1, true);
  // Skip has to come last: it silences the siren for good, and each round begins by asserting that
  // the siren is heard.
  const std::pair<std::function<void()>, bool> ways[] = {
      {[this] { Tap("Resume"); }, true},
      {[] { LessonScene::Current()->Pause(false); }, true},  // the back key
      {[this] { Tap("Skip"); }, false}};
  for (const auto& [leave, goesOn] : ways) {
    ASSERT_TRUE(IsHeard(kSiren));
    OpenPausePanel();
    EXPECT_FALSE(IsHeard(kSiren));
    EXPECT_TRUE(IsHeard(kQuestion));
    leave();
    Frames(2);
    EXPECT_EQ(IsHeard(kSiren), goesOn);
    EXPECT_FALSE(IsHeard(kQuestion));
    // Each PauseAudio sent to the host needs its ResumeAudio, whichever way the pause ends.
    EXPECT_EQ(host.Count("ResumeAudio"), host.Count("PauseAudio"));
  }
  Reach<Busy>();
  OpenPausePanel();
  Tap("Resume");
  EXPECT_FALSE(IsHeard(kSiren)) << "the next pause does not bring it back";
}

TEST_F(PauseTest, ItsSettingsAreKeptAndReportedOnlyWhenChanged) {
  // Events may have been sent before the panel opens, so later counts are taken relative to this
  // one.
  const int reports = host.Count("EventTrack");
  OpenPausePanel();
  EXPECT_EQ(host.Count("EventTrack"), reports);
  Tap("Hard");
  Tap("Hard");
  Tap("ReadOption");
  Tap("MRecord");
  Tap("Reading/Info");
  Shot("pause-info");

  EXPECT_EQ(Const::S().EVAL_LV_PLAYERPRF, 1);
  EXPECT_EQ(Prefs().GetInt(Const::EVAL_LV_PLAYERPRF_STR), 1);
  // Two taps on Hard make one report, because the second changes nothing. The saved level is 1,
  // while the report carries 3 as thre_weight.
  EXPECT_EQ(host.Count("EventTrack"), reports + 1);
  EXPECT_EQ(*ParseJson(host.Heard("EventTrack").back().Text(1)), Json({{"thre_weight", 3}}));
  EXPECT_TRUE(UIManager::TryGetUI<PausePanel>()->object->Find("Hard/Lit")->IsActive());
  EXPECT_FALSE(UIManager::TryGetUI<PausePanel>()->object->Find("Normal/Lit")->IsActive());
  EXPECT_EQ(Prefs().GetInt(Const::READ_WHOLE_BOOK_PLAYERPRF_STR), 1);
  // The fallback is 1, so the expected 0 can only come from a value that was really saved.
  EXPECT_EQ(Prefs().GetInt(LessonRoom::SAVE_IS_AUTO, 1), 0);
}

TEST_F(PauseTest, TheChosenScoringHoldsAfterARestart) {
  OpenPausePanel();
  Tap("Easy");
  Tap("Leave");
  ASSERT_EQ(PlayLesson(), "-6");
  // The restart comes after the lesson has ended, and it needs the module defined anew. Easy must
  // then be read back as -1 from what was saved.
  Restart(DefaultOptions());
  Define<Puppet>();
  Reach();
  EXPECT_EQ(Const::S().EVAL_LV_PLAYERPRF, -1);
}

TEST_F(PauseTest, ComingBackToTheAppAndLosingTheNetworkPause) {
  // Going to the background does not pause by itself; the panel comes with the return.
  stage->backgroundChanged(true);
  EXPECT_FALSE(Paused());
  stage->backgroundChanged(false);
  EXPECT_TRUE(UIManager::TryGetUI<PausePanel>());
  LessonScene::Current()->Pause(false);
  EXPECT_FALSE(Paused());

  Hear("NetworkStatusChange", "0");
  // The network's return does not close the offline panel, and Pause(false), which ends an
  // ordinary pause, does not lift it either. The child gets out by its Exit button.
  Hear("NetworkStatusChange", "1");
  Shot("offline");
  LessonScene::Current()->Pause(false);
  EXPECT_TRUE(Paused());
  Tap("OfflinePanel/Exit");
  EXPECT_EQ(PlayLesson(), "-6");
}

TEST_F(PauseTest, ANoticeEndsOnlyItsOwnPause) {
  LessonScene& scene = *LessonScene::Current();
  scene.HoldForNotice(true);
  EXPECT_TRUE(Paused());
  scene.HoldForNotice(false);
  EXPECT_FALSE(Paused());

  OpenPausePanel();
  // The notice comes and goes while the panel is open. Its end may release only what it held
  // itself, or the lesson would run on behind the panel.
  scene.HoldForNotice(true);
  scene.HoldForNotice(false);
  EXPECT_TRUE(Paused());
}

TEST_F(PauseTest, WithoutThePanelThatLeadsOutThereIsNoPause) {
  // The three panels are replaced by a bare element without their buttons. A pause would then have
  // no way out, so the lesson has to keep running.
  for (const char* panel : {"PausePanel", "OfflinePanel", "InterruptPanel"})
    BuiltIn().Define(Format("UI/{0}.xml", panel), "<Slip/>");
  OpenPausePanel();
  EXPECT_FALSE(Paused());
  stage->backgroundChanged(true);
  stage->backgroundChanged(false);
  EXPECT_FALSE(Paused());
  Hear("NetworkStatusChange", "0");
  EXPECT_FALSE(Paused());

  SitTooClose();
  Play(3);
  EXPECT_FALSE(Paused()) << "nor an interruption that lasts";
}

// --- The microphone ---

TEST_F(PauseTest, TheWayToRecordIsReportedAsShownAndThenFollowed) {
  LessonPanel& panel = *LessonPanel::OfLesson();
  int recordings = 0;
  // The first callback means that the way to record is settled; only then does ShowRecord ask the
  // panel, whose own callback counts a recording. In automatic mode both happen at once, so the
  // count is 1 straight away.
  const Callback<> record{this, [&] { panel.ShowRecord({this, [&](auto) { ++recordings; }}); }};
  RunningLesson::Current().ShowRecord(record);
  EXPECT_EQ(recordings, 1);

  // Clearing the preferences brings back the question how to record. With automatic mode off,
  // closing the dialogs starts nothing: the count stays at 1 until Begin is tapped.
  Prefs().DeleteAll();
  LessonRoom::S().SetIsAuto(false);
  RunningLesson::Current().ShowRecord(record);
  Frames(3);
  Shot("record-mode");
  Tap("bt_ok");
  Tap("bt_iknow");
  Frames(2);
  EXPECT_FALSE(LessonRoom::S().IsAuto());
  EXPECT_FALSE(Paused());
  EXPECT_EQ(recordings, 1);
  Tap("Recorder/Begin");
  EXPECT_EQ(recordings, 2);
}

TEST_F(PauseTest, ASkipTakesTheMicrophoneAwayAndStopsTheCamera) {
  LessonPanel& panel = *LessonPanel::OfLesson();
  int stops = 0;
  RecordManager::S().StartEvalRecord({}, "cat", {.onStop = {this, [&] { ++stops; }}});
  // Waits until the microphone is really shown; without this the checks for its absence after the
  // skip would prove nothing.
  ASSERT_TRUE(PlayUntil([&] { return panel.object->Find("Hud/Listening")->IsActive(); }));
  // Manual mode brings up the Begin button, so the skip has that to remove as well.
  LessonRoom::S().SetIsAuto(false);
  panel.ShowRecord({});

  LessonManager::S().ForceNextModule_OnDebugBtnDown();
  EXPECT_EQ(stops, 1);
  for (const char* part : {"Hud/Listening", "TimeLeft", "Recorder/Begin"})
    EXPECT_FALSE(panel.object->Find(part)->IsActive()) << part;
}

TEST_F(PauseTest, TheMicrophoneComesAlongWhenTheScreenIsTurned) {
  LessonPanel& panel = *LessonPanel::OfLesson();
  const SceneObject* spot = Screen("<MicrophoneSpot anchor='0.9,0.1'/>", Running()->object);
  const glm::ivec2 screen = stage->ScreenSize();
  stage->SetScreenSize({screen.y, screen.x});
  // The microphone is placed while width and height are swapped. After the turn back it must be
  // placed again, within one unit of its spot, instead of keeping the old position.
  panel.SetStudentSpeaker();
  stage->SetScreenSize(screen);
  Play(0.1);
  const Vec2 place = ScreenCenter(*panel.object->Find("Hud/Listening"));
  EXPECT_LT(glm::distance(place, ScreenCenter(*spot)), 1);
}

TEST_F(PauseTest, TheReadoutIsSwitchedOnFromThePauseAndStickersStayBelowIt) {
  LessonPanel& panel = *LessonPanel::OfLesson();
  const Camera& stickers = *StickerManager::S().StickerCamera;
  panel.SetStudentSpeaker();
  Hear("GetEngagementResult", "0.5");
  FaceData face{.faceNum = 1, .faceRect = {.left = 100, .right = 276}, .yaw = 180, .roll = 180};
  face.keyPoint.fill({144, 176});
  Platform().OnFaceDetected(face);
  Platform().OnSetIsFaceDetected(true);
  Frames();
  Shot("sticker");
  // One picture with the stickers and one without must differ, which proves that they were drawn
  // at all and not merely enabled.
  const Pixels with = TakePicture();
  StickerManager::S().HideAll();
  EXPECT_TRUE(TakePicture().data != with.data);
  // The camera of greater depth draws later and so on top. Stickers lie above the interface during
  // the lesson, and the open pause panel has to push them below it.
  EXPECT_GT(stickers.depth, UIManager::S().UICamera->depth);
  OpenPausePanel();
  EXPECT_LT(stickers.depth, UIManager::S().UICamera->depth);
  Tap("Readout");
  Shot("readout");
  const Text& emotion = *panel.FindChild<Text>("Emotion");
  EXPECT_TRUE(emotion.object->IsShown());
  EXPECT_EQ(emotion.GetText(), "Engagement: 0.5");
  panel.FullScreen();
  Frames();
  EXPECT_FALSE(stickers.Enabled());
}

TEST_F(PauseTest, ABarEndedDuringItsDelayStaysAway) {
  LessonPanel& panel = *LessonPanel::OfLesson();
  const SceneObject* bar = panel.object->Find("TimeLeft");
  panel.SetStudentSpeaker();
  panel.SetEvalProgressStart(4);
  Hear("GetReadVolume", "45");
  Play(2);
  Shot("listening");
  // Two of the four seconds are gone at this point, and the bar is measured about half way through
  // its run.
  EXPECT_NEAR(bar->Size().x, 120, 10);

  // The bar now waits a second before it appears, and its end is called within that second.
  // Playing for two seconds outlasts the delay, so a start left pending would show.
  Const::S().VAD_START_TIME = 1;
  panel.SetEvalProgressStart(4);
  panel.SetEvalProgressEnd();
  Play(2);
  EXPECT_FALSE(bar->IsActive());
}

// --- Attention checks ---

TEST_F(PauseTest, ATroubleWarnsThenStopsTheLessonUntilItIsOverThenRests) {
  // A value of 0.7 is still accepted and unreadable text is ignored; 0.9 is the one that starts a
  // warning.
  Hear("GetFaceDistice", "1,0.7");
  Hear("GetFaceDistice", "nonsense");
  EXPECT_EQ(Checks().CurrentMode(), InterrupMode::None);
  Hear("GetFaceDistice", "1,0.9");
  Play(2.5);
  Shot("warning");
  EXPECT_EQ(Checks().CurrentMode(), InterrupMode::mild_SittingPosture);
  EXPECT_FALSE(Paused());

  Play(1.5);
  Shot("interruption");
  EXPECT_TRUE(Paused());
  // The child's picture fills the screen during the interruption and returns to its corner
  // afterwards, as the second viewport check shows.
  EXPECT_EQ(Checks().StudentCamera->viewport, Vec4(0, 0, 1, 1));
  EXPECT_TRUE(UIManager::TryGetUI<InterruptPanel>());

  Hear("GetFaceDistice", "1,0.5");
  Play(1);
  EXPECT_FALSE(Paused());
  EXPECT_FALSE(UIManager::TryGetUI<InterruptPanel>());
  EXPECT_EQ(Checks().StudentCamera->viewport, Vec4(0.75, 0, 1, 0.5));

  // The same trouble one second after the recovery does not stop the lesson. With these four
  // seconds and six more, about eleven have passed, and the check stops it again.
  SitTooClose();
  EXPECT_FALSE(Paused());
  Play(6);
  SitTooClose();
  EXPECT_TRUE(Paused());
}

TEST_F(PauseTest, EachCheckStopsTheLessonInItsOwnMode) {
  // Sets the limit between the two brightness values sent below, so that 5 is too dark and 80 is
  // not.
  Checks().LightNum = 20;
  struct Case {
    std::function<void(bool trouble)> signal;
    InterrupMode mode;
  };
  const Case cases[] = {
      {[&](bool bad) { Hear("GetBrightness", bad ? "5" : "80"); }, InterrupMode::light},
      {[&](bool bad) { Hear(bad ? "ShakeDetected" : "ShakeRecovered"); }, InterrupMode::shake},
      {[&](bool bad) { Checks().GetFaceCount(bad ? "2" : "1"); }, InterrupMode::moreFace},
      {[&](bool bad) {
         Checks().StartCheckNoise();
         Hear("GetNoiseSize", bad ? "90" : "0");
       },
       InterrupMode::noise},
  };
  for (const auto& [signal, mode] : cases) {
    signal(true);
    Play(4);
    Shot("interruption-icon");
    EXPECT_EQ(Checks().CurrentMode(), mode);
    EXPECT_TRUE(Paused());
    signal(false);
    // One second is enough between two cases because the rest after an interruption belongs to a
    // single check; another one may stop the lesson at once.
    Play(1);
    EXPECT_FALSE(Paused());
  }
}

TEST_F(PauseTest, ADismissedCheckStaysOffInTheDaysNextLesson) {
  SitTooClose();
  Tap("InterruptPanel/Quit");
  Frames(2);
  EXPECT_FALSE(Paused());

  LessonManager::S().RetryLesson(RetryType::Finished);
  ASSERT_EQ(PlayLesson(), "0");
  Reach<Puppet>();
  SitTooClose();
  EXPECT_FALSE(Paused());
  // Only the dismissed check stays off. Shaking still warns in the same lesson.
  Hear("ShakeDetected");
  EXPECT_EQ(Checks().CurrentMode(), InterrupMode::mild_Shake);
}

TEST_F(PauseTest, AModuleThatMustNotBeStoppedIsNotEvenByAnEarlierWarning) {
  LessonManager::S().NextModule();
  // The trouble comes straight after NextModule, with no wait for Busy to be reached, so the
  // change itself must already keep the lesson from being stopped.
  SitTooClose();
  EXPECT_FALSE(Paused());
  Hear("ShakeDetected");
  EXPECT_EQ(Checks().CurrentMode(), InterrupMode::None);
}

TEST_F(PauseTest, APauseDuringAWarningLeavesNoLatchBehind) {
  Hear("ShakeDetected");
  OpenPausePanel();
  Tap("Resume");
  EXPECT_FALSE(LessonRoom::LessonPause());
}

TEST_F(PauseTest, AWarningThatRunsOutAsThePauseBeginsWaitsForTheResume) {
  // A warning lasts about three seconds, some 90 frames. The loop tries each count from 85 to 92,
  // and Hear adds two frames, so the pause falls just before, at and just after the moment the
  // warning runs out.
  for (int frames = 85; frames < 93; ++frames) {
    Hear("ShakeDetected");
    Frames(frames);
    // The interruption has come before the pause could, so this count and the later ones no longer
    // test the overlap.
    if (Paused()) break;
    Service<Input>().PressKey(Key::Escape);
    Play(1);
    Tap("Resume");
    Play(1);
    EXPECT_EQ(Checks().CurrentMode(), InterrupMode::shake);
    EXPECT_TRUE(Paused()) << frames;
    Hear("ShakeRecovered");
    Service<Input>().PressKey(Key::Escape);
    // Outlasts the rest after an interruption; otherwise the next round's shaking would bring no
    // stop.
    Play(11);
  }
}

TEST_F(PauseTest, AnyResumeEndsAnInterruptionForTheMascotToo) {
  const std::function<void()> resumes[] = {[] { LessonScene::Current()->Pause(false); },
                                           [] { PauseLatch::S().GoOn(); }};
  for (const auto& resume : resumes) {
    SitTooClose();
    ASSERT_TRUE(Paused());
    // During an interruption the mascot refuses other states and returns null. A later result that
    // is not null shows that the interruption has ended for it too, not only for the lesson.
    EXPECT_EQ(Mascot().SetMonsterState(MonsterStateType::POSITIVE), nullptr);
    resume();
    Play(11);
    EXPECT_FALSE(Paused());
    EXPECT_FALSE(UIManager::TryGetUI<InterruptPanel>());
    EXPECT_NE(Mascot().SetMonsterState(MonsterStateType::POSITIVE), nullptr);
  }
}

TEST_F(PauseTest, APausePanelThatComesDuringAnInterruptionStaysUntilTheChildGoesOn) {
  const struct {
    double after;  // the lesson has stopped; the interruption's own panel comes half a second later
    std::function<void()> goOn;
  } cases[] = {{0, [this] { Tap("Resume"); }},
               {1, [this] { Tap("Resume"); }},
               {1, [] { LessonScene::Current()->Pause(false); }},
               {1, [this] { Tap("Skip"); }}};
  for (const auto& [after, goOn] : cases) {
    Hear("GetFaceDistice", "1,0.9");
    // Stops at the first paused frame, so that after is counted from the stop itself and the cases
    // fall before and after the interruption's own panel appears.
    ASSERT_TRUE(PlayUntil(Paused));
    Play(after);
    stage->backgroundChanged(true);
    stage->backgroundChanged(false);
    Play(1);
    // The trouble ends here, but the pause panel is a hold of its own: three seconds later the
    // lesson must still stand, until goOn releases it.
    Hear("GetFaceDistice", "1,0.5");
    Play(3);
    EXPECT_TRUE(Paused());
    ASSERT_TRUE(UIManager::TryGetUI<PausePanel>());
    goOn();
    Play(11);
    EXPECT_FALSE(Paused());
    EXPECT_EQ(Checks().CurrentMode(), InterrupMode::None);
  }
}

TEST_F(PauseTest, AModuleThatCallsForTheChildBehindThePausePanelGoesOnAfterIt) {
  Puppet& module = Reach<Puppet>();
  module.WaitWhileAway();
  GoAway();
  OpenPausePanel();
  // The module makes its own stop while the panel already holds the lesson. Resume lifts the
  // panel's hold and ComeBack the module's; neither may be lost because the other was there first.
  ASSERT_TRUE(module.StopIfAway());
  Tap("Resume");
  ComeBack();
  Play(5);
  EXPECT_FALSE(Paused());
  EXPECT_FALSE(module.IsInPause);
}

TEST_F(PauseTest, TheThirdSilenceInARowIsReported) {
  for (const float score : {0.0f, 0.1f, 0.2f, 0.0f, 0.0f, 0.0f, 0.19f})
    Checks().DecideThreeNoSpeak(score);
  EXPECT_EQ(Reports(E_DATA_TYPE::LessonStatus).size(), 2u);
}

// --- The mascot ---

TEST_F(PauseTest, TheMascotsStatesEndHoldOrLeadOn) {
  int finished = 0;
  const auto enter = [&](MonsterStateType state) {
    // Finished is attached anew for each state, so a count above the number of ended states would
    // mean that an old listener was called twice.
    Mascot().SetMonsterState(state)->Finished = {this, [&] { ++finished; }};
    Play(1);
    return Mascot().CurrentState()->State;
  };
  EXPECT_EQ(enter(MonsterStateType::REVIEW_POSITIVE), MonsterStateType::MAGIC_GO);
  EXPECT_EQ(finished, 1);
  EXPECT_EQ(enter(MonsterStateType::MODULE_START), MonsterStateType::MODULE_START);
  EXPECT_EQ(finished, 1);
  EXPECT_EQ(enter(MonsterStateType::POST_LESSON_START), MonsterStateType::POST_LESSON);
  // The count rises by two in this step: replacing the held MODULE_START calls its listener, and
  // POST_LESSON_START ends by itself and leads on to POST_LESSON.
  EXPECT_EQ(finished, 3);
}

TEST_F(PauseTest, TheMascotPraisesTheFirstFullMarksAndThenEveryThirdInARow) {
  std::string praises;
  for (const int stars : {3, 3, 3, 3, 3, 3, 2, 3, 3, 3}) {
    // Setting the state back each time keeps an earlier praise from being read as a new one.
    Mascot().MonsterState = MonsterStateType::IDLE;
    LessonStars::S().FlyStar(stars);
    praises += Mascot().MonsterState == MonsterStateType::POSITIVE ? '!' : '.';
  }
  // The first 3 is praised at once, and the fourth completes three more. The 2 breaks the row,
  // after which the next 3 is not praised at once: the last one is, as third in its row.
  EXPECT_EQ(praises, "!..!.....!");
}

}  // namespace
}  // namespace nimbra
