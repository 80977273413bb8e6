#pragma once

#include <string>
#include <string_view>

namespace engine {

// The text as it may be shown: tokens, phone numbers, text-message codes and signatures read "***".
// They are found as keys of JSON, also of JSON inside a JSON text, and in addresses.
std::string MaskSecrets(std::string_view text);

}  // namespace engine
