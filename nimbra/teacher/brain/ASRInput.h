#pragma once

#include <stdexcept>

#include "nimbra/framework/XSingleton.h"
#include "nimbra/teacher/brain/IBrain.h"

namespace nimbra {

// No brain reads recognised text: modules judge it themselves.
class ASRInput final : public XSingleton<ASRInput>, public IBrainInput {
 public:
  FeatureMap GetFeatureMap() override { throw std::logic_error("ASRInput is not implemented"); }
};

}  // namespace nimbra
