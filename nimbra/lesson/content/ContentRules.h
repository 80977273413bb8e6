// What a piece of content means, whether it was read from the tree or from the message.
#pragma once

#include <string>
#include <string_view>

#include "engine/io/Format.h"

namespace nimbra::ContentRules {

// A page's name.
inline constexpr std::string_view kCoverPage = "cover page";
// A word's study states.
inline constexpr std::string_view kToday = "today";
inline constexpr std::string_view kStudied = "studied";

inline bool SkipsWord(std::string_view choosePic) {
  return engine::EqualsIgnoringCase(choosePic, "n");
}

inline std::string CleanLine(std::string_view line) {
  return engine::Replace(engine::Trim(line, "\t\n\r "), "\t", " ");
}

}  // namespace nimbra::ContentRules
