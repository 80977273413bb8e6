/*
 * Switches a card between two states: ShowText() puts the word back on the full card, and
 * ShowImage() starts RevealPicture(), which shrinks the card while the word travels to its caption
 * place. Both stop reveal_ before they go on, so that an old animation can't work against the new
 * state. SetText() has to come first, since lit letters and the drawing's share are worked out
 * from its word. The bar is driven separately, by the length of a clip.
 */
#include "nimbra/modules/vocabulary/words/CardAnim.h"

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "engine/ui/layout/SizeFitter.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/modules/vocabulary/words/Sketch.h"

namespace nimbra {
namespace {

constexpr float kWordSize = 150;    // of the letters on the card
constexpr float kWidestWord = 740;  // a wider one is set smaller
constexpr float kCaptionSize = 88;  // of the letters below the picture
constexpr float kShrinkSeconds = 0.5f;
constexpr float kWordFadeSeconds = 0.5f;
constexpr float kBarFadeSeconds = 1;
constexpr float kDrawSeconds = 0.6f;
constexpr Color kMidGrey{0.5f, 0.5f, 0.5f, 1};

}  // namespace

void CardAnim::Describe(Fields& fields) {
  fields("CartoonImage", CartoonImage)("TextPostion", TextPostion)("BgMask", BgMask);
  fields("WordText", WordText)("ReadProgress", ReadProgress)("Drawing", Optional(Drawing));
}

void CardAnim::SetText(const std::string& word) {
  WordText->SetText(word_ = word);
  // Back to full size before measuring, as an earlier word may have left it smaller. A width of
  // 1000 then gives 150 * 740 / 1000 = 111.
  WordText->SetFontSize(kWordSize);
  const float width = WordText->PreferredWidth();
  if (width > kWidestWord) WordText->SetFontSize(kWordSize * kWidestWord / width);
}

void CardAnim::ShowText() {
  reveal_.Stop();
  CartoonImage->SetActive(false);
  WordText->color = kBlack;
  WordText->object->SetParent(BgMask);
  WordText->object->SetLocalPosition(Vec3(0));
  WordText->object->SetLocalScale(1);
  BgMask->SetLocalPosition(Vec3(0));
  BgMask->Get<Image>()->SetAlpha(1);
  FitCardToWord(true);

  SceneObject* bar = ReadProgress->object;
  const float width = BgMask->Size().x;
  Tween::KillAll(bar);
  ReadProgress->SetEnabled(false);
  bar->SetWidth(width);
  // With a width of 600 the bar reaches from -300 to 300.
  bar->SetLocalPosition({-width / 2, bar->LocalPosition().y, bar->LocalPosition().z});
}

void CardAnim::ShowImage() {
  ReadProgress->SetEnabled(false);
  if (Drawing) Drawing->GrowInto(*CartoonImage->FindBelow<WordPicture>()->object, kShrinkSeconds);
  // The fitter must be off while RevealPicture() sets the card's size, or the two would compete.
  // The word then leaves the card, but keeps its place on the screen.
  FitCardToWord(false);
  WordText->object->SetParent(TextPostion, Keep::World);
  reveal_.Stop();
  reveal_ = StartRoutine(RevealPicture());
}

Routine CardAnim::RevealPicture() {
  const Vec2 size = BgMask->Size();
  SceneObject* word = WordText->object;
  const Vec3 start = word->Position();
  // From size 150 the scale is 88 / 150, about 0.59; a word already smaller than 88 isn't
  // enlarged.
  const float captionScale = std::min(kCaptionSize / WordText->FontSize(), 1.0f);
  co_await Over(kShrinkSeconds, [&](float share) {
    BgMask->SetSize(size * (1 - share));
    word->SetLocalScale(Lerp(1.0f, captionScale, share));
    word->SetPosition(Lerp(start, TextPostion->Position(), share));
    BgMask->SetPosition(word->Position());
    // The card is invisible after a third of the way, before it has shrunk to nothing.
    BgMask->Get<Image>()->SetAlpha(std::max(1 - 3 * share, 0.0f));
  });

  CartoonImage->SetActive(true);
  if (Drawing) Drawing->Leave();
  co_await Over(kWordFadeSeconds, [this](float share) { WordText->color = kMidGrey * share; });
  WordText->color = kBlack;
}

void CardAnim::FitCardToWord(bool fit) {
  BgMask->Get<SizeFitter>()->SetEnabled(fit);
  BgMask->RequestLayout();
}

void CardAnim::ShowProgress() {
  ReadProgress->SetEnabled(true);
  ReadProgress->color = kWhite.WithAlpha(0);
  Tween::Fade(ReadProgress, 1, kBarFadeSeconds).With(Ease::Linear);
}

void CardAnim::TweenProgress(float clipLength) {
  SceneObject* bar = ReadProgress->object;
  SetProgressZero();
  ReadProgress->SetEnabled(true);
  Tween::Resize(bar, {BgMask->Size().x, bar->Size().y}, clipLength).With(Ease::Linear);
  if (Drawing) Drawing->DrawUpTo(1, clipLength);  // what no letters have drawn
}

void CardAnim::SetProgressZero() {
  Dissolve(ReadProgress->object);
  // Stopped before the width is set, or a running tween would overwrite the zero. A fade goes on.
  Tween::KillAll(ReadProgress->object, Tween::Property::Size);
  ReadProgress->object->SetWidth(0);
}

void CardAnim::SetWordColor(int index, int length) {
  WordText->SetText(WithLitLetters(word_, index, length));
  if (!Drawing) return;
  // In a word of 4 letters, index 0 with length 2 gives 2 / 4 = 0.5. A length of 0 counts as one
  // letter.
  const float share = float(index + std::max(length, 1)) / CharacterCount(word_);
  Drawing->DrawUpTo(share, kDrawSeconds);
}

void CardAnim::ResetWordColor() {
  Dissolve(WordText->object);
  WordText->SetText(word_);
}

}  // namespace nimbra
