#include "nimbra/widgets/GridCenterLayout.h"

namespace nimbra {

// Here a spacing follows every cell, the last one too: a row sits half of one left of the middle.
int GridCenterLayout::ColumnsFor(int cells) const {
  if (constraint == Constraint::Flexible) return CellsWithin(Room().Size().x);
  return GridLayout::ColumnsFor(cells);
}

// A fixed count of rows is kept, filled or not, once the width alone would need as many.
int GridCenterLayout::RowCount(int cells) const {
  const bool needsAll = cells > (constraintCount - 1) * CellsWithin(object->Size().x);
  if (constraint == Constraint::Rows && needsAll) return std::max(constraintCount, 1);
  return RowsFor(cells);
}

Vec2 GridCenterLayout::PreferredSize() const {
  const int rows = RowCount(static_cast<int>(Members().size()));
  const float height = (cellSize.y + spacing.y) * rows - spacing.y + padding.Sum().y;
  return {GridLayout::PreferredSize().x, std::max(height, 0.0f)};
}

void GridCenterLayout::PlaceChildren() {
  const std::vector<SceneObject*> members = Members();
  const int cells = static_cast<int>(members.size());
  const int columns = ColumnsFor(cells);
  const Vec2 step = cellSize + spacing;
  const Vec2 size = object->Size();
  const float top = (size.y - (step.y * RowCount(cells) - spacing.y)) / 2;
  for (int i = 0; i < cells; ++i) {
    const int row = i / columns;
    const int inRow = std::min(columns, cells - row * columns);
    const float left = (size.x - step.x * inRow) / 2 + padding.left;
    Place(*members[i], {left + step.x * (i % columns), -(top + step.y * row)}, cellSize);
  }
}

}  // namespace nimbra
