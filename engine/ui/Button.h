#pragma once

#include "engine/core/Event.h"
#include "engine/ui/Control.h"

namespace engine {

// Is clicked through any graphic at or below its object that takes presses.
class Button : public Control {
 public:
  void Describe(Fields& fields) override;

  Event<> onClick;

 private:
  void OnPointerClick(PointerEvent&) override;
};

}  // namespace engine
