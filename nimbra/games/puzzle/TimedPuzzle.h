#pragma once

#include "nimbra/games/puzzle/PuzzleBoard.h"

namespace nimbra {

// A board whose pieces fly into the cells of a tray. It counts the child's seconds, and the
// finished picture glows until it is tapped away.
class TimedPuzzle : public PuzzleBoard {
 public:
  void Describe(Fields& fields) override;

  // What is to be won is shown below the clock: three stars, or two from so many seconds on.
  void PromiseStars(float threeUntil) { threeUntil_ = threeUntil; }
  int PlayTime() const { return seconds_; }  // as the counter shows it
  void AllowClosingGlow() { CloseRadianceBtn->raycast = true; }
  void OnCloseRadianceClick();

 protected:
  virtual void Loosen(int piece, SceneObject& cell) = 0;
  virtual void Launch(int piece, SceneObject& cell, float seconds) = 0;

  void Prepare(const std::shared_ptr<Texture>& picture);  // for `SetPuzzle`
  void WhileOpen() override;
  void OnPuzzleDone() override;

  Ref<SceneObject> Radiance;       // holds the finished picture
  Refs<SceneObject> GridItemList;  // one for each piece in play

 private:
  Routine Deal() override;

  Ref<SceneObject> Tray;
  Ref<Graphic> CloseRadianceBtn;
  Ref<Text> TimeText;
  float CellScale = 1;
  Ref<SceneObject> Box;  // around the tray; it goes once it is empty for good
  Ref<SceneObject> ThirdStar;
  float threeUntil_ = 0;
  double elapsed_ = 0;
  int seconds_ = 0;
};

}  // namespace nimbra
