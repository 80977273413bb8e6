#pragma once

#include "nimbra/playground/games/laundry/UIWashClothesLobby.h"
#include "nimbra/playground/lobby/LobbyGame.h"

namespace nimbra {

// The child washes and dries three garments, and hears the word of each as it comes up.
class WashClothesLobby final : public LobbyGameIn<UIWashClothesLobby> {
 public:
  Routine OnUpdate() override;

 private:
  Routine WashIn(const Lecture::Word& word);
  void SpeakOneWord();
  Routine HangOut(int piece);
  Routine Dry();

  Words allWord;        // by piece
  bool hasDrg = false;  // the child has touched the piece at hand
  int dried_ = 0;
};

}  // namespace nimbra
