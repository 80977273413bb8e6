/*
 * Builds a board of slots and pieces from one picture, moves the pieces out of their places and
 * judges where they are dropped. Cut makes the objects once; Show then lays a picture on them,
 * whole and closed, Scatter or TakeOut moves pieces away, and Open or OpenSlot lets them be
 * dragged. A release goes to Judge, and a drag that is cut off goes straight to Settle. ParentIcon
 * of a piece and ChildItem of a slot are two ends of one link, which Assign changes and Put
 * follows in the scene.
 */
#include "nimbra/props/jigsaw/Jigsaw.h"

#include "engine/core/Random.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/Tween.h"
#include "engine/screen/Screen.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/props/PictureShape.h"
#include "nimbra/props/jigsaw/JigsawImage.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float kStandOut = 46;
// There and back together: ShowCuts gives each of the two ways 0.3 seconds.
constexpr float kStandOutSeconds = 0.6f;

}  // namespace

void Jigsaw::Describe(Fields& fields) {
  fields("Columns", Columns)("Rows", Rows)("Narrowest", Narrowest)("HideCol", HideCol);
  fields("SparkleScale", SparkleScale)("Volume", Volume)("Hint", Hint);
  fields("PlainCells", PlainCells)("HintStays", HintStays);
  fields("Hollows", Hollows)("TargetTrans", TargetTrans)("DragTrans", DragTrans);
  fields("BG_RawParent", Optional(BG_RawParent))("BG_RawImage", BG_RawImage)("Glints",
                                                                             Optional(Glints));
}

// --- Setting it up ---

void Jigsaw::Cut() {
  for (int i = 0; i < Count(); ++i) {
    const auto slot = Instantiate("Props/Jigsaw/Slot", TargetTrans)->Get<JigsawSlot>();
    slot->TheIndex = i;
    slot->Hollow->object->SetParent(Hollows, Keep::World);
    Slots.emplace_back(slot);

    const auto piece = Instantiate("Props/Jigsaw/Piece", slot->object)->Get<JigsawPiece>();
    piece->PieceIndex = i;
    piece->Pressed.Add(this, [this, piece] { Lift(*piece); });
    piece->DragBegan.Add(this, [this] { DragBegan(); });
    piece->Released.Add(this, [this, piece] { Judge(*piece); });
    piece->CutOff.Add(this, [this, piece] { Settle(*piece); });
    Pieces.emplace_back(piece);
  }
  // A loose piece also takes presses beside its rectangle. These lists name the rectangles where
  // it may not: those of the other pieces and of all hollows, its own among them.
  for (JigsawPiece* piece : Pieces) {
    for (JigsawPiece* other : Pieces)
      if (other != piece) piece->Raw->Others.push_back(other->Raw);
    for (JigsawSlot* slot : Slots) piece->Raw->Others.push_back(slot->Hollow);
  }
  FillBoard();
}

// In the board's present shape.
void Jigsaw::FillBoard() {
  const Vec2 share = 1.0f / Vec2(Columns, Rows);
  const Vec2 size = object->Size() * share;
  // With 3 columns and 2 rows on a board of 600 by 400, piece 4 has its corner at (1/3, 1/2) and
  // its middle at (0, 100), counted downward from the board's middle; hence the minus below.
  for (int i = 0; i < Count(); ++i) {
    const Vec2 corner = Vec2(i % Columns, i / Columns) * share;
    const Vec2 middle = (corner + share / 2.0f - 0.5f) * object->Size();
    JigsawImage &piece = *Pieces[i]->Raw, &hollow = *Slots[i]->Hollow;
    const Refs<SceneObject> parts{Slots[i]->object, hollow.object, piece.object};
    // The sizes come before CutOut, which reads them. Only slot and hollow are placed afterwards;
    // the piece stays where it lies.
    for (SceneObject* part : parts) part->SetSize(size);
    for (SceneObject* part : Refs<SceneObject>{Slots[i]->object, hollow.object})
      part->SetLocalPosition({middle.x, -middle.y, 0});
    const Vec2 part{seen_.z, seen_.w};
    piece.uvRect = hollow.uvRect = {Vec2(seen_) + corner * part, share * part};
    piece.CutOut(KnobsOf(i));
    hollow.CutOut(PlainCells ? JigsawImage::Knobs{} : KnobsOf(i));
  }
}

void Jigsaw::TakeShapeOf(const Texture* picture) {
  const Vec2 before = object->Size();
  const Vec4 seen = TakeShape(*object, picture, Narrowest);
  // The exchange stands first so that seen_ is renewed even when the size has changed too;
  // FillBoard reads it.
  if (std::exchange(seen_, seen) == seen && object->Size() == before) return;
  FillBoard();
  Reshaped();
}

