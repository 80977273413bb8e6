#pragma once

#include "nimbra/widgets/UUIAutoGenWindow.h"

namespace nimbra {

// A game's pause button, and the choice to go on or to leave the game.
class UIPlayGroundPausePanel final : public UUIAutoGenWindow {
 public:
  void Describe(Fields& fields) override;

  Callback<> PauseAction, ContionAction, ExitAction;

 private:
  void OnClose() override { SetTimeScale(1); }
  void Pause();
  void Continue();
  void Exit();

  Ref<SceneObject> PausePanel;
};

}  // namespace nimbra
