#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// For the place of a page's figures: it sparkles where a finger touches it, and the figure there
// hops. It takes no press, so whatever lies over the page still gets its own.
class TouchedPage final : public Component {
 private:
  void OnUpdate() override;
};

}  // namespace nimbra
