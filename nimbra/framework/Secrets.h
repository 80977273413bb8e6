#pragma once

#include <string>
#include <string_view>

namespace nimbra {

// The text as the log may show it: tokens, phone numbers, text-message codes and signatures read
// "***". They are found as keys of JSON, also of JSON inside a JSON text, and in query strings.
std::string MaskSecrets(std::string_view text);

}  // namespace nimbra
