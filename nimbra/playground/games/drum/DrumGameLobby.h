#pragma once

#include <deque>

#include "nimbra/playground/games/drum/UIDrumGameLobby.h"
#include "nimbra/playground/lobby/LobbyGame.h"

namespace nimbra {

// For a minute the child drums along to three words, whose pictures come ever faster.
class DrumGameLobby final : public LobbyGameIn<UIDrumGameLobby> {
 public:
  Routine OnUpdate() override;

 private:
  Routine PlayTheSong();
  void PushOneWord();
  bool CurrentPaiIsShow();  // whether a card falls on this beat
  int BackIndex();
  void ClickIsRight(const Lecture::Word* word);

  Words words_;                    // by lane
  int Jie = 1;                     // the next bar
  std::deque<bool> CurrentIndexs;  // the rest of this one
  int oldIndex = 100;              // the last card's lane
};

}  // namespace nimbra
