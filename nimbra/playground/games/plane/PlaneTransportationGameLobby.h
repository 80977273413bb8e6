#pragma once

#include "nimbra/playground/games/plane/UIPlaneTransportation.h"
#include "nimbra/playground/lobby/LobbyGame.h"

namespace nimbra {

// Two trips of up to four words, each picked among three pictures.
class PlaneTransportationGameLobby final : public LobbyGameIn<UIPlaneTransportation> {
 public:
  Routine OnUpdate() override;

 private:
  Routine LoadWord(const Lecture::Word& word);
};

}  // namespace nimbra
