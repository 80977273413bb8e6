#pragma once

#include "nimbra/playground/games/ghost/UIGhostGameLobby.h"
#include "nimbra/playground/lobby/LobbyGame.h"

namespace nimbra {

// Three times the child finds all ghosts in the dark, and hears their word once for each.
class GhostGameLobby final : public LobbyGameIn<UIGhostGameLobby> {
 public:
  Routine OnUpdate() override;

 private:
  Routine PlayRound(const Lecture::Word& word);
  void CatchGhost();
  Routine TeacherSpeakWord(const Lecture::Word& word);

  int unnamed_ = 0;        // ghosts that are caught, but whose word she has not said yet
  bool isReading = false;  // she may say it now
};

}  // namespace nimbra
