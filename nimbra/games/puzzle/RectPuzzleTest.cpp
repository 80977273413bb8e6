/*
 * Runs the timed jigsaw whose pieces start in a tray. SetPuzzle shapes the picture and tilts the
 * cells, Loosen and Launch take a piece out of its slot and send it back, and Link listens for
 * drops. SetTime joins the last two parts: a drop or a wag sets it, and WhileOpen measures from
 * it.
 */
#include "nimbra/games/puzzle/RectPuzzleTest.h"

#include "engine/core/Random.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/props/PictureShape.h"

namespace nimbra {
namespace {

constexpr int _rotateDegree = 25;
constexpr int kLieOnTheirSides = 9;  // from so many pieces on
constexpr double ShakeTime = 3;
constexpr float ShakeSpeed = 10;

}  // namespace

void RectPuzzleTest::Describe(Fields& fields) {
  TimedPuzzle::Describe(fields);
  fields("Cuts", Cuts)("Sentence", Sentence);
}

void RectPuzzleTest::Link() {
  Cuts->Cut();
  DrawPieces(Cuts->Flashes(), Cuts->Count());
  Cuts->CameHome.Add(this, [this] { OnPieceHome(); });
  Cuts->Dropped.Add(this, [this](const Jigsaw::Drop& drop) {
    SetTime = Now().realTime;
    // A swap moves two pieces, and each one that ends up wrong plays the sound. A dropped piece
    // that did not land adds none.
    if (drop.other && !drop.otherRight) _module->PlaySound("Sound_nod");
    if (drop.landed && !drop.right) _module->PlaySound("Sound_nod");
  });
  for (JigsawPiece* piece : Cuts->Pieces) {
    piece->DropsWhenCutOff = true;
    piece->ReleaseCallBack = {this, [this] { OnPieceRelease(); }};
  }
}

void RectPuzzleTest::SetPuzzle(const std::shared_ptr<Texture>& picture) {
  Prepare(picture);
  Cuts->Show(picture);
  FindChild<RawImage>(Radiance, "Picture")->uvRect =
      TakeShape(*Radiance, picture.get(), Cuts->Narrowest);
  for (SceneObject* cell : GridItemList) {
    int tilt = RandomInt(-_rotateDegree, _rotateDegree);
    // Turns a slight tilt into one near a right angle: 20 becomes 70, -20 becomes -70 and 0
    // becomes -90. With at most 25 degrees to begin with, pieces lie between 65 and 90 degrees to
    // either side.
    if (Cuts->Count() >= kLieOnTheirSides) tilt = (tilt > 0 ? 90 : -90) - tilt;
    cell->SetLocalEuler({0, 0, tilt});
  }
}

void RectPuzzleTest::Loosen(int piece, SceneObject& cell) {
  Cuts->TakeOut(*Cuts->Pieces[piece], &cell);
}

// It takes presses when it has landed, so that it has a place to go back to.
void RectPuzzleTest::Launch(int index, SceneObject&, float seconds) {
  JigsawPiece* piece = Cuts->Pieces[index];
  // Full size is reached in half the time, while the turn and the move take all of it.
  Tween::Scale(piece->object, 1.0f, seconds / 2).With(Ease::InBack);
  Tween::Rotate(piece->object, 0.0f, seconds).With(Ease::InBack);
  Tween::MoveLocal(piece->object, Vec3(0), seconds).With(Ease::OutBounce).Then(piece, [piece] {
    piece->CanDrag = true;
  });
}

void RectPuzzleTest::WhileOpen() {
  TimedPuzzle::WhileOpen();
  const auto lies = [](const JigsawPiece* piece) {
    return piece->ParentIcon && !piece->IsDraging();
  };
  // Nothing wags while a piece is without a slot or in the child's hand, or within three seconds
  // of the last drop or wag.
  if (Now().realTime - SetTime <= ShakeTime || !std::ranges::all_of(Cuts->Pieces, lies)) return;
  // Set anew, so that the next wag is again three seconds away.
  SetTime = Now().realTime;
  for (JigsawPiece* piece : Cuts->Pieces)
    if (!piece->IsHome()) piece->StartShake(ShakeSpeed);
}

}  // namespace nimbra
