/*
 * Builds a round puzzle from wedges and lets the child drag the loose ones home. Link makes a gap
 * and a piece for each slice, and the base class picks those in play and has them dealt through
 * Loosen and Launch. A piece moves from ResultTrans to DragTrans while it is loose and back again
 * when it snaps in. Gaps, pieces and flashes share one index, so their order must stay the same.
 */
#include "nimbra/games/puzzle/CirclePuzzle.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "engine/screen/Screen.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/hud/LessonPanel.h"

namespace nimbra {
namespace {

constexpr int kSlices = 8;
constexpr int _showNum = 5;
constexpr float kSliceMiddle = 0.6f;  // of the radius

}  // namespace

void CirclePuzzle::Describe(Fields& fields) {
  TimedPuzzle::Describe(fields);
  fields("PuzzleImage", PuzzleImage)("ShowBigImage", ShowBigImage)("FitDistance", FitDistance);
  fields("TargetTrans", TargetTrans)("ResultTrans", ResultTrans)("DragTrans", DragTrans);
}

void CirclePuzzle::Link() {
  Refs<Graphic> flashes;
  for (int i = 0; i < kSlices; ++i) {
    SceneObject* target = MakeSlice("LessonModule/Puzzle/Gap", TargetTrans, i);
    flashes.emplace_back(FindChild<Graphic>(target, "Flash"));
    const auto piece =
        MakeSlice("LessonModule/Puzzle/Slice", ResultTrans, i)->Get<DragObjectBase>();
    piece->DropsWhenCutOff = true;
    piece->TargetPos = target;
    // The field is in the module's own units and is scaled to the world: 100 becomes 50 at a scale
    // of 0.5. The scale is read once, here.
    piece->FitDistance = FitDistance * _module->object->WorldScale().x;
    piece->DargFinishCallBack = {this, [this, piece](DragObjectBase*) { OneWordFinish(*piece); }};
    piece->ReleaseCallBack = {this, [this] { OnPieceRelease(); }};
    piece->Released.Add(this, [this, piece] { KeepWithinReach(*piece->object); });
    DragPieceList.emplace_back(piece);
  }
  // After the loop, since the draw is made from the number of flashes.
  DrawPieces(std::move(flashes), _showNum);
  for (int i = 0; i < kSlices; ++i) {
    // Slices that were not drawn lose both their gap and their piece.
    const bool inPlay = std::ranges::count(_randomList, i) > 0;
    DragPieceList[i]->object->SetActive(inPlay);
    DragPieceList[i]->TargetPos->SetActive(inPlay);
  }
}

SceneObject* CirclePuzzle::MakeSlice(const char* screen, SceneObject* layer, int index) const {
  constexpr float kDegrees = 360.0f / kSlices;
  // The middle of the slice: 22.5 degrees for index 0. With a radius of 200 it lies 120 out, at
  // about (111, 46).
  const float angle = glm::radians(kDegrees * (index + 0.5f));
  const Vec2 middle = kSliceMiddle * PuzzleImage->Radius * Vec2(std::cos(angle), std::sin(angle));
  const auto slice = Instantiate(screen, layer);
  slice->SetLocalPosition({middle, 0});
  for (WedgeImage* image : slice->FindAllBelow<WedgeImage>()) {
    image->Radius = PuzzleImage->Radius;
    image->From = kDegrees * index;
    image->Degrees = kDegrees;
    // Moves the wedge's centre back to that of the puzzle, so that it is drawn in place although
    // its object sits in the middle of the slice.
    image->Centre = -middle;
  }
  return slice;
}

void CirclePuzzle::SetPuzzle(const std::shared_ptr<Texture>& picture) {
  Prepare(picture);
  // OnPuzzleDone turned this off. Link must have run before, or there are no pieces to take the
  // picture.
  DragTrans->SetActive(true);
  PuzzleImage->texture = ShowBigImage->texture = picture;
  for (DragObjectBase* piece : DragPieceList)
    FindChild<RawImage>(piece->object, "Picture")->texture = picture;
}

void CirclePuzzle::Loosen(int index, SceneObject&) {
  SceneObject* piece = DragPieceList[index]->object;
  piece->Find("MaskImage")->SetActive(true);
  // Keeps its place on the screen while the parent changes. Launch counts in the space of
  // DragTrans, so it has to follow this.
  piece->SetParent(DragTrans, Keep::World);
}

void CirclePuzzle::Launch(int index, SceneObject& cell, float seconds) {
  DragObjectBase* piece = DragPieceList[index];
  Tween::MoveLocal(piece->object, DragTrans->ToLocal(cell.Position()), seconds)
      .With(Ease::OutBounce);
  // The piece can be dragged once it has shrunk, which takes as long as its flight, so the child
  // cannot catch it in the air.
  Tween::Scale(piece->object, 0.8f, seconds).With(Ease::InBack).Then(piece, [piece] {
    piece->CanDrag = true;
  });
}

// Below the teacher it would be hidden for good.
void CirclePuzzle::KeepWithinReach(SceneObject& piece) const {
  const Ref<LessonPanel> panel = LessonPanel::OfLesson();
  // The panel's area bounds the piece where the lesson has a panel; otherwise the module's own
  // does.
  SceneObject* area = panel ? panel->BGForPuzzle->object : _module->object;
  const auto [low, high] = GetRangPoints(area, &piece, piece.LocalScale().x);
  piece.SetPosition(glm::clamp(piece.Position(), low, high));
}

void CirclePuzzle::OneWordFinish(DragObjectBase& piece) {
  OnPieceHome();
  EffectManager::S().PlayEffect("Puzzle_1", piece.object->Position());
  _module->PlaySound("Puzzle_1", volume_);
  // Back among the finished slices, which stay visible when OnPuzzleDone hides the layer for
  // dragging.
  piece.object->SetParent(ResultTrans, Keep::World);
  piece.object->Find("MaskImage")->SetActive(false);
}

void CirclePuzzle::OnPuzzleDone() {
  TimedPuzzle::OnPuzzleDone();
  TargetTrans->SetActive(false);
  DragTrans->SetActive(false);
}

void CirclePuzzle::ListAnswers(Answers& answers) const {
  for (const DragObjectBase* piece : DragPieceList) {
    if (!piece->CanDrag) continue;
    // Each loose piece has its own gap as the right answer and the first cell of the grid as a
    // wrong one, so the grid may not be empty while a piece is loose.
    answers.Drag(piece->object, piece->TargetPos);
    answers.Drag(piece->object, GridItemList.front(), false);
  }
}

}  // namespace nimbra
