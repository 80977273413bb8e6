// Components that a screen may name, and that do nothing.
#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

class CustomEmptyPostProcessing : public Component {};
class ExampleCam : public Component {};

}  // namespace nimbra
