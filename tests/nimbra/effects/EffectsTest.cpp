/*
 * Plays effects, pools and events against the real managers. The effect tests start effects
 * through EffectManager and count the shown children of its object, since an ended effect is
 * hidden and kept for reuse. The pool tests take and give back objects, and the event tests write
 * what handlers hear into one string, so that the order of calls can be compared at a glance.
 */
#include <gmock/gmock.h>

#include "engine/core/Assets.h"
#include "engine/draw/Display.h"
#include "engine/motion/ParticleEmitter.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/effects/EventManager.h"
#include "nimbra/effects/ObjectPoolManager.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

class EffectsTest : public SystemTest {
 protected:
  // A scale of 0 leaves the instance at the scale it already has, which the reuse test relies on.
  int Burst(float scale = 0) { return effects.PlayEffect("Puzzle_1", Vec3(1, 2, 0), scale); }
  // Counts direct children of the manager only, so an effect that plays under another parent is
  // not among them.
  int Shown() const {
    return std::ranges::count_if(effects.object->Children(), &SceneObject::IsShown);
  }

  EffectManager& effects = EffectManager::S();
};

TEST_F(EffectsTest, EveryShippedEffectShowsSomethingAndAllButTheLoopEnd) {
  for (const char* name : {"FX_sahua", "Effect_Shahua", "LVxingxing", "LobbyEndEffect", "Puzzle_1",
                           "Puzzle_2", "blink_cfx", "card_in_cfx", "cloud_cfx", "correct_in_cfx",
                           "drum_execllent_cfx", "drum_goodcfx", "quiz_click_cfx", "win_cfx"}) {
    ASSERT_NE(effects.PlayEffect(name, Vec3(0), 1), 0) << name;
    Play(0.2);
    // Effects before this one have all been waited out, so the emitter found is that of the effect
    // just played.
    EXPECT_FALSE(effects.object->FindBelow<ParticleEmitter>(Among::Shown)->Particles().empty())
        << name;
    EXPECT_TRUE(PlayUntil([&] { return Shown() == 0; }, 6)) << name;
  }
  const int loop = effects.PlayEffect("blink_cfx_Loop", Vec3(0), 1);
  Play(20);
  // An id that was not given out stops nothing: the loop is still shown after it, and goes only
  // with its own id.
  effects.StopEffect(loop + 1);
  EXPECT_EQ(Shown(), 1);
  effects.StopEffect(loop);
  EXPECT_EQ(Shown(), 0);
  EXPECT_THAT(errors, testing::IsEmpty());
  // Id 0 stands for no effect, so real ids start at 1.
  EXPECT_EQ(effects.PlayEffect("NoSuchEffect", Vec3(0), 1), 0);
}

TEST_F(EffectsTest, InstancesAreReusedLastReleasedFirstWithTheirIdAndScale) {
  EXPECT_EQ(Burst(3), 1);
  // The first burst is still playing, so a second instance has to be made.
  EXPECT_EQ(Burst(), 2);
  Play(2);
  EXPECT_EQ(Burst(), 1) << "the list is walked backwards, so the first was released last";
  EXPECT_EQ(Burst(), 2);
  const SceneObject* first = effects.object->Child(0);
  // Only one of the two was ever scaled to 3, and the later bursts with scale 0 did not reset it.
  // The larger value is taken so that the order of the children does not matter.
  EXPECT_EQ(std::max(first->LocalScale().x, effects.object->Child(1)->LocalScale().x), 3);
  EXPECT_NEAR(glm::distance(first->Position(), Vec3(1, 2, 0)), 0, 1e-4);
  Play(0.3);
  EXPECT_EQ(Shown(), 2) << "they play from their start again";
}

TEST_F(EffectsTest, AParentThatShrinksOrDiesDoesNotSpoilThePool) {
  SceneObject* card = SceneObject::Make("Card");
  const int id = effects.PlayEffect("Puzzle_1", card, {5, 0, 0});
  SceneObject* instance = card->Child(0);
  EXPECT_EQ(instance->LocalPosition(), Vec3(5, 0, 0));
  // The effect ends while its parent has no size. Its own scale must still come out as 1, or the
  // next use would be invisible.
  card->SetLocalScale(0);
  Play(2);
  EXPECT_EQ(instance->LocalScale(), Vec3(1));

  EXPECT_EQ(effects.PlayEffect("Puzzle_1", card, {}), id);
  // The instance dies with the card. Stopping its id afterwards must do no harm, and the next
  // burst must get another instance instead of the dead one.
  card->Destroy();
  effects.StopEffect(id);
  EXPECT_NE(Burst(), id);
}

