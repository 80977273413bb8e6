#pragma once

#include <map>
#include <vector>

#include "tools/teacher/Figure.h"

namespace tools {

// A body clip: how bones are turned against their parents, at even times.
struct Motion {
  std::vector<float> times;
  std::map<int, std::vector<Quat>> turns;  // by bone
};

// Eases from key to key. A key says where the hands are; the arms find their way there.
Motion Perform(const Figure& figure, const Json& keys, const Json& hands);

}  // namespace tools
