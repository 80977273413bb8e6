// What a piece of content means, whether it was read from the tree or from the message.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Math.h"
#include "engine/io/Format.h"
#include "engine/io/Json.h"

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

// Many programs write every key. Null, "", [] and {} hold nothing; 0 and false do.
inline bool HoldsSomething(const engine::Json& value) { return !value.empty() && value != ""; }

// Of the first of these keys that holds something; else null.
inline const engine::Json& FirstFilled(const engine::Json& owner,
                                       std::initializer_list<std::string_view> keys) {
  static const engine::Json kNothing;
  for (const std::string_view key : keys)
    if (const engine::Json& value = Member(owner, key); HoldsSomething(value)) return value;
  return kNothing;
}

// "x,y": a tracing point, a word's place on a page, a touch point in a video.
inline std::optional<engine::Vec2> ParsePoint(std::string_view text) {
  const size_t comma = text.find(',');
  if (comma == text.npos) return std::nullopt;
  const std::optional<float> x = engine::ParseFloat(text.substr(0, comma));
  const std::optional<float> y = engine::ParseFloat(text.substr(comma + 1));
  return x && y ? std::optional(engine::Vec2(*x, *y)) : std::nullopt;
}

}  // namespace nimbra::ContentRules
