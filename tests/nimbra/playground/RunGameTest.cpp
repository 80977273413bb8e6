#include <gmock/gmock.h>

#include "engine/draw/RawImage.h"
#include "engine/draw/Texture.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/props/track/LaneButtons.h"
#include "tests/nimbra/playground/PlaygroundTest.h"

namespace nimbra {
namespace {

class RunGameTest : public PlaygroundTest {
 protected:
  LaneButtons& AwaitButtons() {
    SecondsUntil([] { return !desktop::OnOffer().empty(); });
    return *Shown("MoveButon")->Get<LaneButtons>();
  }
  // Whether he falls before the next word.
  bool Steer(bool right) {
    const LaneButtons& buttons = AwaitButtons();
    const Lane lane = right ? buttons.RightLane : Opposite(buttons.RightLane);
    Tap(lane == Lane::Left ? "MoveButon/Left" : "MoveButon/Right");
    SecondsUntil([] { return Shown("Obstacle") != nullptr; });
    const bool meets =
        Shown("Obstacle")->LocalPosition().x == Shown("Run/Zibbo")->LocalPosition().x;
    bool fell = false;
    SecondsUntil([&] {
      fell |= Shown("ZibboSpine")->Get<SkeletonView>()->Animation() == "fall";
      return !Shown("Obstacle");
    });
    EXPECT_EQ(meets, fell);
    return fell;
  }
};

TEST_F(RunGameTest, EveryWordComesTwiceAndOnlyTheWrongLaneHasTheHurdle) {
  EnterGame("ZibboRunGame");
  std::map<std::string, int> asked;
  for (int turn = 0; turn < 8; ++turn) {
    const LaneButtons& buttons = AwaitButtons();
    ++asked[TextIn(buttons.RightLane == Lane::Left ? "MoveButon/Left/Word"
                                                   : "MoveButon/Right/Word")];
    EXPECT_NE(TextIn("MoveButon/Left/Word"), TextIn("MoveButon/Right/Word"));
    const bool right = turn % 3 != 0;
    EXPECT_EQ(Steer(right), !right);
  }
  EXPECT_THAT(asked, testing::Each(testing::Pair(testing::_, 2)));
  SecondsUntil([] { return Shown("EndZibbo") != nullptr; });
  EXPECT_EQ(Shown("ZibboPoint")->LocalPosition(), Shown("EndPoint")->LocalPosition());
  const Json game = FinishGame();
  EXPECT_EQ(game["rightclick"], 5);
  EXPECT_EQ(game["wrongclick"], 3);
}

TEST_F(RunGameTest, TheYoungestGetPhotosTheSecondTimeOfThoseWordsThatHaveOne) {
  for (const char* word : {"0", "1"}) Config()["words"][word].erase("pic-cartoon-live");
  EnterGame("ZibboRunGame", "L0");
  for (int turn = 0; turn < 4 + 2; ++turn) {
    const LaneButtons& buttons = AwaitButtons();
    const std::string picture = buttons[buttons.RightLane].Picture->texture->name;
    for (const Json& word : Config()["words"]) {
      if (word["word"] != TextIn("WordText")) continue;
      const std::string url = word[turn < 4 ? "pic-cartoon-choose" : "pic-cartoon-live"];
      EXPECT_THAT(picture, testing::EndsWith(std::filesystem::path(url).filename().string()));
    }
    for (const Lane lane : {Lane::Left, Lane::Right})
      EXPECT_EQ(buttons[lane].Picture->color, kWhite);
    Steer(false);
  }
  EXPECT_EQ(FinishGame()["wrongclick"], 6);
}

}  // namespace
}  // namespace nimbra
