/*
 * Switches a card between its back and its face, and keeps no flag for being done: the finish
 * mark's active state is the record. While it shows, clicks are dropped and marking again does
 * nothing; Init hides it and turns the card face down.
 */
#include "nimbra/modules/vocabulary/session/VocabTeachingCard.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/parts/WordAnim.h"

namespace nimbra {

void VocabTeachingCard::Describe(Fields& fields) {
  fields("WordText", WordText)("CardRawImage", CardRawImage)("CardBG", CardBG);
  fields("LogoGO", LogoGO)("WordAnim", WordAnim)("FinishMark", FinishMark);
}

void VocabTeachingCard::Init(int index, Callback<int> clickAction, Callback<bool> dragAction) {
  index_ = index;
  clickAction_ = std::move(clickAction);
  DragAction = std::move(dragAction);
  ShowFace(false);
  FinishMark->SetActive(false);
}

void VocabTeachingCard::TurnOver(std::shared_ptr<Texture> texture) {
  CardRawImage->texture = std::move(texture);
  // Comes after the texture is set, so that the face does not come up with an earlier picture.
  ShowFace(true);
}

void VocabTeachingCard::ShowFace(bool face) {
  LogoGO->SetActive(!face);
  CardBG->SetEnabled(!face);
  WordText->SetEnabled(face);
  CardRawImage->SetEnabled(face);
  CardRawImage->object->SetActive(face);  // with its frame
}

void VocabTeachingCard::SetFinishMask() {
  if (IsFinished()) return;
  FinishMark->SetActive(true);
  // The mark grows from nothing to its own size in half a second.
  Tween::Scale(FinishMark, 0.0f, 0.5f).From();
}

void VocabTeachingCard::OnPointerClick(PointerEvent&) {
  if (!IsFinished()) clickAction_(index_);
}

}  // namespace nimbra