// Each seam has one knob, and they point to and fro in turn.
JigsawImage::Knobs Jigsaw::KnobsOf(int index) const {
  const int column = index % Columns, row = index / Columns;
  const int turn = (column + row) % 2 == 0 ? 1 : -1;
  // Cell (0, 0) has turn 1 and so a notch on its right; the next cell has turn -1 and so a knob on
  // its left, which fits. Sides on the board's edge get 0.
  return {row + 1 < Rows ? turn : 0, column + 1 < Columns ? -turn : 0, row > 0 ? turn : 0,
          column > 0 ? -turn : 0};
}

Refs<Graphic> Jigsaw::Flashes() const {
  Refs<Graphic> flashes;
  for (const JigsawSlot* slot : Slots) flashes.push_back(slot->Flash);
  return flashes;
}

void Jigsaw::KeepPiecesWithin(SceneObject* area) {
  for (JigsawPiece* piece : Pieces) piece->Area = area;
}

void Jigsaw::Show(const std::shared_ptr<Texture>& picture) {
  home_ = 0;
  // This has to come first, since the pictures below take their part from seen_.
  TakeShapeOf(picture.get());
  if (BG_RawParent) BG_RawParent->SetActive(false);
  if (Glints) Glints->SetActive(false);
  for (RawImage* part : BG_RawImage) {
    part->texture = picture;
    part->uvRect = seen_;
  }
  for (JigsawPiece* piece : Pieces) {
    piece->Raw->texture = picture;
    if (Hint > 0) Slots[piece->PieceIndex]->Hollow->texture = picture;
    piece->CanDrag = Slots[piece->PieceIndex]->CanEnter = false;
    Assign(*piece, Slots[piece->PieceIndex]);
    Put(*piece, Keep::Local);
    ResetTRS(piece->object);
  }
}

Routine Jigsaw::ShowCuts() {
  for (JigsawPiece* piece : Pieces) {
    piece->ParentIcon->object->MoveToLast();
    piece->Raw->look = JigsawImage::Look::Loose;
    co_await Tween::MoveLocal(piece->object, {0, kStandOut, 0}, kStandOutSeconds / 2).PingPong(2);
    piece->Raw->look = JigsawImage::Look::Home;
  }
}

std::vector<int> Jigsaw::NoneAtHome(int count) {
  // Each piece draws from the slots still free, so none is given twice. If the last piece gets its
  // own, it swaps with an earlier one: {1, 0, 2} may become {2, 0, 1}. A single piece has to stay
  // at home.
  std::vector<int> free = Indexes(count), slots;
  for (int piece = 0; piece < count; ++piece) {
    slots.push_back(Shuffle(free, piece).front());
    std::erase(free, slots.back());
  }
  // The last one had no choice.
  if (count > 1 && slots.back() == count - 1)
    std::swap(slots.back(), slots[RandomInt(0, count - 1)]);
  return slots;
}

// The list needs a slot for each piece. It is taken by value because the routine still reads it
// after its waits, when a caller's list might be gone.
Routine Jigsaw::Scatter(std::vector<int> slots, Pace pace) {
  Tween way;
  for (JigsawPiece* piece : Pieces) {
    if (piece->PieceIndex > 0 && pace.gap > 0) co_await Seconds(pace.gap);
    // The slots change hands at once, while the pieces are still on their way.
    Assign(*piece, Slots[slots[piece->PieceIndex]]);
    Put(*piece, Keep::World);
    piece->object->SetParent(DragTrans, Keep::World);  // above all slots, until it lies
    const Vec3 place = DragTrans->ToLocal(piece->ParentIcon->object->Position());
    way = Tween::MoveLocal(piece->object, place, pace.seconds).With(pace.ease);
  }
  // The piece that starts last also arrives last, as all take equally long.
  co_await way;
  for (JigsawPiece* piece : Pieces) {
    Put(*piece, Keep::Local);
    ResetTRS(piece->object);
  }
}

void Jigsaw::TakeOut(JigsawPiece& piece, SceneObject* tray) {
  // This comes before Assign, which cuts the link to the slot that is to be opened.
  if (piece.ParentIcon) piece.ParentIcon->CanEnter = true;
  Assign(piece, nullptr);
  piece.Tray = tray;
  piece.object->SetParent(tray, Keep::World);
  piece.Raw->look = JigsawImage::Look::Loose;
}

void Jigsaw::OnPieceScaleComplete(JigsawPiece& piece) {
  piece.object->SetParent(DragTrans, Keep::World);
  piece.CanDrag = true;
}

void Jigsaw::Open() {
  for (int slot = 0; slot < Count(); ++slot) OpenSlot(slot);
}

