#pragma once

#include <string>

#include "engine/core/Decoration.h"
#include "nimbra/games/kit/memory/OverGameManager.h"
#include "nimbra/games/puzzle/CirclePuzzle.h"
#include "nimbra/games/puzzle/RectPuzzleTest.h"

namespace engine {
class Image;
}

namespace nimbra {

// The older puzzle game, which gives stars for speed. A reading lesson plays two pages, in six and
// in nine pieces. A vocabulary lesson plays one word's picture on the ring, or the turn-over board
// if the developers' picker has chosen that.
class PuzzleGameModuleTest final : public PuzzleHost, private TurnOverHost {
 public:
  PuzzleGameModuleTest() : PuzzleHost("feedback_help", "feedback_help") {}
  void Describe(Fields& fields) override;
  void OnHintBtnClick() override;

 private:
  void OnInit() override;
  void MakeBoards();
  template <class Board>
  Board* MakeBoard(const std::string& screen);
  void SetIcon(const std::string& name);
  void OnStartSentenceFinish() override;
  void TweenContentGO() override;

  Routine Story() override;
  Routine PlayPages();
  Routine PlayWord();
  Routine PlayTurnOver();
  Routine PlayPage(Ref<TimedPuzzle> board, int page);
  Routine PlayBoard(Ref<TimedPuzzle> board);
  Routine PutAway(Ref<SceneObject> board);
  void AwardStars(int seconds);
  void Watch() override;
  Routine IdleSentence();

  void OnePieceDoneAnimoji() override { PuzzleHost::OnePieceDoneAnimoji(); }
  void OnePiceErrorAnimoji_NoNegative() override { OnePiceErrorAnimoji(); }
  void NoActionAnimoji() override { PuzzleHost::NoActionAnimoji(); }
  void OnPuzzleDone() override { turnedOver_ = true; }

  Ref<SceneObject> PuzzleSlot;
  Decoration<SceneObject> HintButton;
  Decoration<SceneObject> Toys;  // on the wall, where only the pages' boards leave room for them
  Ref<Image> IconImage;
  Ref<Text> IconText, CourseText;
  float ThreeStartTime = 15;  // under so many seconds a puzzle earns three stars
  bool SpecialBool = false;   // always the turn-over board, under the course's name

  int CurrentPage = 0;  // or the word, on the first board
  Ref<RectPuzzleTest> firstPage_, secondPage_;
  Ref<CirclePuzzleTest> ring_;
  Ref<OverGameManager> TurnOverGame;
  Ref<TimedPuzzle> inPlay_;
  bool turnedOver_ = false;
};

}  // namespace nimbra
