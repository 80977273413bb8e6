#pragma once

#include "nimbra/modules/vocabulary/words/WordPictureModule.h"

namespace nimbra {

class GameLead;
class TurnPageGuildArea;

// The base of the modules in which the child only looks and listens, and wins no stars. Each word
// ends with its animation; then the child sends the card away, or it leaves by itself.
class WatchingModule : public WordPictureModule {
 public:
  void Describe(Fields& fields) override;

  Ref<TurnPageGuildArea> GuildArea;
  Ref<SceneObject> StartTrans;  // the guide hand's way
  Ref<SceneObject> EndTrans;

 protected:
  void OnStartSentenceFinish() override;

  Routine AnimateAndTurnPage();
  void TurnPage() { _nextPage = false; }  // does nothing before the animation is over

 private:
  Ref<GameLead> _gameLead;
  bool _nextPage = false;  // the card waits to be sent away
};

}  // namespace nimbra
