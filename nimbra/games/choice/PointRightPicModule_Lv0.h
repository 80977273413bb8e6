#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/games/choice/PointRightPicModule.h"

namespace engine {
class Animator;
}

namespace nimbra {

// For the youngest: each word is asked twice in a row, first among drawings, then among the photos
// that a camera takes of them.
class PointRightPicModule_Lv0 final : public PointRightPicModule {
 public:
  void Describe(Fields& fields) override;

 private:
  std::vector<int> WordsToAsk() override;
  bool NextWord() override;
  bool AreAlike(int word, int other) const override;
  Shown ShownAs() const override;
  void ShowPicture(WordPicture& picture, int word) const override;
  void Celebrate(WordPicture& found, float seconds) override;

  Decoration<Animator> Camera;
  Decoration<SceneObject> Kiss;
  bool secondRound_ = true;  // of the present word, so that the game begins with a new one
};

}  // namespace nimbra
