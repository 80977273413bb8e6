#pragma once

#include <string>

namespace nimbra {

// What differs from one deployment to the next: addresses and keys. The environment variable
// "NIMBRA_" + name holds over the entry of resources/Settings.json; without either it is empty.
std::string Setting(const std::string& name);

// For a host that brings a service of its own: the value that holds where there would be none.
void SetFallbackSetting(const std::string& name, std::string value);

}  // namespace nimbra
