#pragma once

#include <string>

namespace nimbra {

// A random id such as "3f2504e0-4f89-41d3-9a0c-0305e82c3301". It does not follow the stage's seed:
// two runs must not send the service the same one.
std::string NewGuid();

}  // namespace nimbra
