#pragma once

#include <string>

#include "nimbra/playground/games/beach/UISandyBeachGameLobby.h"
#include "nimbra/playground/lobby/LobbyGame.h"

namespace nimbra {

// Five pages at most: the teacher reads one, and says each word that the child picks up.
class SandyBeachGameLobby final : public LobbyGameIn<UISandyBeachGameLobby> {
 public:
  Routine OnUpdate() override;

 private:
  Routine PlayPage(const Lecture::BookPage& page);
  void PointDownSpeak(const Lecture::BookPage& page, const std::string& word);
};

}  // namespace nimbra
