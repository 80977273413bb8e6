/*
 * Fits a card around one picture of fixed height, with room below for a word if there is one. Show
 * stores the picture's size in picture_, and LeavePaper shrinks the card to it, so LeavePaper
 * needs a Show that returned true before it.
 */
#include "nimbra/lesson/show/LearntCard.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"

namespace nimbra {
namespace {

constexpr float kPictureHeight = 210, kWordHeight = 52;
constexpr float kRim = 16;

}  // namespace

void LearntCard::Describe(Fields& fields) {
  fields("Paper", Paper)("Picture", Picture)("Frame", Frame)("Word", Word);
}

bool LearntCard::Show(const Learnt& learnt) {
  const auto picture = DownloadManager::S().GetDownloadedImage(learnt.picture);
  // Nothing on the card has changed yet when this gives up.
  if (picture->Size() == glm::ivec2(1)) return false;  // as which a broken one comes

  // A picture of 400 x 300 becomes 280 x 210, and the card 312 x 294 with a word or 312 x 242
  // without.
  picture_ = {kPictureHeight * picture->Width() / picture->Height(), kPictureHeight};
  const float below = learnt.word.empty() ? kRim : kRim + kWordHeight;
  object->SetSize(picture_ + Vec2(2 * kRim, kRim + below));
  Picture->object->SetOffsets({kRim, below}, Vec2(-kRim));
  Picture->texture = picture;
  Word->SetText(learnt.word);
  return true;
}

void LearntCard::LeavePaper() {
  Paper->SetEnabled(false);
  Frame->SetActive(false);
  Word->object->SetActive(false);
  object->SetSize(picture_);
  Picture->object->SetOffsets(Vec2(0), Vec2(0));
}

}  // namespace nimbra
