#pragma once

#include <string>

namespace nimbra {

// What differs from one deployment to the next: addresses and keys. The environment variable
// "NIMBRA_" + name holds over the entry of resources/Settings.json; without either it is empty.
std::string Setting(const std::string& name);

}  // namespace nimbra
