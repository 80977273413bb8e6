/*
 * Scales and places a list of items inside its own object, on one line or on several. One line
 * shrinks from scale 1.5 until it fits, and if that makes the items too small they go on two rows;
 * the way with several lines keeps 1.5 and breaks the line instead. Each way measures with WidthOf
 * and finishes in Place, which works from the object's middle.
 */
#include "nimbra/playground/games/beach/FillLayOut.h"

#include "engine/core/Fields.h"

namespace nimbra {
namespace {

constexpr int kTenths = 15;         // the scale that is tried first
constexpr int kReadableTenths = 9;  // anything smaller gets a second row
constexpr int kTwoRowsTenths = 12;  // at most
constexpr float kRowPitch = 1.5f;   // in heights of an item

}  // namespace

void FillLayOut::Describe(Fields& fields) {
  fields("LeftSpace", LeftSpace)("RightSpace", RightSpace);
  fields("UpSpace", UpSpace)("ItemSpace", ItemSpace);
  fields.Choice("Alignment", Alignment, {"UpperLeft", "UpperCenter", "MiddleLeft", "MiddleCenter"});
  fields.Choice("ControlLine", ControlLine, {"OneLine", "TwoLine", "Auto"});
}

void FillLayOut::RelayOut(const std::vector<SceneObject*>& items) const {
  if (items.empty()) return;
  if (ControlLine == LineControl::OneLine) OnOneLine(items);
  if (ControlLine == LineControl::TwoLine) OnSeveralLines(items);
}

void FillLayOut::OnOneLine(Line items) const {
  // Counting in whole tenths avoids the rounding drift of subtracting 0.1 again and again. The
  // search stops at 0.1 even if the items still don't fit.
  int tenths = kTenths;
  while (tenths > 1 && !Fits(WidthOf(items, tenths / 10.0f))) --tenths;
  // At 0.8 several items go on two rows, at 0.9 they stay on one; a single item can't be split.
  if (tenths < kReadableTenths && items.size() > 1) return OnTwoRows(items);
  const float scale = tenths / 10.0f;
  // Measured from the middle: an object 400 high, an item 100 high at scale 1.5 and an UpSpace of
  // 20 give (400 - 150) / 2 - 20 = 105.
  const float top = (object->Size().y - items.front()->Size().y * scale) / 2 - UpSpace;
  Place(items, WidthOf(items, scale), IsUpper() ? top : 0, scale);
}

// Rows of much the same length, one above and one below the middle.
void FillLayOut::OnTwoRows(Line items) const {
  // Items join the upper row until it is at least as wide as the rest: of five equal ones without
  // spacing, three end above and two below.
  size_t upper = 1;
  while (WidthOf(items.first(upper), 1) < WidthOf(items.subspan(upper), 1)) ++upper;
  const Line rows[] = {items.first(upper), items.subspan(upper)};
  int tenths = kTwoRowsTenths;
  const auto fits = [&](Line row) { return Fits(WidthOf(row, tenths / 10.0f)); };
  while (tenths > 1 && !std::ranges::all_of(rows, fits)) --tenths;

  const float scale = tenths / 10.0f;
  // Half the pitch: rows centred 1.5 item heights apart leave a gap of half an item between them.
  const float y = items.front()->Size().y * scale * kRowPitch / 2;
  Place(rows[0], WidthOf(rows[0], scale), y, scale);
  Place(rows[1], WidthOf(rows[1], scale), -y, scale);
}

void FillLayOut::OnSeveralLines(Line items) const {
  constexpr float kScale = kTenths / 10.0f;
  const float height = items.front()->Size().y * kScale;
  std::vector<Line> lines;
  for (size_t count = 1; !items.empty(); ++count) {
    // Goes on while one more item would still fit. A line gets at least one item, even one that is
    // too wide.
    if (count < items.size() && Fits(WidthOf(items.first(count + 1), kScale) + ItemSpace.x))
      continue;
    lines.push_back(items.first(count));
    // exchange sets count back to 0 after the cut, and the loop's ++count starts the next line at
    // 1.
    items = items.subspan(std::exchange(count, 0));
  }

  const int last = static_cast<int>(lines.size()) - 1;
  for (int line = 0; line <= last; ++line) {
    const float y = IsUpper() ? UpSpace + height / 2 + (height + ItemSpace.y) * line
                              : (last / 2.0f - line) * (ItemSpace.y + height / 2);
    const float width = WidthOf(lines[line], kScale) + (line == last ? ItemSpace.x : 0);
    Place(lines[line], width, last == 0 ? 0 : y, kScale);
  }
}

float FillLayOut::WidthOf(Line line, float scale) const {
  // Starts one space short, as n items have n - 1 gaps: at scale 1, three items of 100 with spaces
  // of 20 give 340.
  float width = -ItemSpace.x;
  for (const SceneObject* item : line) width += item->Size().x * scale + ItemSpace.x;
  return width;
}

void FillLayOut::Place(Line line, float width, float y, float scale) const {
  const bool fromLeft =
      Alignment == ChildAlignment::UpperLeft || Alignment == ChildAlignment::MiddleLeft;
  float left = fromLeft ? LeftSpace - object->Size().x / 2 : -width / 2;
  for (SceneObject* item : line) {
    item->SetLocalScale(scale);
    item->SetLocalPosition({left + item->Size().x * scale / 2, y, 0});
    left += item->Size().x * scale + ItemSpace.x;
  }
}

}  // namespace nimbra
