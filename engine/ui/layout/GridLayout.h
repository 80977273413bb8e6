#pragma once

#include "engine/ui/layout/LayoutGroup.h"

namespace engine {

// Children in cells of one size, row by row from the top left.
class GridLayout : public LayoutGroup {
 public:
  enum class Constraint { Flexible, Columns, Rows };  // flexible: as many columns as fit

  void Describe(Fields& fields) override;

  Vec2 cellSize{100};
  Vec2 spacing{0};
  Constraint constraint = Constraint::Flexible;
  int constraintCount = 2;

  Vec2 PreferredSize() const override;

 protected:
  virtual int ColumnsFor(int cells) const;  // at least 1
  int CellsWithin(float width) const;       // each with its spacing; at least 1
  int RowsFor(int cells) const;
  void PlaceChildren() override;

 private:
  Vec2 BlockSize(int cells) const;
};

}  // namespace engine
