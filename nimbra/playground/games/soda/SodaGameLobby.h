#pragma once

#include <optional>

#include "nimbra/playground/games/soda/UISodaGameLobby.h"
#include "nimbra/playground/lobby/LobbyGame.h"

namespace nimbra {

// The child says word after word until the time is up.
class SodaGameLobby final : public LobbyGameIn<UISodaGameLobby> {
 public:
  Routine OnEnter() override;
  Routine OnUpdate() override;

 private:
  Routine PlayTurn(const Lecture::Word& word);
  int Level() const;

  std::optional<float> grade;
};

}  // namespace nimbra
