/*
 * Shows one monster's part in a round: a sign that turns to reveal a picture, a word at its feet
 * and the verdict on a tap. The game calls Init, Uncover and PopLabel in that order, then
 * ShowResult if this one is tapped, and Cover before the next Init. PopLabel sets CanClick, while
 * ShowResult and Init clear it. Rejoice is a shorter way through the same steps for the end of the
 * game.
 */
#include "nimbra/games/monsters/WhoIsTrue_Click.h"

#include <numbers>

#include "engine/core/Fields.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/props/PointingHand.h"
#include "nimbra/props/ShowAnew.h"
#include "nimbra/props/ShowSoftly.h"

namespace nimbra {
namespace {

constexpr float kTurnSeconds = 0.4f;
constexpr float kEdge = 0.05f;  // what is seen of a sign from above
constexpr float kPopSeconds = 0.3f;
constexpr float kMistakeSeconds = 0.9f;  // for which it is seen

// With that colour where it differs from the other.
std::string Marked(const std::string& word, const std::string& other, std::string_view color) {
  // The part that differs lies between the common start and the common end. For "cat" against
  // "cyt", from is 1 and end is 2, so the "a" is coloured.
  const size_t from = std::ranges::mismatch(word, other).in1 - word.begin();
  size_t end = word.size();
  // The end may not run into the start in either word. "letter" against "leter" has from at 3 and
  // stops with end at 4, which marks one "t"; without the bound on i that "t" would be matched
  // twice and nothing marked.
  for (size_t i = other.size(); end > from && i > from && word[end - 1] == other[i - 1]; --i) --end;
  return Format("{0}<color=#{1}>{2}</color>{3}", word.substr(0, from), color,
                word.substr(from, end - from), word.substr(end));
}

}  // namespace

void WhoIsTrue_Click::Describe(Fields& fields) {
  JustClickBase::Describe(fields);
  fields("MonsterSpine", MonsterSpine)("HandSpine", HandSpine)("TheWord", TheWord)("Card", Card);
  fields("Sign", Sign)("Back", Back)("MaskRect", _maskRect)("HideGo", _hideGo)("Results", Results);
  fields("Verdicts", Verdicts)("EffectXin", EffectXin)("TextStartPos", TextStartPos);
}

void WhoIsTrue_Click::Init(int picturedWord, const std::string& label, bool isRight) {
  CanClick = false;
  IsRight = isRight;
  pictured_ = LessonContent().GetLessonWordName(picturedWord);
  // Closed, which is where the next TurnSign starts from. White undoes the tint of a wrong tap;
  // the verdicts are hidden by Cover, not here.
  _maskRect->SetSize({0, 0});
  Card->SetColor(kWhite);
  Card->ShowStill(picturedWord);
  Card->object->SetActive(false);
  TheWord->SetText(label);
  TheWord->object->SetActive(false);
  ShowPanel(false);
}

// The sign at its feet, which is away while it would be empty.
void WhoIsTrue_Click::ShowPanel(bool show) { ShowSoftly(*TheWord->object->Parent(), show); }

// The picture opens on the back of the sign while that turns towards the child, and closes with it.
// It turns about its lower edge, where the hands hold it.
Routine WhoIsTrue_Click::TurnSign(Vec2 opening) {
  const Vec2 from = _maskRect->Size();
  const float whole = Card->object->Size().x;
  co_await Over(kTurnSeconds, [&](float share) {
    _maskRect->SetSize(Lerp(from, opening, share));
    // Follows the width of the opening, so the same steps serve both ways: 0 is the cover, 1 the
    // whole picture. The height goes from 1 down to kEdge at 0.5 and back to 1, and the sides are
    // swapped there, where the sign is thinnest.
    const float turned = _maskRect->Size().x / whole;  // half way the child sees its edge
    const float height = std::abs(std::cos(turned * std::numbers::pi_v<float>));
    Sign->SetLocalScale({1, std::max(height, kEdge), 1});
    Back->SetActive(turned > 0.5f);
    Card->object->SetActive(turned > 0.5f);
  });
}

Routine WhoIsTrue_Click::Uncover() {
  MonsterSpine->Play("Idle", true);
  co_await TurnSign(Card->object->Size());
  _hideGo->SetActive(false);
}

Routine WhoIsTrue_Click::PopLabel() {
  SceneObject* label = TheWord->object;
  ShowPanel(true);
  label->SetActive(true);
  // The start is placed elsewhere in the scene, while MoveLocal counts from the label's parent.
  const Vec3 start = label->Parent()->ToLocal(TextStartPos->Position());
  Tween::MoveLocal(label, start, kPopSeconds).From().With(Ease::OutElastic);
  co_await Tween::Scale(label, 0.2f, kPopSeconds).From().With(Ease::OutElastic);
  // Last, so that no tap comes while the label is still moving. Both tweens take kPopSeconds, so
  // waiting for one is enough.
  CanClick = true;
}

Routine WhoIsTrue_Click::Cover() {
  // The reverse of Uncover: this comes back before the sign turns, and there it goes after the
  // turn.
  _hideGo->SetActive(true);
  co_await TurnSign({0, 0});
  ShowPanel(false);
  for (SceneObject* result : Results) result->SetActive(false);
  TheWord->object->SetActive(false);
}

void WhoIsTrue_Click::ShowResult(Color errorColor) {
  CanClick = false;
  TheWord->object->SetActive(false);
  // Reads the word from the label that was just hidden; hiding it leaves its text.
  ShowWordAgain();
  MonsterSpine->PlayThenLoop(IsRight ? "zhenfankui" : "fufankui", "Idle");
  if (!IsRight) return Card->SetColor(errorColor);

  HandSpine->StopLead();
  ShowAnew(*EffectXin);
  EffectManager::S().PlayEffect("Puzzle_1", Card->object->Position(), 1);
}

// A mistake that was found is shown, and then put right.
void WhoIsTrue_Click::ShowWordAgain() {
  const int result = IsRight ? 0 : 1;
  const std::string& label = TheWord->GetText();
  Results[result]->SetActive(true);
  Text* verdict = Verdicts[result];
  verdict->SetText(label);
  const auto mark = Results[result]->Find("Mark");
  // True for the right monster of the misspelling game, say "cyt" under a picture of a cat. In the
  // other game the right label is the picture's word or reads like it, so the mark shows at once.
  const bool mistaken = IsRight && label != pictured_ && !ReadAlike(label, pictured_);
  mark->SetActive(!mistaken);
  if (!mistaken) return;

  verdict->SetText(Marked(label, pictured_, "f0506e"));
  // The corrected text is made now and kept by the callback, because pictured_ changes with the
  // next Init.
  Delay(kMistakeSeconds, [verdict, mark, right = Marked(pictured_, label, "1fa653")] {
    verdict->SetText(right);
    mark->SetActive(true);
    Tween::Scale(verdict->object, 0.7f, kPopSeconds).From().With(Ease::OutBack);
  });
}

Routine WhoIsTrue_Click::Rejoice(int word, std::string label) {
  // Not right and never made tappable, since PopLabel is left out and the word simply appears.
  Init(word, label, false);
  MonsterSpine->Play("happy", true);
  co_await TurnSign(Card->object->Size());
  _hideGo->SetActive(false);
  TheWord->object->SetActive(true);
  ShowPanel(true);
}

}  // namespace nimbra
