#pragma once

#include <memory>
#include <vector>

#include "engine/motion/Ease.h"
#include "nimbra/course/Answers.h"
#include "nimbra/props/jigsaw/JigsawImage.h"
#include "nimbra/props/jigsaw/JigsawSlot.h"

namespace engine {
class Texture;
}

namespace nimbra {

// A picture in its own shape, cut into rows and columns. A piece that is dropped on another takes
// its slot, and they change places; one that comes home sparkles and is locked.
//
//   board->Cut();
//   board->Show(picture);
//   co_await board->Scatter(Jigsaw::NoneAtHome(board->Count()), {.seconds = 0.3f});
//   board->Open();
//   co_await Until([this] { return board->IsWhole(); });
class Jigsaw final : public Component, public AsksChild {
 public:
  struct Drop {
    JigsawPiece& piece;
    bool landed = false;           // in a slot that took it; otherwise it has gone back
    JigsawPiece* other = nullptr;  // that made room for it
    bool right = false;
    bool otherRight = false;

    bool AnyRight() const { return right || otherRight; }
  };
  struct Pace {
    float seconds;  // of one piece's way
    float gap = 0;  // between two pieces
    Ease ease = Ease::InOutSine;
  };

  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override;

  int Columns = 2, Rows = 2;
  Color HideCol = kWhite;  // of a piece in a wrong slot
  float Narrowest = 0;     // in its heights: of a narrower picture only the middle is cut
  float SparkleScale = 1;
  float Volume = 0.2f;
  // How much of its piece an empty hollow shows, and all do while one is in the hand.
  float Hint = 0;
  bool HintStays = false;   // they always do
  bool PlainCells = false;  // without knobs: for pieces that lie about on them

  Refs<JigsawPiece> Pieces;  // from the top left, row by row
  Refs<JigsawSlot> Slots;

  Event<> Reshaped;  // for a picture of another shape than the last one's
  Event<> DragBegan;
  Event<> CameHome;            // for each piece, and before `Dropped`
  Event<const Drop&> Dropped;  // not when the drag is cut off

  void Cut();  // once, before all else
  int Count() const { return Columns * Rows; }
  Refs<Graphic> Flashes() const;  // of the slots
  void KeepPiecesWithin(SceneObject* area);

  void Show(const std::shared_ptr<Texture>& picture);  // whole, and closed to the child
  Routine ShowCuts();  // one piece after the other stands out of the whole picture
  static std::vector<int> NoneAtHome(int count);  // a slot for each piece
  Routine Scatter(std::vector<int> slots, Pace pace);
  void TakeOut(JigsawPiece& piece, SceneObject* tray);  // its slot is empty and open then
  void PiceBackToDrag(JigsawPiece& piece) { TakeOut(piece, DragTrans); }
  void OnPieceScaleComplete(JigsawPiece& piece);  // it lies above all others, and takes presses
  void Open();
  void OpenSlot(int slot);  // and the piece that lies in it

  int PiecesHome() const { return home_; }
  bool IsWhole() const { return home_ == Count(); }

 private:
  void FillBoard();
  void TakeShapeOf(const Texture* picture);
  JigsawImage::Knobs KnobsOf(int index) const;
  void OnUpdate() override;
  void Lift(JigsawPiece& piece);
  void Judge(JigsawPiece& piece);
  void Refuse(JigsawPiece& piece);
  void Assign(JigsawPiece& piece, JigsawSlot* slot);
  void Put(JigsawPiece& piece, Keep keep);
  bool Settle(JigsawPiece& piece);

  Ref<SceneObject> Hollows;  // below all pieces
  Ref<SceneObject> TargetTrans;
  Ref<SceneObject> DragTrans;
  // The picture once more, under the slots. Every new picture hides it.
  Ref<SceneObject> BG_RawParent;
  Refs<RawImage> BG_RawImage;
  Ref<SceneObject> Glints;  // over the whole picture, from the last move on
  Vec4 seen_{0, 0, 1, 1};   // the part of the picture that is cut
  int home_ = 0;
};

}  // namespace nimbra
