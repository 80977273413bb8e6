#pragma once

#include <vector>

#include "nimbra/games/puzzle/PuzzleBoard.h"
#include "nimbra/games/puzzle/PuzzleRoom.h"
#include "nimbra/lesson/book/ActingPage.h"

namespace nimbra {

// Four pages at most, each cut into six pieces. The teacher reads a page while it is dealt, and
// again when it is whole.
class PuzzleGameModule final : public PuzzleHost {
 public:
  PuzzleGameModule() : PuzzleHost("short_encourage", "long_encourage") {}
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Reading; }

  void SelectRight() override { Room->Rejoice(); }
  void OnHintBtnClick() override;
  void OnUserBack() override;
  void SetIsWaitingClicking() { _isWaitingClicking = true; }  // she then repeats the rule

 private:
  void OnInit() override;
  void ContentFadeIn() override;
  Routine Story() override;
  Routine Welcome();
  void Show(int page);

  Ref<PuzzleRoom> Room;
  Ref<PuzzleBoard> board_;
  Ref<ActingPage> acting_;  // over the board
  std::vector<int> pages_;
  bool _isWaitingClicking = false;
};

}  // namespace nimbra
