/*
 * Sizes a plate to its word, shows and hides the two together, and lights letters while the word
 * is spelt. The unmarked word is kept in word_, since lighting puts a marked text into the label
 * and resetting must bring back the plain one. With a smaller word lying underneath, the plate
 * grows from that word's size and shrinks back to it; without one it grows from nothing and fades
 * away. Listeners learn of lit letters and of hiding through the two events.
 */
#include "nimbra/lesson/parts/WordAnim.h"

#include <cmath>
#include <numbers>

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Logger.h"

namespace nimbra {
namespace {

constexpr Color kGray{0.4f, 0.4f, 0.4f, 1};
constexpr float kSeconds = 0.5f;

// The room on the plate: around a word, and around a text of several lines.
constexpr int kSpareLetters = 3;
constexpr float kHeightFactor = 1.5f;
constexpr float kMargins = 40;
constexpr float kPerLine = 10;

}  // namespace

void WordAnim::Describe(Fields& fields) {
  fields("WordText", WordText)("WordBG", WordBG)("Group", Group)("Under", Optional(Under))("Leap",
                                                                                           Leap);
}

void WordAnim::SetText(const std::string& text) {
  WordText->SetText(word_ = text);
  const float letters = CharacterCount(text);
  if (letters == 0) return PrintWarnning("{0} was given an empty word", object->name);
  // Three letters give (3 + 3) / 3 = 2 times the text's width, six give 1.5: the room stays about
  // three letters wide. An empty word has returned above, as it would divide by zero, and leaves
  // the plate's size alone.
  const Vec2 factor((letters + kSpareLetters) / letters, kHeightFactor);
  WordBG->object->SetSize(WordText->ShownSize() * factor);
}

void WordAnim::SetText1(const std::string& text) {
  WordText->SetText(word_ = text);
  const float shrunk = WordText->ShownFontSize() / WordText->FontSize();
  // The preferred width is that of the full font size, so it is scaled by the shrinking: 800 at 30
  // of 40 points needs 600. A wrapped text takes no more than its label's width.
  const float width = std::min(WordText->object->Size().x, WordText->PreferredWidth() * shrunk);
  const float height = WordText->LineCount() * (WordText->LineHeight() + kPerLine);
  WordBG->object->SetSize(Vec2(width, height) + kMargins);
}

void WordAnim::SetAlpha(float a) {
  Tween::KillAll(Group);
  Group->alpha = a;
  // The word below appears only once the plate is wholly gone, so the two are not seen at once.
  if (Under) Under->SetEnabled(a == 0);
}

void WordAnim::ShowWord() {
  const bool isSeen = Group->alpha == 1;
  SetAlpha(1);
  SceneObject* plate = WordBG->object;
  // Taken once, before the first change of scale; later the plate may be caught half grown.
  if (!plateScale_) plateScale_ = plate->LocalScale();
  // A plate already in sight above a smaller word goes on from its present scale instead of
  // jumping back.
  if (!isSeen || !Under) plate->SetLocalScale(*plateScale_ * ShareUnder());
  Tween::Scale(plate, *plateScale_, kSeconds).With(Ease::InOutSine);
}

float WordAnim::ShareUnder() const {
  // A word of 40 points below one of 80 gives 0.5.
  return Under ? Under->ShownFontSize() / WordText->ShownFontSize() : 0;
}

void WordAnim::HideWord() {
  onHidden();
  if (Group->alpha == 0) return;  // a phrase without sounds has not been spelt
  SetAlpha(1);
  if (!Under) {
    Tween::Fade(Group, 0, kSeconds).With(Ease::Linear);
    return;
  }
  const Vec3 scale = plateScale_.value_or(Vec3(1)) * ShareUnder();
  Tween::Scale(WordBG->object, scale, kSeconds).Then(this, [this] { SetAlpha(0); });
}

void WordAnim::TweenWordColor() {
  WordText->color = kGray;
  Tween::Tint(WordText, kBlack, kSeconds).With(Ease::Linear);
}

void WordAnim::SetWordColor(int index, int length) {
  WordText->SetText(WithLitLetters(word_, index, length));
  Tween::KillAll(this, Tween::Property::Value);
  WordText->lift = {index, length};
  Tween::Value(this, 0, 1, kSeconds, [this](float share) {
    WordText->lift.height = Leap * std::sin(share * std::numbers::pi_v<float>);
  }).With(Ease::Linear);
  onLit(index, length);
}

void WordAnim::ResetWordColor() {
  // The darkening must end first, or it would go on to paint over the grey set below.
  Tween::KillAll(WordText);
  Tween::KillAll(this, Tween::Property::Value);
  WordText->lift = {};
  WordText->SetText(word_);
  WordText->color = kGray;
  onLit(CharacterCount(word_), 0);
}

}  // namespace nimbra
