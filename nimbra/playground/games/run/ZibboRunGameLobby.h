#pragma once

#include "nimbra/playground/games/run/UIZibboRunGameLobby.h"
#include "nimbra/playground/lobby/LobbyGame.h"

namespace nimbra {

// Twice through all the words: she says one, and the child's tap chooses the mascot's lane. Right
// or wrong, the next word follows.
class ZibboRunGameLobby : public LobbyGameIn<UIZibboRunGameLobby> {
 public:
  Routine OnUpdate() override;
  Routine OnExit() override;

 protected:
  struct Pass {
    Words words;
    bool isCard = true;  // drawings, not photos
  };

  virtual Pass SecondPass() const { return {AudibleWords()}; }
  virtual const char* LeadSound() const { return "ZiboRun_GameSound/BGM_zibboKP_stb"; }

 private:
  Routine AskFor(const Lecture::Word& word);
};

// The buttons show pictures, and the second time photos, of those words that have one.
class ZibboRunGameLobby_L0 final : public ZibboRunGameLobby {
 public:
  Routine OnEnter() override;

 private:
  Pass SecondPass() const override;
  const char* LeadSound() const override { return "ZiboRun_GameSound/BGM_zibboKP_ydb"; }
};

}  // namespace nimbra
