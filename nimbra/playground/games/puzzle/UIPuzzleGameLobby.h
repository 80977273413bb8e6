#pragma once

#include <string>

#include "nimbra/props/jigsaw/Jigsaw.h"
#include "nimbra/widgets/UUIAutoGenWindow.h"

namespace engine {
class Text;
}

namespace nimbra {

// The board, and the sentence below it.
class UIPuzzleGameLobby final : public UUIAutoGenWindow {
 public:
  // Shows the picture whole. `callBack` hears of each drop whether it has brought a piece home.
  void SetContent(const std::string& url, const std::string& sentence, Callback<bool> callBack);
  Routine Disorganize();
  void DealItemCanDrag() { Board->Open(); }
  bool Finish() const { return Board->IsWhole(); }

 private:
  void InitTemplate() override;
  void InitModel() override;
  void MatchRecord();
  Routine Fidget();

  Ref<SceneObject> GameContent, Watchers;
  Ref<Jigsaw> Board;
  Ref<Text> WordText;
  RoutineHandle cuts_;  // while the page is read
  RoutineHandle fidgeting_;
  std::u32string BookText;
  Callback<bool> matchCall;
};

}  // namespace nimbra
