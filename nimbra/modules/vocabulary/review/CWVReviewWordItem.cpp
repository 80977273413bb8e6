#include "nimbra/modules/vocabulary/review/CWVReviewWordItem.h"

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/parts/WordPicture.h"

namespace nimbra {

void CWVReviewWordItem::Describe(Fields& fields) {
  fields("UpText", UpText)("DownText", DownText)("cardTexture", cardTexture)("bgScale", bgScale);
  fields("Tab", Tab)("Said", Said)("SaidText", SaidText)("Star", Star)("Frame", Frame);
}

void CWVReviewWordItem::Init(const Lecture::Word& word, const std::string& text, int column,
                             bool isUp) {
  bgScale->SetLocalScale(0);
  word_ = &word;
  Move(false);
  for (Text* label : {&*UpText, &*DownText, &*SaidText}) label->SetText(text);
  turnScaleTextRect = (isUp ? UpText : DownText)->object->Parent();
  bgScale->SetPivot({0.3f + 0.2f * column, isUp ? 0 : 1});  // it grows towards the others
}

void CWVReviewWordItem::BGScale(bool isToBig) {
  if (isToBig) {
    Tween::Scale(bgScale, 1, 0.5f).With(Ease::OutElastic);
  } else {
    bgScale->SetLocalScale(1);
    Tween::Scale(turnScaleTextRect, 0.0f, 0.25f).With(Ease::OutElastic);
    ShowWord();
  }
}

void CWVReviewWordItem::ShowWord() { Said->SetActive(true); }

// It may be picked again while it still settles.
void CWVReviewWordItem::SetPicked(float share) {
  Tween::KillAll(turnScaleTextRect);
  bgScale->SetLocalScale(1 + 0.25f * share);
  turnScaleTextRect->SetLocalScale(share);
}

void CWVReviewWordItem::MakeRoom(bool makes) {
  Tween::Scale(object, makes ? 0.84f : 1.0f, 0.3f).With(Ease::InOutSine);
  Tween::Scale(Tab, makes ? 0.0f : 1.0f, 0.3f).With(Ease::InOutSine);
}

void CWVReviewWordItem::Move(bool moves) {
  Frame->SetActive(moves);
  if (!moves) return cardTexture->ShowStill(*word_);
  Said->SetActive(false);
  cardTexture->Show(*word_);
  cardTexture->Loop();
}

void CWVReviewWordItem::Win() { Star->SetActive(true); }

void CWVReviewWordItem::GC() { cardTexture->Clear(); }

}  // namespace nimbra
