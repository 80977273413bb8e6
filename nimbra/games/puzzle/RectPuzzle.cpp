/*
 * Connects a jigsaw to the shared board rules and brings up the whole picture when a child is
 * stuck. Link ties drags, drops and homecomings to the timers, SetPuzzle loads the picture and
 * starts the minute, and Deal scatters the pieces before it opens play. OnUpdate then watches the
 * clock that these steps set and clear.
 */
#include "nimbra/games/puzzle/RectPuzzle.h"

#include "engine/draw/RawImage.h"
#include "nimbra/games/puzzle/PuzzleRoom.h"
#include "nimbra/props/PictureShape.h"

namespace nimbra {
namespace {

constexpr double kUntilWholePicture = 60;

}  // namespace

void RectPuzzle::Describe(Fields& fields) { fields("Cuts", Cuts)("PuzzleShow", PuzzleShow); }

void RectPuzzle::Link() {
  Cuts->Cut();
  Cuts->SparkleScale = Cuts->Count() == 6 ? 1.4f : 1;
  DrawPieces(Cuts->Flashes(), Cuts->Count());
  Cuts->DragBegan.Add(this, [this] {
    _module->StopHand();
    // Empty means that no minute is running. Only a new picture, or a piece that comes home with
    // others still missing, starts it again.
    RemindFloat.reset();
  });
  Cuts->CameHome.Add(this, [this] { TestOneWordFinish(); });
  Cuts->Dropped.Add(this, ReportDrop);
  for (JigsawPiece* piece : Cuts->Pieces)
    piece->ReleaseCallBack = {this, [this] { OnPieceRelease(); }};
}

void RectPuzzle::SetPuzzle(const std::shared_ptr<Texture>& picture) {
  Cuts->Show(picture);
  RawImage& whole = *PuzzleShow->FindBelow<RawImage>();
  whole.texture = picture;
  TakeShape(*whole.object, picture.get());
  RemindFloat = Now().realTime;
}

Routine RectPuzzle::Deal() {
  co_await Cuts->Scatter(Jigsaw::NoneAtHome(Cuts->Count()), {.seconds = 0.05f, .gap = 0.05f});
  // Play opens after the scattering, so no hint is given while pieces are still moving.
  OpenPlay();
  Cuts->Open();
  const int shown = _randomList.front();
  if (HandBudget{"PuzzleGame", 1, 3}.Spend())
    _module->SlideHand(Cuts->Pieces[shown]->object, Cuts->Slots[shown]->object, 3);
}

void RectPuzzle::TestOneWordFinish() {
  _module->SelectRight();
  OnPieceHome();
  if (!Cuts->IsWhole()) RemindFloat = Now().realTime;
}

void RectPuzzle::OnUpdate() {
  if (!RemindFloat || Now().realTime - *RemindFloat < kUntilWholePicture) return;
  // Cleared so that the picture is brought up once and not in every frame.
  RemindFloat.reset();
  PuzzleShow->SetActive(true);
}

}  // namespace nimbra
