#pragma once

#include "nimbra/games/puzzle/TimedPuzzle.h"
#include "nimbra/games/puzzle/WedgeImage.h"
#include "nimbra/props/DragObjectBase.h"

namespace nimbra {

// A round picture in eight slices, of which five fly out. One that is dragged near its place snaps
// into it; one that is dropped elsewhere stays there.
class CirclePuzzle : public TimedPuzzle, public AsksChild {
 public:
  void Describe(Fields& fields) override;
  void SetPuzzle(const std::shared_ptr<Texture>& picture) override;
  void ListAnswers(Answers& answers) const override;

 protected:
  float volume_ = 1;  // of a piece that snaps

 private:
  void Link() override;
  SceneObject* MakeSlice(const char* screen, SceneObject* layer, int index) const;
  void Loosen(int piece, SceneObject& cell) override;
  void Launch(int piece, SceneObject& cell, float seconds) override;
  void KeepWithinReach(SceneObject& piece) const;
  void OneWordFinish(DragObjectBase& piece);
  void OnPuzzleDone() override;

  Ref<WedgeImage> PuzzleImage;
  Ref<RawImage> ShowBigImage;
  Ref<SceneObject> TargetTrans, ResultTrans, DragTrans;
  float FitDistance = 100;
  Refs<DragObjectBase> DragPieceList;
};

class CirclePuzzleTest final : public CirclePuzzle {
 public:
  CirclePuzzleTest() { volume_ = 0.2f; }
};

}  // namespace nimbra
