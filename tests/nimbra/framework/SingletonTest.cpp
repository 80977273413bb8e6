/*
 * Follows singletons and scenes from creation to end. Lasting and Passing differ only in whether
 * they outlive a scene load, and Meadow writes down the steps of its own loading. The tests load a
 * small built-in scene and then ask which instances are left, giving some frames for loads and
 * removals to take effect.
 */
#include "engine/screen/Scenes.h"
#include "nimbra/framework/AppScene.h"
#include "nimbra/framework/DoNotDestroyOnLoad_perName.h"
#include "nimbra/framework/UIManager.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

struct Lasting : XSingleton<Lasting> {};
struct Passing : XSingleton<Passing> {
  Passing() { NotDestroy = false; }
};

struct Meadow : AppSceneOf<Meadow> {
  Meadow() : AppSceneOf("Meadow") {}
  void PreLoad() override { steps += "pre "; }
  void Loaded() override {
    AppScene::Loaded();
    // The name written here shows that the new scene is already the current one when Loaded is
    // called.
    steps += Service<Scenes>().CurrentName() + " ";
  }
  void Unload() override { steps += "unload"; }
  std::string steps;
};

class SingletonTest : public SystemTest {
 protected:
  SingletonTest() { BuiltIn().Define("Scenes/Meadow.xml", "<Object/>"); }

  void LoadScene() {
    Service<Scenes>().Load("Meadow");
    Frames(3);
  }
};

TEST_F(SingletonTest, IsMadeAtFirstUseAndOnlyThen) {
  // TryGet only looks, while S makes the instance if there is none.
  EXPECT_EQ(Lasting::TryGet(), nullptr);
  Lasting& first = Lasting::S();
  EXPECT_EQ(&Lasting::S(), &first);
  EXPECT_EQ(Logged("Create Instance:Lasting"), 1);

  first.SingletonReset();
  EXPECT_FALSE(Lasting::IsCreated());
  Lasting::S();
  EXPECT_EQ(Logged("Create Instance:Lasting"), 2);
}

TEST_F(SingletonTest, SurvivesASceneLoadUnlessItSaysOtherwise) {
  Lasting::S();
  Passing::S();
  LoadScene();
  EXPECT_TRUE(Lasting::IsCreated());
  EXPECT_FALSE(Passing::IsCreated());
}

TEST_F(SingletonTest, TheEndOfAnOldOneLeavesTheNewOneRegistered) {
  Lasting& old = Lasting::S();
  // The second instance is complained about but not removed. Once the old one is gone, it must be
  // the one found.
  Lasting* newer = SceneObject::Make("Second")->Add<Lasting>();
  EXPECT_EQ(Logged("Instance only can create once!"), 1);
  old.SingletonReset();
  Frames();
  EXPECT_EQ(Lasting::TryGet(), newer);
}

TEST_F(SingletonTest, OneObjectOfEachNameIsKept) {
  const Ref<SceneObject> first = SceneObject::Make("Music");
  first->Add<DoNotDestroyOnLoad_perName>();
  LoadScene();
  const Ref<SceneObject> second = SceneObject::Make("Music");
  second->Add<DoNotDestroyOnLoad_perName>();
  // A Ref turns false when its object dies. The first Music has outlived the load, and the second
  // went as soon as it got the component.
  EXPECT_TRUE(first);
  EXPECT_FALSE(second);
}

TEST_F(SingletonTest, ASceneLoadsInOrderLiftsTheMaskAndUnloadsOnce) {
  UIManager::S().SetMasked(true);
  // The scene sits on the object of Lasting because that one survives the load it starts.
  Meadow* scene = Lasting::S().object->Add<Meadow>();
  EXPECT_EQ(Meadow::Current(), scene);
  ASSERT_TRUE(PlayUntil([&] { return scene->progress == 1; }, 1));
  EXPECT_FALSE(UIManager::S().UIMasked->IsActive());

  scene->ExitApp();
  // The second exit must not unload again, so "unload" stands only once in the steps.
  scene->ExitApp();
  EXPECT_EQ(scene->steps, "pre Meadow unload");
  scene->Destroy();
  EXPECT_EQ(Meadow::Current(), nullptr);
}

}  // namespace
}  // namespace nimbra
