#pragma once

#include "tools/teacher/Figure.h"

namespace tools {

// Eases from key to key. A key says where the hands are; the arms find their way there.
Motion Perform(const Figure& figure, const Json& keys, const Json& hands);

}  // namespace tools
