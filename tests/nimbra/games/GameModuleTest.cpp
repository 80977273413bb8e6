#include <gmock/gmock.h>

#include "nimbra/games/kit/GameModule.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/brain/EvalInput.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Does what its part of the lesson says: ends early, or waits for one move with a sound looping.
class ToyGame : public GameModule {
 public:
  using GameModule::PagePool;
  using GameModule::Pool;
  using GameModule::WordPool;

  SoundHandle engineNoise;

 private:
  void OnInit() override {
    Music = "book_review";
    WaitWhileAway();
    EndUnless(1, "toy", !Has(CurrentJsonData, "spoken"),
              Spoken(CurrentJsonData.value("spoken", 0)));
  }
  Routine Story() override {
    engineNoise = PlaySound("get_star", 1, true);
    TapHandOn(object, 1);
    co_await WaitForMove({.after = {.remind = 2, .answer = 5},
                          .heldWhileSheSpeaks = true,
                          .remind = [this] { HelpWith(Remind()); },
                          .answer = [this] { MakeMove(7); }});
    co_await ReactTo(Move() == 7);
  }
  Routine Remind() {
    co_await SayPage(1);
    co_await SayPage(2);
  }
};

class GameModuleTest : public LessonTest {
 protected:
  GameModuleTest() { Define<ToyGame>(kGame); }

  void Add(const Json& content = Json::object()) { AddGame("ToyGame", content); }
};

TEST_F(GameModuleTest, WithTooLittleContentItSaysWhatItWasToldAndGoesOn) {
  for (const int spoken : {0, 0, 1, 2, 0}) Add({{"spoken", spoken}});
  EXPECT_EQ(PlayLesson(), "-4");
  EXPECT_THAT(Heard(), ElementsAre("start", "start", "end"));
  EXPECT_EQ(StartedModules().size(), 5);
}

TEST_F(GameModuleTest, PoolsFollowTheRangeAndLeaveOutWhatIsNoPageOrWord) {
  Config()["book_pages"]["2"]["picture_book_words"] = {{"0", {{"word", "ball"}}}};
  Add({{"available_pages_range", {"2", "x", "0", "9", "1", "2"}}});
  Add({{"available_pages_range", Json::array()}});
  Add();

  ToyGame* game = &Reach<ToyGame>();
  EXPECT_THAT(game->PagePool(), ElementsAre(2, 1, 2));
  EXPECT_THAT(game->PagePool({.distinct = true, .coversInRange = true}), ElementsAre(2, 0, 1));
  EXPECT_THAT(game->PagePool({.sorted = true}), ElementsAre(1, 2));
  EXPECT_THAT(game->PagePool({.needsWords = true}), ElementsAre(2, 2));
  EXPECT_THAT(game->WordPool(), ElementsAre(2, 0, 1, 2));

  SecondsUntil([&] { return StartedModules().size() == 2; });
  game = &Reach<ToyGame>();
  EXPECT_THAT(game->PagePool(), ElementsAre(1, 2));
  EXPECT_THAT(game->WordPool(), ElementsAre(0, 1, 2));
  EXPECT_THAT(game->PagePool({.emptyRangeIsAll = true, .coversInRange = true}), ElementsAre(1, 2));

  SecondsUntil([&] { return StartedModules().size() == 3; });
  EXPECT_THAT(Reach<ToyGame>().WordPool(), ElementsAre(0, 1, 2));
}

TEST_F(GameModuleTest, TheIdleClockIsHeldWhileSheHelps) {
  Add();
  ToyGame& game = Reach<ToyGame>();
  EXPECT_FALSE(game.MakeMove());
  SecondsUntil([&] { return game.TakesMoves(); });
  EXPECT_NEAR(AwaitClip("good"), 5 + 4, 0.3);
  EXPECT_THAT(Heard(), ElementsAre("start", "page1", "page2", "page1", "page2", "good"));
}

TEST_F(GameModuleTest, TheFirstMoveEndsTheHelpAndTheHand) {
  Add();
  ToyGame& game = Reach<ToyGame>();
  AwaitClip("page1");
  const SceneObject* hand = game.object->Find("HandParent");
  EXPECT_TRUE(hand->IsShown());
  EvalInput::S().EvalResult = "score:1";  // of a word to which she has not reacted, nor does now
  EXPECT_TRUE(game.MakeMove(3));
  EXPECT_FALSE(game.MakeMove(7));
  EXPECT_FALSE(hand->IsShown());
  PlayLesson();
  EXPECT_THAT(Heard(), ElementsAre("start", "page1", "oops", "end"));
}

TEST_F(GameModuleTest, TheWaitGoesOnWhenTheChildHasComeBack) {
  WelcomeAfterAbsence();
  Add();
  ToyGame& game = Reach<ToyGame>();
  SecondsUntil([&] { return game.TakesMoves(); });
  GoAway();
  Play(20);
  EXPECT_FALSE(game.MakeMove(7));
  ComeBack();
  AwaitClip("welcome");
  SecondsUntil([&] { return game.TakesMoves(); });
  EXPECT_TRUE(game.MakeMove(7));
  PlayLesson();
  EXPECT_THAT(Heard(), ElementsAre("start", "welcome", "good", "end"));
}

TEST_F(GameModuleTest, ASkipLeavesNoSoundBehindAndAnOldHandleTouchesNoOther) {
  Add();
  ToyGame& game = Reach<ToyGame>();
  SecondsUntil([&] { return game.TakesMoves(); });
  const SoundHandle noise = game.engineNoise;
  EXPECT_TRUE(noise.Playing());
  EXPECT_TRUE(AudioManager::S().Music().IsPlaying());

  game.Abandon();
  EXPECT_FALSE(noise.Playing());
  const SoundHandle next = SoundHandle::Play("get_star", 1, true);
  noise.Stop();
  EXPECT_TRUE(next.Playing());
  next.FadeOut(0.5f);
  game.End();
  Play(0.6);
  EXPECT_FALSE(next.Playing());
  EXPECT_FALSE(AudioManager::S().Music().IsPlaying());
}

}  // namespace
}  // namespace nimbra
