/*
 * Switches a word's part between two looks, loose and placed, through Dress; Settle also puts it
 * on its slot and locks it, while Reset leaves place and CanDrag to the caller.
 */
#include "nimbra/games/letters/PhonicsDragItem.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/parts/PhonicsText.h"

namespace nimbra {
namespace {

constexpr float kLooseScale = 1.2f;
constexpr float kEmptySlot = 0.25f;  // how strong its colour is

}  // namespace

void PhonicsDragItem::Describe(Fields& fields) {
  TouchItem::Describe(fields);
  fields("Index", Index)("TargetRect", TargetRect);
  fields("DefaultSize", DefaultSize)("TurnSize", TurnSize);
}

void PhonicsDragItem::OnPressed(PointerEvent&) {
  // A scatter or shake still running would go on moving the part under the finger.
  Tween::KillAll(object);
  object->SetLocalRotation(kNoRotation);
}

void PhonicsDragItem::Reset() { Dress(true); }

void PhonicsDragItem::Settle() {
  Dress(false);
  Tween::KillAll(object);
  object->SetLocalRotation(kNoRotation);
  object->SetPosition(TargetRect->Position());
  object->MoveToFirst();  // a loose part may lie on its slot
  CanDrag = false;
}

float PhonicsDragItem::WayToSlot(const PhonicsDragItem& owner) const {
  return glm::distance(object->Position(), owner.TargetRect->Position());
}

void PhonicsDragItem::Dress(bool loose) {
  const Ref label = object->Get<PhonicsText>();
  label->image->SetEnabled(loose);
  Color& slot = TargetRect->Get<Image>()->color;
  // Remembered once, before the first blend; a later call would read a colour that is already
  // paled.
  if (!full_) full_ = slot;
  // Loose, the slot is three quarters white and one quarter its own colour.
  slot = Lerp(kWhite, *full_, loose ? kEmptySlot : 1);
  label->text->color = loose ? kBlack : kWhite;
  label->text->SetFontSize(loose ? DefaultSize : TurnSize);
  object->SetLocalScale(loose ? kLooseScale : 1);
}

}  // namespace nimbra
