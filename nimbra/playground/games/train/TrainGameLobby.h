#pragma once

#include "nimbra/playground/games/train/UITrainGameLobby.h"
#include "nimbra/playground/lobby/LobbyGame.h"

namespace nimbra {

// Four stations of four words, each picked among two pictures.
class TrainGameLobby final : public LobbyGameIn<UITrainGameLobby> {
 public:
  Routine OnEnter() override;
  Routine OnUpdate() override;

 private:
  Routine LoadWord(const Lecture::Word& word);
};

}  // namespace nimbra
