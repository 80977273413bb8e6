// The mascot as a model; the samples' teacher and her gestures stand in for it.
#include "engine/draw/Camera.h"
#include "engine/io/Files.h"
#include "engine/model/ModelAnimation.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/lesson/mascot/ABAnimationPlayer.h"
#include "nimbra/lesson/mascot/LittleMonsterManager.h"
#include "nimbra/lesson/mascot/Mascot.h"
#include "tests/nimbra/lesson/Puppet.h"
#include "tests/stage/nimbra/LessonTest.h"
#include "tests/stage/nimbra/Samples.h"

namespace nimbra {
namespace {

using enum MonsterStateType;

// IsAway compares with this exactly, so the mascot counts as gone only at these very numbers, not
// when it is merely out of view.
constexpr Vec3 kHidden{1, -2, 0};

class MascotViewTest : public LessonTest {
 protected:
  MascotViewTest() {
    Json skins = ReadSample("skins.json");
    Json zibbo = skins["ai_teachers"][0];
    zibbo["species_name"] = "Zibbo";
    skins["ai_teachers"].back() = zibbo;
    const auto state = [&](const char* name, const Texts& clips, bool loop = false) {
      // Assigning a fresh object drops what the sample had under this name, so the clips appended
      // below are the state's only ones, in the order given.
      Json& entry = skins["AnimatorConfig"]["states"][name] = {{"loop", loop}};
      for (const std::string& clip : clips) entry["state_file_path"].push_back(PathOf(clip));
    };
    state("positive_applasue", {"greet", "unknown", "praise"});
    state("modulestart1", {"point", "sway"}, true);
    state("modulestart3", {"goodbye"});
    state("enterinterrupt", {"think"});
    state("shake", {"explain"});
    state("shakeback", {"greet"});
    state("idle", {"listen"});
    host.Serve("nimbra/skin/get_asset", WriteJson(skins));

    std::string scene = *BuiltIn().Read("Scenes/Lesson.xml");
    // The new attribute goes in front of an existing one, hence its trailing blank. If the scene
    // lost ZibboMonster, find would give npos and insert would throw, so no test runs on an
    // unchanged scene.
    scene.insert(scene.find("ZibboMonster="), "showsItself='true' ");
    BuiltIn().Define("Scenes/Lesson.xml", scene);
    Define<Puppet>();
    AddModule("Puppet");
    Reach();
    mascot = Mascot();
    view = mascot->ZibboMonster;
    skin = view->object->Find(LittleMonsterManager::LITTLE_MONSTER_TAG);
    // ASSERT macros cannot be used in a constructor; throwing keeps the test bodies from following
    // a null skin.
    if (!skin) throw std::runtime_error("The mascot has no skin");
  }

  static std::string PathOf(const std::string& clip) { return "teacher/" + clip + ".bundle"; }
  std::string Playing() const {
    const ModelAnimation::Clip clip = skin->Get<ModelAnimation>()->Current();
    return clip ? clip->name : "";
  }
  // The clips that begin within so many real seconds.
  Texts Watch(double seconds) {
    Texts begun;
    for (int frame = 0; frame < seconds * 30; ++frame) {
      // Only a change of name counts: a clip that starts again or follows itself is not listed.
      // Watch(1) compares over 30 frames.
      const std::string before = Playing();
      Frames();
      if (Playing() != before) begun.push_back(Playing());
    }
    return begun;
  }
  Vec2 PlaceInView() const {
    return mascot->monsterCamera->GetView().WorldToViewport(view->object->Position());
  }
  bool IsAway() const { return view->object->LocalPosition() == kHidden; }