// The slot must hold a piece, as ChildItem is used without a check; for Open, every slot must.
void Jigsaw::OpenSlot(int slot) { Slots[slot]->CanEnter = Slots[slot]->ChildItem->CanDrag = true; }

// --- A move ---

void Jigsaw::OnUpdate() {
  if (Hint == 0) return;
  // Worked out anew from the pieces and slots each time, so that no move has to switch a hint on
  // or off.
  const bool inHand = std::ranges::any_of(Pieces, &JigsawPiece::IsDraging);
  for (JigsawSlot* slot : Slots)
    slot->Hollow->hint = HintStays || inHand || !slot->ChildItem ? Hint : 0;
}

// ParentIcon stays as it is, so that Judge still knows which slot the piece came from.
void Jigsaw::Lift(JigsawPiece& piece) {
  piece.object->SetParent(DragTrans, Keep::World);
  piece.object->SetLocalRotation(kNoRotation);
  piece.object->SetLocalScale(1);
}

void Jigsaw::Judge(JigsawPiece& piece) {
  JigsawSlot* from = piece.ParentIcon;
  JigsawSlot* target = dynamic_cast<JigsawSlot*>(piece.Target());
  if (target && target->IsDown) return Refuse(piece);
  JigsawPiece* other = target && target != from ? target->ChildItem.Get() : nullptr;
  Drop drop{piece};
  // A piece from the tray has no slot to give in return.
  drop.landed = target && (from || !other);
  // The order matters: this empties the old slot and enters the piece in the new one. Assigning
  // the other piece to the old slot then finds the new slot taken by this one, and leaves that
  // link alone.
  if (drop.landed) Assign(piece, target);
  if (drop.landed && other) {
    drop.other = other;
    Assign(*other, from);
    drop.otherRight = !other->IsDraging() && Settle(*other);  // else when its own finger lets go
  }
  drop.right = Settle(piece);
  Dropped(drop);
}

// It gives its slot up, and lies in its tray again; without one, in the middle of the board.
void Jigsaw::Refuse(JigsawPiece& piece) {
  TakeOut(piece, piece.Tray ? piece.Tray : DragTrans);
  ResetTRS(piece.object);
  Dropped(Drop{piece});
}

void Jigsaw::Assign(JigsawPiece& piece, JigsawSlot* slot) {
  // While Show or Scatter deals the slots out one by one, the old slot may already hold its next
  // piece, and that link must stay.
  if (piece.ParentIcon && piece.ParentIcon->ChildItem == &piece)
    piece.ParentIcon->ChildItem = nullptr;
  piece.ParentIcon = slot;
  if (slot) slot->ChildItem = &piece;
}

void Jigsaw::Put(JigsawPiece& piece, Keep keep) {
  piece.object->SetParent(piece.ParentIcon->object, keep);
  // The flash has to lie above the piece that has just come in.
  piece.ParentIcon->Flash->object->MoveToLast();
  piece.Raw->color = piece.IsHome() ? kWhite : HideCol;
  piece.Raw->look = piece.IsHome() ? JigsawImage::Look::Home : JigsawImage::Look::Astray;
}

// Lays it where it now belongs, and tells whether that is its home.
bool Jigsaw::Settle(JigsawPiece& piece) {
  if (!piece.ParentIcon) {
    piece.GoBack();
    return false;
  }
  Put(piece, Keep::Local);
  ResetTRS(piece.object);
  if (!piece.IsHome()) return false;

  // Locked on both sides, the piece can't be dragged again and so is not counted twice.
  piece.CanDrag = piece.ParentIcon->CanEnter = false;
  piece.ParentIcon->object->MoveToFirst();  // below the knobs of those that lie astray
  ++home_;
  if (Glints) Glints->SetActive(IsWhole());
  EffectManager::S().PlayEffect("Puzzle_1", piece.object->Position(), SparkleScale);
  AudioManager::S().PlayAudioClip("Puzzle_1", Volume);
  // When a swap brings both pieces home, this is raised twice, first for the one that made room.
  // With 2 of 4 home before, listeners find PiecesHome at 3, then at 4.
  CameHome();
  return true;
}

void Jigsaw::ListAnswers(Answers& answers) const {
  for (const JigsawPiece* piece : Pieces) {
    // The list follows the rules of Judge: a slot that is down takes nothing, and a piece from the
    // tray may only go to an empty slot.
    if (!piece->CanDrag) continue;
    for (const JigsawSlot* slot : Slots) {
      if (slot->CanEnter && !slot->IsDown && (piece->ParentIcon || !slot->ChildItem))
        answers.Drag(piece->object, slot->object, slot->TheIndex == piece->PieceIndex);
    }
  }
}

}  // namespace nimbra
