#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// For an object of a module's screen: while it is shown, the lesson's microphones stand there, in
// its scale, and not in the middle below the module.
class MicrophoneSpot final : public Component {};

}  // namespace nimbra
