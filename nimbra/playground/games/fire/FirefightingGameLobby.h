#pragma once

#include "nimbra/playground/games/fire/UIFireFightingGameLobby.h"
#include "nimbra/playground/lobby/LobbyGame.h"

namespace nimbra {

// Six words, each picked among three buttons.
class FirefightingGameLobby : public LobbyGameIn<UIFireFightingGameLobby> {
 public:
  Routine OnUpdate() override;

 protected:
  // Words that are asked again with their photos, when all have been asked.
  virtual Words LiveWords(Words) const { return {}; }
  virtual Shown ShownAs(bool) const { return Shown::Text; }

 private:
  Routine PlayRound(const Lecture::Word& word, bool isLive);
};

// With pictures in place of written words.
class FirefightingGameLobby_L0 final : public FirefightingGameLobby {
 public:
  Routine OnEnter() override { return Open<UIFireFightingGameLobby_L0>(); }

 private:
  Words LiveWords(Words words) const override;
  Shown ShownAs(bool isLive) const override { return isLive ? Shown::Photo : Shown::Drawing; }
};

}  // namespace nimbra