TEST_F(EffectsTest, AreDrawnOverTheLessonsCanvas) {
  Screen(R"(<Image name="Night" anchor="fill" color="#000000"/>)",
         World::Current().Find("AutoScale"));
  effects.PlayEffect("cloud_cfx", Vec3(4, 2.5f, 0), 1);
  Frames(3);
  const Pixels picture = TakePicture();
  // One world unit is 72 pixels of a picture 720 high. The effect at (4, 2.5) therefore lies at x
  // = 640 + 288 and y = 360 - 180, while the middle of the picture stays black.
  EXPECT_GT(picture.At(640 + 4 * 72, 180).r, 200);
  EXPECT_EQ(picture.At(640, 360).r, 0);
}

using PoolsTest = SystemTest;

TEST_F(PoolsTest, NothingIsHandedOutTwiceOrAfterItsDeath) {
  ObjectPoolManager& pools = ObjectPoolManager::S();
  EXPECT_FALSE(pools.Get<int>());
  pools.CreatePool<int>();
  const auto seven = std::make_shared<int>(7);
  pools.Release(seven);
  // The second release is logged and dropped. Were it kept, the second Get below would hand out
  // the same object again.
  pools.Release(seven);
  EXPECT_EQ(Logged("already released to pool."), 1);
  EXPECT_EQ(pools.Get<int>(), seven);
  EXPECT_FALSE(pools.Get<int>());

  pools.CreatePool("cards", 2, 9, SceneObject::Make("Card"));
  // One pooled object is destroyed behind the pool's back. Get must pass over it, which leaves a
  // single card to give.
  pools.PoolRootObject()->Child(1)->Destroy();
  SceneObject* card = pools.Get("cards");
  ASSERT_TRUE(card && card->IsShown());
  pools.Release("cards", card);
  pools.Release("cards", card);
  EXPECT_FALSE(card->IsShown());
  EXPECT_EQ(pools.Get("cards"), card);
  EXPECT_FALSE(pools.Get("cards"));
  EXPECT_EQ(Logged("No object available & cannot grow pool: cards"), 1);
  EXPECT_FALSE(pools.Get("dice"));
  EXPECT_EQ(Logged("Invalid pool name specified: dice"), 1);
}

struct Ping : EventArguments {
  explicit Ping(int id) : id(id) {}
  int Id() const override { return id; }
  int id;
};

class EventBusTest : public SystemTest {
 protected:
  using Handler = IEventManager::Handler;
  Handler Saying(
      std::string word, std::function<void()> then = [] {}) {
    // The word and the follow-up are copied into the handler, as it outlives this call.
    return {this, [=, this](Object*, const EventArguments&) { heard += word, then(); }};
  }
  std::string heard;
};

TEST_F(EventBusTest, HandlersRunInOrderMayLeaveAndTheDefaultTakesTheRest) {
  EventManager& bus = EventManager::S();
  const Handler second = Saying("b");
  Handler first;
  // The handler removes itself while the event is being fired, and the handlers after it must
  // still get their turn. It is declared before it is set because the lambda refers to it.
  first = Saying("a", [&] { bus.UnRigister(7, first); });
  bus.SetDefaultHandler(Saying("-"));
  // The second handler is registered twice and leaves one registration at a time. The first fire
  // gives "abb", the next "b", and the third finds nobody and falls to the default: "abbb-".
  for (const Handler& handler : {first, second, second}) bus.Rigister(7, handler);
  bus.Fire(this, Ping(7));
  bus.UnRigister(7, second);
  bus.Fire(this, Ping(7));
  bus.UnRigister(7, second);
  bus.Fire(this, Ping(7));
  EXPECT_EQ(heard, "abbb-");

  const auto fails = [](const char* why) { return testing::ThrowsMessage<std::logic_error>(why); };
  // Event 7 has had handlers and event 8 never had one, so the two failures read differently.
  EXPECT_THAT([&] { bus.UnRigister(7, first); }, fails("Event '7'  not exists specified handler."));
  EXPECT_THAT([&] { bus.UnRigister(8, first); }, fails("Event '8' not exists any handler."));
  EXPECT_THAT([&] { bus.Rigister(9, {}); }, fails("Event handler is invalid."));
  EXPECT_EQ(bus.EventHandlerCount(), 1);
}

TEST_F(EventBusTest, WhatIsQueuedDuringADrainIsHandledInIt) {
  EventPool<EventArguments> pool;
  pool.Rigister(1, Saying("a", [&] { pool.Fire(this, std::make_shared<Ping>(2)); }));
  pool.Rigister(2, Saying("b"));
  pool.Fire(this, std::make_shared<Ping>(1));
  // Fire only queues here. A single Update then handles event 1 and also event 2, which was queued
  // by the handler of event 1.
  EXPECT_EQ(heard, "");
  pool.Update();
  EXPECT_EQ(heard, "ab");
}

}  // namespace
}  // namespace nimbra
