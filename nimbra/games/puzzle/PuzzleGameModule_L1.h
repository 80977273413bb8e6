#pragma once

#include <vector>

#include "nimbra/games/puzzle/PuzzleRoom.h"
#include "nimbra/lesson/book/ActingPage.h"

namespace nimbra {

// The teacher reads a page, its four pieces are scrambled, and the child swaps them back. In the
// first six plays a hand shows the two swaps of the first picture.
class PuzzleGameModule_L1 final : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Reading; }

 private:
  void OnInit() override;
  void ContentFadeIn() override;
  Routine Story() override;
  Routine PlayGuided();
  Routine PlayAlone();
  Routine GuideSwap(int slot);
  Turn Praise();
  void Show(int page);

  Ref<PuzzleRoom> Room;
  Ref<Jigsaw> ThePuzzle;
  Ref<ActingPage> acting_;  // over it
  std::vector<int> pages_;
};

}  // namespace nimbra
