#pragma once

#include <string>

#include "engine/core/Fields.h"
#include "nimbra/Engine.h"

namespace nimbra {

// A note that a screen may carry of the state that its model is in.
class DebugStateInfo : public Component {
 public:
  void Describe(Fields& fields) override { fields("state", state); }

  std::string state;
};

}  // namespace nimbra
