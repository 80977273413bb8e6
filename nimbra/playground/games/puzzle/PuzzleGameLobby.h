#pragma once

#include "nimbra/playground/games/puzzle/UIPuzzleGameLobby.h"
#include "nimbra/playground/lobby/LobbyGame.h"

namespace nimbra {

// Six times the teacher reads a page, and the child puts its picture together again.
class PuzzleGameLobby final : public LobbyGameIn<UIPuzzleGameLobby> {
 public:
  Routine OnUpdate() override;
  Routine OnExit() override;

 private:
  void Judge(bool right);
};

}  // namespace nimbra
