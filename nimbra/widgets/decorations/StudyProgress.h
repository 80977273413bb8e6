#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// These only mark an object as showing the progress of the whole study, or of one word.
class AllStudyProgress : public Component {};
class WordStudyProgress : public Component {};

}  // namespace nimbra
