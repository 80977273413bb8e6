#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// For scenery beside a page: on a pad, whose pages are wider, it is not to be seen.
class OnlyOnPhone final : public Component {
 private:
  void OnCreate() override;
};

}  // namespace nimbra
