#pragma once

#include "engine/core/Component.h"

namespace engine {

// Keeps its object at the preferred size of the text or the layout group that it carries.
class SizeFitter : public Component {
 public:
  void Describe(Fields& fields) override;

  bool width = true;
  bool height = true;

 private:
  void OnLayout() override;
};

}  // namespace engine
