/*
 * Lays children out in a grid whose shape follows from one number, the columns. `ColumnsFor`
 * settles it from the constraint or the room's width, and the rows, the measured block and the
 * placing all go through it, so an heir that overrides it changes them together. Nothing is
 * cached: the members are counted anew for each measuring and each placing.
 */
#include "engine/ui/layout/GridLayout.h"

#include "engine/core/Fields.h"

namespace engine {
namespace {

constexpr int kMostInALine = 100'000;  // keeps the sums within an int

}  // namespace

void GridLayout::Describe(Fields& fields) {
  LayoutGroup::Describe(fields);
  fields("cellSize", cellSize)("spacing", spacing)("constraintCount", constraintCount);
  fields.Choice("constraint", constraint, {"flexible", "columns", "rows"});
}

int GridLayout::ColumnsFor(int cells) const {
  const int count = std::clamp(constraintCount, 1, kMostInALine);
  if (constraint == Constraint::Columns) return count;
  // Rounds up: 7 cells in 3 rows take 3 columns. 4 cells take 2 columns and so fill only 2 rows.
  if (constraint == Constraint::Rows) return std::max((cells + count - 1) / count, 1);
  // The last cell needs no spacing after it, so one is added to the room: 320 with cells of 100
  // and a spacing of 10 gives 330 / 110 = 3.
  return CellsWithin(Room().Size().x + spacing.x);
}

int GridLayout::CellsWithin(float width) const {
  constexpr float kSlack = 0.001f;  // an exact fit counts, however it rounds
  const float cells = width / std::max(cellSize.x + spacing.x, 1.0f);
  return cells > 1 ? static_cast<int>(std::min<float>(cells + kSlack, kMostInALine)) : 1;
}

int GridLayout::RowsFor(int cells) const {
  const int columns = ColumnsFor(cells);
  return (cells + columns - 1) / columns;
}

Vec2 GridLayout::BlockSize(int cells) const {
  // Without this, no cells would measure minus one spacing.
  if (cells == 0) return Vec2(0);
  return Vec2(std::min(ColumnsFor(cells), cells), RowsFor(cells)) * (cellSize + spacing) - spacing;
}

Vec2 GridLayout::PreferredSize() const {
  Vec2 size = BlockSize(static_cast<int>(Members().size())) + padding.Sum();
  if (constraint == Constraint::Flexible) size.x = object->Size().x;  // the columns follow from it
  return size;
}

void GridLayout::PlaceChildren() {
  const std::vector<SceneObject*> members = Members();
  const int cells = static_cast<int>(members.size());
  const int columns = ColumnsFor(cells);
  const Rect block = align.Place(BlockSize(cells), Room());
  for (int i = 0; i < cells; ++i) {
    const Vec2 offset = Vec2(i % columns, -(i / columns)) * (cellSize + spacing);
    Place(*members[i], Vec2(block.min.x, block.max.y) + offset, cellSize);
  }
}

}  // namespace engine
