/*
 * Shows one word on a tile sized to its text, flies the tile to a place among its siblings, and
 * swells or resets it as the slot that is next.
 */
#include "nimbra/games/sentence/FillWord.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/effects/EffectManager.h"

namespace nimbra {
namespace {

constexpr float kPadding = 120;
constexpr float kHighlighted = 1.05f;

}  // namespace

void FillWord::Describe(Fields& fields) {
  Drag_LV::Describe(fields);
  fields("wordText", wordText)("colorBG", Optional(colorBG))("DownBg", DownBg)("Leader", Leader);
}

void FillWord::SetContent(const std::string& word, float minWi, std::shared_ptr<Sprite> sprite) {
  if (colorBG) colorBG->sprite = std::move(sprite);
  ContentWord = word;
  CanDrag = false;
  wordText->SetText(word);
  // With a minimum of 500, a word 430 wide gives a tile of 620, and a word 600 wide gives 720.
  object->SetWidth(std::max(minWi, wordText->PreferredWidth()) + kPadding);
}

Routine FillWord::MoveTo(Vec3 pos, float time, float scale) {
  object->MoveToLast();
  Tween::Scale(object, scale, time).With(Ease::Linear);
  // `pos` is local, so the tile must already have the parent it flies in. The scaling isn't
  // awaited, but takes the same time.
  co_await Tween::MoveLocal(object, pos, time).With(Ease::Linear);
  EffectManager::S().PlayEffect("Puzzle_1", object->Position(), 0.7f);
}

void FillWord::Highlight(bool turnBig, float itemScale) {
  DownBg->SetActive(turnBig);
  if (turnBig) {
    Tween::Scale(object, itemScale * kHighlighted, 0.2f).With(Ease::OutElastic);
  } else {
    // A swell that still ran would overwrite the scale set below.
    Tween::KillAll(object, Tween::Property::Scale);
    object->SetLocalScale(itemScale);
  }
}

}  // namespace nimbra