  LittleMonsterManager* mascot;
  LittleMonster* view;
  SceneObject* skin;
};

TEST_F(MascotViewTest, AStatePlaysItsClipsAtItsAnchorAndLeaves) {
  EXPECT_TRUE(IsAway());
  // Away means moved aside, not switched off: the skin stays shown and the camera stays on.
  EXPECT_TRUE(skin->IsShown() && mascot->monsterCamera->Enabled());
  for (const SceneObject* part : skin->Subtree()) EXPECT_EQ(part->layer, view->object->layer);

  int finished = 0;
  // Finished is attached after the call returns, so a state must not end inside SetMonsterState
  // itself, or its listener would miss it.
  mascot->SetMonsterState(REVIEW_POSITIVE)->Finished = {this, [&] { ++finished; }};
  EXPECT_EQ(Watch(1), Texts{"greet"});
  EXPECT_NEAR(PlaceInView().x, 0.968, 0.005);
  EXPECT_EQ(finished, 0);
  // The clip named unknown between greet and praise is skipped without ending the state, and the
  // callback comes once, after praise.
  EXPECT_EQ(Watch(10), Texts{"praise"});
  EXPECT_EQ(finished, 1);
  EXPECT_TRUE(IsAway());

  // This one holds, looping its last clip; the next takes itself off the screen.
  mascot->SetMonsterState(MODULE_START);
  EXPECT_EQ(Watch(30), (Texts{"point", "sway"}));
  EXPECT_TRUE(skin->Get<ModelAnimation>()->IsPlaying());
  EXPECT_NEAR(PlaceInView().x, 0.375, 0.001);
  Shot("phone");
  stage->SetScreenSize({1024, 768});
  mascot->SetMonsterState(MODULE_START_END);
  EXPECT_EQ(Watch(10), Texts{"goodbye"});
  EXPECT_NEAR(PlaceInView().x, 0.375, 0.001);
  Shot("pad");

  // A state without a config still reports its end, taking finished from 1 to 2; otherwise whoever
  // waits for it would hang.
  mascot->SetMonsterState(MIC_END)->Finished = {this, [&] { ++finished; }};
  Play(0.2);
  EXPECT_EQ(Logged("No config of mic_end"), 1);
  EXPECT_EQ(finished, 2);
}

TEST_F(MascotViewTest, RequestsStartApartAndOnlyTheLastOneHearsTheEnd) {
  int first = 0, second = 0;
  view->PlayAnimation("Shake", ZibboAncherType::LessonStart, {this, [&] { ++first; }});
  view->PlayAnimation("ShakeBack", ZibboAncherType::ZibboLobby, {this, [&] { ++second; }});
  // Both requests are made without a frame between them, yet explain gets the first 0.3 seconds to
  // itself; greet starts within the 0.2 seconds after that, at the second anchor.
  EXPECT_EQ(Watch(0.3), Texts{"explain"});
  EXPECT_NEAR(PlaceInView().x, 0.2, 0.001);
  EXPECT_EQ(Watch(0.2), Texts{"greet"});
  EXPECT_NEAR(PlaceInView().x, 0.85, 0.001);
  EXPECT_NEAR(PlaceInView().y, 0.02, 0.001);
  Play(10);
  EXPECT_EQ(first, 0);
  EXPECT_EQ(second, 1);
}

TEST_F(MascotViewTest, ItMovesDuringItsInterruptionAndThenResumesTheLesson) {
  mascot->SetMonsterState(MODULE_START);
  Play(1);
  mascot->SetMonsterInterruptState(SHAKE, false);
  EXPECT_EQ(Now().scale, 0);
  const Texts begun = Watch(90);
  ASSERT_GE(begun.size(), 3u);
  EXPECT_EQ(Texts(begun.begin(), begun.begin() + 3), (Texts{"think", "explain", "listen"}));
  // Watch lists changes only, so five explains mean that another clip came between them each time.
  EXPECT_EQ(std::ranges::count(begun, "explain"), 5);

  mascot->SetMonsterExitInterrupt(false);
  EXPECT_EQ(Watch(1), Texts{"greet"});
  EXPECT_EQ(Now().scale, 0);
  Shot("leaving");
  Watch(10);
  EXPECT_EQ(Now().scale, 1);
  EXPECT_TRUE(IsAway());
}

TEST_F(MascotViewTest, HiddenItKeepsNobodyWaitingAndCatchesNothingUp) {
  int finished = 0;
  mascot->SetMonsterState(REVIEW_POSITIVE)->Finished = {this, [&] { ++finished; }};
  mascot->Show(false);
  Play(0.2);
  EXPECT_EQ(finished, 1);
  mascot->SetMonsterInterruptState(SHAKE, false);
  Watch(2);
  mascot->SetMonsterExitInterrupt(false);
  Watch(0.2);
  EXPECT_EQ(Now().scale, 1);

  mascot->Show(true);
  EXPECT_EQ(Watch(5), Texts{});
  EXPECT_TRUE(IsAway());
}

TEST_F(MascotViewTest, AClipThatReachesTheCacheLaterIsPlayedThen) {
  AssetBundleManager& bundles = AssetBundleManager::S();
  const auto file = DownloadManager::GetFilePath(bundles.GetPathURL(PathOf("praise")));
  // value() throws if the clip was not in the cache, so the test cannot pass by deleting nothing.
  const std::string bytes = ReadFile(file).value();
  DeleteFile(file);
  mascot->SetMonsterState(POSITIVE);
  EXPECT_EQ(Watch(10), Texts{"greet"});
  WriteFile(file, bytes);
  mascot->SetMonsterState(POSITIVE);
  // A miss is not remembered: the state looks for praise again. A greet begun while greet is still
  // the current clip would not show in this list.
  EXPECT_EQ(Watch(10), Texts{"praise"});
}

TEST_F(MascotViewTest, APreviewIdlesActsWithItsItemAndIdlesAgain) {
  ABAnimationPlayer& preview = *skin->Add<ABAnimationPlayer>();
  const auto load = [&](const std::string& idle, const std::string& action) {
    const RoutineHandle loading =
        preview.LoadAnimation(PathOf(idle), PathOf(action), PathOf("think"));
    EXPECT_TRUE(PlayUntil([&] { return !loading.Running(); }, 5));
  };
  load("unknown", "greet");
  preview.PlayAn();
  EXPECT_EQ(Playing(), "");

  DeleteFile(DownloadManager::GetFilePath(AssetBundleManager::S().GetPathURL(PathOf("greet"))));
  load("listen", "greet");
  EXPECT_EQ(Playing(), "listen");
  const int parts = skin->ChildCount();
  preview.PlayAn();
  // The second call during the action must not bring a second item: the skin gains one child only
  // and loses it when the idle clip returns.
  preview.PlayAn();
  EXPECT_EQ(Playing(), "greet");
  EXPECT_EQ(skin->ChildCount(), parts + 1);
  EXPECT_EQ(Watch(20), Texts{"listen"});
  EXPECT_TRUE(skin->Get<ModelAnimation>()->IsPlaying());
  EXPECT_EQ(skin->ChildCount(), parts);

  preview.PlayAn();
  // Switching the skin off in the middle of the action drops the item and, once it is on again,
  // goes back to idle instead of resuming greet.
  skin->SetActive(false);
  skin->SetActive(true);
  EXPECT_EQ(Playing(), "listen");
  EXPECT_EQ(skin->ChildCount(), parts);
}

}  // namespace
}  // namespace nimbra
