#pragma once

#include "nimbra/games/choice/PointRightPicModule.h"

namespace nimbra {

// For the youngest: each word is asked twice in a row, first among drawings, then among photos.
class PointRightPicModule_Lv0 final : public PointRightPicModule {
 private:
  std::vector<int> WordsToAsk() override;
  bool NextWord() override;
  void ShowPicture(WordPicture& picture, int word) const override;

  bool secondRound_ = true;  // of the present word, so that the game begins with a new one
};

}  // namespace nimbra
