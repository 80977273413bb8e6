/*
 * Deals the words of a line into boxes and judges where the child drops them. `ShowSentence` picks
 * the pieces and gives each a box, and `WordMoving` sends them off when `houzi` calls back. A
 * release goes through `PointExit`, which settles or refuses the piece, raises `Dropped`, and
 * raises `ResectStart` once `MovingText` is empty. That list holds the dealt pieces not yet
 * placed, and `ColorIndex` is the number of a piece's box.
 */
#include "nimbra/games/sentence/WordDeal.h"

#include "engine/core/Fields.h"
#include "engine/core/InTurn.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/games/sentence/AnimalDeeal.h"
#include "nimbra/games/sentence/CreatWord.h"

namespace nimbra {
namespace {

constexpr float kFitDistance = 80;

}  // namespace

void WordDeal::Describe(Fields& fields) {
  fields("CreatW", CreatW)("houzi", houzi)("ParentText", ParentText);
  fields("WordMoveTime", motion_.UseTime)("wordMoveSpeed", motion_.Speed);
  fields("WordScal", motion_.Scal)("WordScalSpeed", motion_.WordScalSpeed);
  fields("MovingColor", MovingColor)("BGImage", Optional(BGImage))("TargetTran",
                                                                   Optional(TargetTran));
  fields("ColorSpeed", ColorSpeed)("WordDownSpeed", WordDownSpeed);
}

void WordDeal::ShowSentence(const std::string& sentence) {
  if (BGImage) BGImage->object->SetLocalScale(0);
  // The shuffle comes before the cut, so with nine words and six boxes a random six are dealt.
  MovingText = AtMost(ParentText.size(), Shuffle(CreatW->ShowSentence(sentence)));
  const std::vector<int> boxes = Shuffle(Indexes(ParentText.size()));
  for (size_t i = 0; i < MovingText.size(); ++i) DealAroundWord(*MovingText[i], boxes[i]);
  houzi->Move({this, [this] { WordMoving(); }});
}

void WordDeal::DealAroundWord(AroundWord& piece, int box) {
  // A box of 300 by 200 and a word of 180 by 80 leave a room of 120 by 120, so the three points
  // lie at (-60, 40), (60, 40) and (0, -40) from the box's middle. Dividing by the panel's scale
  // turns the board's coordinates into the panel's: at scale 0.5, x 100 becomes 200.
  Vec2 room = ParentText[box]->Size() - piece.ThisT->PreferredSize();
  if (room.x <= 0 || room.y <= 0) Print("字体出现太大情况");
  // A word too large for its box in one direction gets no offset in that direction.
  room = glm::max(room, Vec2(0));
  const Vec3 middle = ParentText[box]->LocalPosition();
  const float scale = CreatW->object->LocalScale().x;
  piece.ColorIndex = box;
  piece.PointS = {(middle + Vec3(-room.x / 2, room.y / 3, 0)) / scale,
                  (middle + Vec3(room.x / 2, room.y / 3, 0)) / scale,
                  (middle + Vec3(0, -room.y / 3, 0)) / scale};
  piece.Pressed.Add(this, [this] { Pressed(); });
  piece.Released.Add(this, [this, &piece] { PointExit(piece); });
}

void WordDeal::WordMoving() {
  for (AroundWord* piece : MovingText) {
    // All look equally large in their boxes, but for those that would outgrow them as they pulse.
    // A hand lifts each at full size: there's room for its letters then.
    AroundWord::Motion motion = motion_;
    // `motion` is a copy for this piece, so the factors don't pile up. A word 200 wide that pulses
    // up to 1.2 needs 240; in a box of 180 its pulse is multiplied by 0.75.
    const float box = ParentText[piece->ColorIndex]->Size().x;
    const float widest = piece->ThisT->PreferredWidth() * std::max(motion.Scal.x, motion.Scal.y);
    motion.Scal *= std::min(box / widest, 1.0f) / CreatW->ShownScale();
    motion.HeldScal /= CreatW->ShownScale();
    piece->MoveToImageF(motion);
  }
}

const AroundWord* WordDeal::LeadWord() const {
  if (MovingText.empty()) return nullptr;
  // With fewer pieces than boxes the lowest number need not be 0.
  return std::ranges::min(MovingText, {}, [](const auto& piece) { return piece->ColorIndex; });
}

bool WordDeal::GetResult(Vec3 piece, Vec3 slot) {
  return glm::distance(piece, slot) <= kFitDistance;
}

// Of what is still to be placed; it is one of them.
Refs<AroundWord> WordDeal::EqualTo(const AroundWord& piece) const {
  // While the piece is in `MovingText` the result holds at least the piece itself, which
  // `PointExit` needs to take the nearest.
  Refs<AroundWord> equal = MovingText;
  std::erase_if(equal, [&](const AroundWord* one) {
    return one->ThisT->GetText() != piece.ThisT->GetText();
  });
  return equal;
}

// Equal words change places.
void WordDeal::PointExit(AroundWord& piece) {
  // With two pieces "the", one may be dropped on the slot meant for the other. The nearest slot of
  // an equal word counts, and the two exchange targets, so the other piece can still go to the
  // slot that is left. If the nearest slot is the piece's own, the swap changes nothing.
  const Vec3 place = piece.object->LocalPosition();
  const Refs<AroundWord> equal = EqualTo(piece);
  AroundWord& owner = **std::ranges::min_element(equal, {}, [&](const auto& one) {
    return glm::distance(place, one->ResoultTarget->LocalPosition());
  });
  const bool right = GetResult(place, owner.ResoultTarget->LocalPosition());
  if (right) {
    std::swap(piece.ResoultTarget, owner.ResoultTarget);
    piece.Settle();
    std::erase(MovingText, &piece);
  } else {
    piece.Refuse();
  }
  // The piece has left the list by now, and `Dropped` comes before `ResectStart`, so listeners
  // hear of the last drop before they hear that the sentence is whole.
  Dropped(piece, right);
  if (MovingText.empty()) ResectStart();
}

void WordDeal::ListAnswers(Answers& answers) const {
  for (const AroundWord* piece : MovingText) {
    if (!piece->CanDrag || piece->IsFlying()) continue;
    for (const AroundWord* owner : EqualTo(*piece))
      answers.Drag(piece->object, owner->ResoultTarget);
    // The box after its own serves as the example of a wrong drop.
    answers.Drag(piece->object, InTurn(ParentText, piece->ColorIndex + 1), false);
  }
}

void WordDeal::SetColor(Text& text, int index) const {
  // An index outside the list leaves the text's colour as it is.
  if (index >= 0 && index < std::ssize(MovingColor)) text.color = MovingColor[index];
}

Routine WordDeal::EndWordMove() {
  co_await Tween::Fade(BGImage, 0, 1 / ColorSpeed).With(Ease::Linear);
  if (!TargetTran) co_return;
  const Vec3 target = TargetTran->Position();
  // The event goes out before the glide, and not at all if the line is within 2 of its target. The
  // default speed of 5 makes the glide last 0.2 seconds.
  if (glm::distance(CreatW->object->Position(), target) > 2) ResectStart();
  co_await Tween::Move(CreatW->object, target, 1 / WordDownSpeed).With(Ease::Linear);
}

}  // namespace nimbra
