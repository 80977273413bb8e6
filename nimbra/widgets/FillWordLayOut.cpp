/*
 * Arranges tiles in rows around the middle of its rectangle. ReLayout picks a way by LineEnum,
 * Wrap breaks the tiles into lines by their unscaled widths, and Place sets them with _itemScale,
 * which must be settled before. Tiles are forgotten after each layout, while PositionList and the
 * scale stay readable until the next one.
 */
#include "nimbra/widgets/FillWordLayOut.h"

#include <limits>

#include "engine/core/Fields.h"

namespace nimbra {
namespace {

constexpr int kTenths = 10;

}  // namespace

void FillWordLayOut::Describe(Fields& fields) {
  fields("Left", Left)("Right", Right)("Top", Top)("Speacing", Speacing);
  fields.Choice("ChildAlignment", ChildAlignment,
                {"UpperCenter", "SecondLeft", "MiddleUpper", "MiddleCenter"});
  fields.Choice("LineEnum", LineEnum, {"OneLine", "TwoLine", "Auto"});
}

void FillWordLayOut::ReLayout(bool notMove) {
  PositionList.clear();
  _itemScale = 1;
  // Empty references go first, since the layouts take the front tile and ask every tile for its
  // size.
  std::erase(tiles_, nullptr);
  if (!tiles_.empty() && LineEnum == LayLine::OneLine) ReLayOut_OneLine(notMove);
  if (!tiles_.empty() && LineEnum == LayLine::TwoLine) ReLayOut_TwoLine(notMove);
  Reset();
}

// A tile that is too wide by itself still gets a line.
std::vector<FillWordLayOut::Line> FillWordLayOut::Wrap(float widest) const {
  std::vector<Line> lines;
  for (SceneObject* tile : tiles_) {
    const float width = tile->Size().x;
    if (lines.empty() || lines.back().width + Speacing.x + width >= widest) {
      // Starting one spacing short makes up for the one added before the first tile: margins of 10
      // and 10, a spacing of 5 and tiles of 100 and 80 give 15, 120, 205.
      lines.push_back({.width = Left + Right - Speacing.x});
    }
    lines.back().tiles.push_back(tile);
    lines.back().width += Speacing.x + width;
  }
  return lines;
}

void FillWordLayOut::ReLayOut_OneLine(bool notMove) {
  const Line line = Wrap(std::numeric_limits<float>::max()).front();
  if (object->Size().x < line.width + Left + Right) _itemScale = object->Size().x / line.width;
  Place(line, 0, notMove);
}

void FillWordLayOut::ReLayOut_TwoLine(bool notMove) {
  const Vec2 room = object->Size();
  const float height = tiles_.front()->Size().y;
  std::vector<Line> lines;
  float block = 0;
  // Tries scales from 1.0 down to 0.1 and keeps the first whose lines fit the height. The room is
  // divided by the scale, so a width of 600 at 0.5 wraps like 1200. If none fits, 0.1 stays.
  for (int tenths = kTenths; tenths > 0; --tenths) {
    _itemScale = static_cast<float>(tenths) / kTenths;
    lines = Wrap(room.x / _itemScale);
    block = ((height + Speacing.y) * lines.size() + Top) * _itemScale;
    if (block <= room.y) break;
  }

  // The centre of the first line: two lines of height 100 with a spacing of 20 and no Top make a
  // block of 240, and lie at 70 and -50.
  float y = lines.size() == 1 ? 0 : block / 2 - _itemScale * (height / 2 + Top);
  if (ChildAlignment == Alignment::MiddleUpper) y = room.y / 2 - Top - _itemScale * height / 2;
  for (const Line& line : lines) {
    // Shrunken tiles are moved at once even with `notMove`, and PositionList stays empty.
    Place(line, y, notMove && _itemScale == 1);
    y -= _itemScale * (height + Speacing.y);
  }
}

void FillWordLayOut::Place(const Line& line, float y, bool notMove) {
  float x = _itemScale * (Left - line.width / 2);
  for (SceneObject* tile : line.tiles) {
    const float width = tile->Size().x * _itemScale;
    const Vec3 place{x + width / 2, y, 0};
    tile->SetLocalScale(_itemScale);
    notMove ? PositionList.push_back(place) : tile->SetLocalPosition(place);
    x += width + Speacing.x * _itemScale;
  }
}

}  // namespace nimbra
