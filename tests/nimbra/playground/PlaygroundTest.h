#pragma once

#include <string>
#include <vector>

#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {

// The sample playground, with the games that the test names.
class PlaygroundTest : public LessonTest {
 public:
  static SceneObject* Shown(const std::string& path);  // null if there is none, or it is hidden
  static std::string TextIn(const std::string& path);

 protected:
  PlaygroundTest();

  void Offer(const Texts& games, const std::string& version = {});
  void HaveTickets(int count);
  void HaveBeenHere();
  void Open(void (*place)());  // until it has loaded
  void OpenMap();              // until it takes taps
  // Offers only that game and starts it, until the child can play.
  void EnterGame(const std::string& game, const std::string& version = {});
  bool PlayToTheReward(double seconds = 900);
  Json FinishGame();  // takes the reward, and gives what the analytics hear of the game

  std::vector<Json> Posted(const std::string& endpoint) const;
};

}  // namespace nimbra
