#pragma once

#include "engine/core/Component.h"

namespace engine {

// Shows what is below its object only within the shape of the object's graphic, with smooth edges;
// the graphic's colour plays no part. Without a graphic the shape is the object's rectangle. Masks
// may be nested and turned; an upright, plain rectangle costs nothing. Presses count only within
// the rectangle.
class Mask final : public Component {
 public:
  void Describe(Fields& fields) override;

  bool showGraphic = true;
};

}  // namespace engine
