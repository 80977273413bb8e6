#pragma once

#include <cstdint>
#include <memory>

#include "nimbra/Engine.h"

namespace nimbra {

class LobbyGame;
class LobbyScene;

// Takes one game from the tap on Play to its reward, and then destroys itself.
class GameRunner final : public Component {
 public:
  void StartRunGame(std::shared_ptr<LobbyGame> game, LobbyScene& scene);
  void Stop();  // the child has left the game: no ticket is spent and no star won

 private:
  Routine RunGame();
  Routine Play();
  Routine WatchOver();
  Routine ClaimReward();
  void SendTrackEvent() const;

  std::shared_ptr<LobbyGame> Game;
  Ref<LobbyScene> scene_;
  int64_t gameStarTime = 0;
  bool finished = false;  // the web service has booked it
};

}  // namespace nimbra
