#pragma once

#include <optional>
#include <string_view>

namespace engine {

// All of the text as a finite number, written as in C whatever the device's language is: "-1.5",
// ".4", "1e3". For int, int64_t, float and double.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text);

}  // namespace engine
