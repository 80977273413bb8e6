/*
 * Adds a count-down of dots and a pointing hand to the subtitle line. SetText_Cover and
 * SetText_Content set the small text below and go on to SetText, which lays out the label, picks
 * the fill colour and may start CountDown. The first progress from UpdateSubtitle ends the
 * count-down, and the hand then follows the position that the base class keeps. Unless SetShowDots
 * has switched them on, neither dots nor hand appear.
 */
#include "nimbra/lesson/book/UISubtitleWithHand.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/io/Format.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"

namespace nimbra {
namespace {

constexpr float kShareBesideDots = 0.82f;  // of its width: a longer first row leaves them no room

}  // namespace

void UISubtitleWithHand::Describe(Fields& fields) {
  UISubtitle::Describe(fields);
  fields("CDDots", CDDots)("DotsRoot", DotsRoot)("HandTrans", HandTrans)("DownText", DownText);
}

void UISubtitleWithHand::SetShowDots(bool show) {
  ShowDots = show;
  if (show) return;
  EndCountDown();
  HandTrans->SetActive(false);
}

void UISubtitleWithHand::SetText(const std::string& text, E_Sub_CDMode cdMode) {
  const bool countsDown = ShowDots && cdMode != E_Sub_CDMode::None;
  const float width = DotsRoot->Parent()->Size().x, besideDots = kShareBesideDots * width;
  LineText->object->SetWidth(width);
  UISubtitle::SetText(text, cdMode);
  // Only a layout at full width shows how long the first row is, so this comes after it. With a
  // width of 1000, a first letter left of -410 means a row longer than 820, and the label shrinks
  // to that.
  if (countsDown && GetCharPos(0).x < -besideDots / 2) LineText->object->SetWidth(besideDots);
  EndCountDown();
  HandTrans->SetActive(false);
  // A line shown at 45 in a label of size 60 gives a hand at 0.75 of its size.
  HandTrans->SetLocalScale(LineText->ShownFontSize() / LineText->FontSize());
  if (cdMode == E_Sub_CDMode::None) return;

  const bool isBlue = cdMode == E_Sub_CDMode::Blue;
  // The mode named Red fills with yellow.
  _fillColor = isBlue ? COLOR_CONST_STRING::Blue : COLOR_CONST_STRING::Yellow;
  if (countsDown)
    countDown_ = StartRoutine(CountDown(isBlue ? COLOR_CONST::Blue : COLOR_CONST::Yellow));
}

void UISubtitleWithHand::SetText_Cover(const std::string& text, int bookIndex,
                                       E_Sub_CDMode cdMode) {
  const std::string author = LessonContent().GetBookAuthor(bookIndex);
  const std::string illustrator = LessonContent().GetBookIllustrator(bookIndex);
  std::string credits = author.empty() ? "" : Format("Author: {0}", author);
  if (!illustrator.empty()) credits = Format("{0}    Illustrator: {1}", credits, illustrator);
  PlaceDownText(credits, COLOR_CONST::ReadingConver, 0.24f);
  SetText(text, cdMode);
}

void UISubtitleWithHand::SetText_Content(const std::string& text, E_Sub_CDMode cdMode) {
  // The label is shared with the cover, whose credits must go.
  PlaceDownText("", COLOR_CONST::ReadingPage, 0.115f);
  SetText(text, cdMode);
}

void UISubtitleWithHand::PlaceDownText(const std::string& text, Color color, float height) {
  DownText->SetText(text);
  DownText->color = color;
  DownText->object->SetAnchors({0.5f, height}, {0.5f, height});
}

// One second in grey, then one for each dot: three dots take 4 seconds.
Routine UISubtitleWithHand::CountDown(Color lit) {
  const Vec2 size = DotsRoot->Size();
  DotsRoot->SetLocalPosition(GetCharPos(0) + Vec3(-size.x, size.y / 2, 0) - GetLineHeight() / 2.0f);
  DotsRoot->SetActive(true);
  for (Image* dot : CDDots) dot->color = COLOR_CONST::Grey;
  co_await Seconds(1);

  for (Image* dot : CDDots) {
    HandTrans->SetActive(true);
    HandTrans->SetPosition(dot->object->ToWorld({-1.2f * dot->object->Size().x, 0, 0}));
    dot->color = lit;
    co_await Seconds(1);
  }
  DotsRoot->SetActive(false);
  PointAt(GetCharPos(0));
}

// The hand stays as it is; callers hide it or place it anew.
void UISubtitleWithHand::EndCountDown() {
  countDown_.Stop();
  DotsRoot->SetActive(false);
}

void UISubtitleWithHand::UpdateSubtitle(float percent, bool readTurnColor) {
  // The base must go first: it sets _updated and _strIndex, which are read below.
  UISubtitle::UpdateSubtitle(percent, readTurnColor);
  if (!ShowDots || !_updated) return;
  EndCountDown();  // a reading that begins early must not lose its hand to the dots
  percent >= 0.99f ? HandTrans->SetActive(false) : PointAt(GetCharPos(_strIndex));
}

void UISubtitleWithHand::PointAt(Vec3 character) {
  const Vec3 offset{-0.125f * HandTrans->Size().x, 0, 0};
  HandTrans->SetLocalPosition(character - GetLineHeight() / 2.0f + offset);
  HandTrans->SetActive(true);
}

Vec3 UISubtitleWithHand::GetCharPos(int i) const { return {LineText->CursorPosition(i), 0}; }

Vec3 UISubtitleWithHand::GetLineHeight() const { return {0, LineText->LineHeight(), 0}; }

}  // namespace nimbra
