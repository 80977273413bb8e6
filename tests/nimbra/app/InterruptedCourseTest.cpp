/*
 * Checks that a course which keeps opening dialogs, objects, looping sounds and effects leaves
 * none of them behind, whether the host exits it, starts another course, or does both. A component
 * does the opening on each update, and the fixture lets it run for a few frames. The test then
 * ends the course, plays on and looks again for the same four traces.
 */
#include <gmock/gmock.h>

#include "engine/core/World.h"
#include "engine/draw/Canvas.h"
#include "engine/motion/ParticleEmitter.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/sound/AudioManager.h"
#include "tests/nimbra/app/AppTest.h"

namespace nimbra {
namespace {

using testing::IsEmpty;

// A course that opens a dialog, sounds and sparkles in every frame that it is given.
struct Restless : Component {
  struct Dialog : UIPanel {};

  void OnUpdate() override {
    UIManager::S().OpenNoticeUI<Dialog>();
    UIManager::S().OpenUIPanelAsync<Dialog>(RenderType::AutoScale);
    SceneObject::Make("Card", UIManager::S().GetCanvas()->object);
    AudioManager::S().PlayAudioClip("get_star", 1, /*loop=*/true);
    EffectManager::S().PlayEffect("blink_cfx_Loop", Vec3(0));
  }
};

class InterruptedCourseTest : public AppTest {
 protected:
  InterruptedCourseTest() { BuiltIn().Define("UI/Dialog.xml", "<Object/>"); }

  void OpenRestlessCourse() {
    Start(idle);
    OpenWatchedScene();
    Play(0.5);
    SceneObject::Make("Course")->Add<Restless>();
    Frames(3);
    // Proves that all four were there; otherwise the later check for emptiness could pass without
    // anything having been opened.
    ASSERT_THAT(Remains(), testing::ElementsAre("panel", "card", "sound", "effect"));
  }

  // The order of the names is fixed, as ElementsAre compares them in sequence.
  static std::vector<std::string> Remains() {
    const auto sources = AudioManager::S().object->FindAllBelow<AudioSource>(Among::Shown);
    std::vector<std::string> remains;
    if (UIManager::TryGetUI<Restless::Dialog>()) remains.push_back("panel");
    if (World::Current().Find("Card")) remains.push_back("card");
    if (std::ranges::any_of(sources, &AudioSource::IsPlaying)) remains.push_back("sound");
    if (World::Current().Find<ParticleEmitter>()) remains.push_back("effect");
    return remains;
  }
};

TEST_F(InterruptedCourseTest, NothingOfACourseStaysHoweverTheHostEndsIt) {
  for (const auto& [exits, starts] : {std::pair{true, false}, {false, true}, {true, true}}) {
    OpenRestlessCourse();
    // In the third round the exit is sent first and the start follows with no frame played between
    // them.
    if (exits) host.Send("ExitApp", "0");
    if (starts) StartCourse(idle);
    Play(1);
    EXPECT_THAT(Remains(), IsEmpty()) << "exits: " << exits << ", starts: " << starts;
  }
}

}  // namespace
}  // namespace nimbra
