/*
 * Turns the word's signals into hops: HopTo() and GoHome() store where to go, and Hop() notes the
 * place, scale and time of the start. OnLateUpdate() does the moving and asks Goal() again in each
 * frame, so a hop may begin in the middle of another one. After landing at a letter it keeps
 * following its goal; only back at home does it set start_ to -1 and rest.
 */
#include "nimbra/modules/vocabulary/words/LetterPointer.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/parts/WordAnim.h"

namespace nimbra {
namespace {

constexpr float kHopSeconds = 0.3f;
constexpr float kArc = 0.12f;  // the height of a hop, for its width
constexpr float kLeastArc = 16;

constexpr float kHeight = 200;  // the friend's, who stands with its head right under the letters

// Of the letters' size.
constexpr float kBelow = 0.97f;   // the line's top
constexpr float kBehind = 0.45f;  // the word

}  // namespace

void LetterPointer::Describe(Fields& fields) { fields("Word", Word)("Scale", Scale); }

void LetterPointer::OnCreate() {
  home_ = object->AnchoredPosition();
  homeScale_ = object->LocalScale().x;
  Word->onLit.Add(this, [this](int letter, int length) { HopTo(letter, length); });
  Word->onHidden.Add(this, [this] { GoHome(); });
}

void LetterPointer::HopTo(int letter, int length) {
  letter_ = letter;
  length_ = length;
  away_ = true;
  object->Get<SkeletonView>()->Play("point", true);
  Hop();
}

void LetterPointer::GoHome() {
  // A plate that hides before any letter was lit causes no cheer and no hop.
  if (!std::exchange(away_, false)) return;
  object->Get<SkeletonView>()->PlayThenLoop("cheer", "idle");
  Hop();
}

void LetterPointer::Hop() {
  from_ = object->LocalPosition();
  fromScale_ = object->LocalScale().x;
  start_ = Now().time;
}

// The word may still grow, and the screen turn.
Vec3 LetterPointer::Goal() const {
  // The difference between both kinds of coordinates turns the anchored home into a local
  // position, even if the anchor has moved since.
  const Vec2 anchor = Vec2(object->LocalPosition()) - object->AnchoredPosition();
  if (!away_) return {anchor + home_, 0};
  const Text& text = *Word->WordText;
  const float size = text.ShownFontSize();
  // The middle of the group: cursors at 100 and 180 give 140. With length 0 both are the same, and
  // the place is moved on behind the text.
  Vec2 place = (text.CursorPosition(letter_) + text.CursorPosition(letter_ + length_)) / 2.0f;
  if (length_ == 0) place.x += kBehind * size;
  place.y -= kBelow * size + kHeight;
  return object->Parent()->ToLocal(text.object->ToWorld({place, 0}));
}

void LetterPointer::OnLateUpdate() {
  if (start_ < 0) return;
  const float share = std::min<float>((Now().time - start_) / kHopSeconds, 1);
  const Vec3 goal = Goal();
  const float arc = kLeastArc + kArc * std::abs(goal.x - from_.x);
  Vec3 place = Lerp(from_, goal, share);
  // Zero at both ends and the full arc halfway. A hop 200 wide rises 16 + 0.12 * 200 = 40.
  place.y += 4 * arc * share * (1 - share);
  object->SetLocalPosition(place);
  object->SetLocalScale(Lerp(fromScale_, away_ ? Scale : homeScale_, share));
  if (share == 1 && !away_) start_ = -1;
}

}  // namespace nimbra
