#pragma once

#include "engine/ui/layout/GridLayout.h"
#include "nimbra/Engine.h"

namespace nimbra {

// A grid that centres each row by itself, so that a short last row sits in the middle, and the
// rows together in its height. It makes no use of `align`.
class GridCenterLayout : public GridLayout {
 public:
  Vec2 PreferredSize() const override;

 private:
  int ColumnsFor(int cells) const override;
  int RowCount(int cells) const;
  void PlaceChildren() override;
};

}  // namespace nimbra
