#pragma once

#include <cstdint>
#include <initializer_list>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// A JSON tree. Objects keep their members in the order of the text.
// Beware of braces: `Json a{b}` is an array that holds b.
using Json = nlohmann::ordered_json;

inline constexpr int kDeepestJson = 200;

// Nothing, and the reason in `error`, for a text that is no JSON, is nested deeper than
// `kDeepestJson` or is far too long. A key that comes twice keeps its first place and last value.
std::optional<Json> ParseJson(std::string_view text, std::string* error = nullptr);

// Without white space. Never fails: what is no UTF-8 becomes U+FFFD.
std::string WriteJson(const Json& node);

// --- Forgiving readers: none throws, and what is not there is null, so they chain ---

bool Has(const Json& node, std::string_view key);  // also when its value is null
const Json& Member(const Json& node, std::string_view key);
// `Member(lesson, "teacher", "species")`
template <class... Keys>
const Json& Member(const Json& node, std::string_view key, std::string_view next,
                   const Keys&... further) {
  return Member(Member(node, key), next, further...);
}
// Of the first of these keys whose value is not null.
const Json& FirstMember(const Json& node, std::initializer_list<std::string_view> keys);

int Count(const Json& node);                       // elements or members; 0 for the rest
const Json& Element(const Json& node, int index);  // of an array, or an object's n-th value

// A text as it is, a number as its digits, "True" or "False", a subtree as JSON; null is "".
std::string TextOf(const Json& node);
// A number, or a text that holds one. Whole numbers are cut toward zero.
int IntOf(const Json& node, int otherwise = 0);
int64_t Int64Of(const Json& node, int64_t otherwise = 0);
float FloatOf(const Json& node, float otherwise = 0);
double DoubleOf(const Json& node, double otherwise = 0);
// A truth value, "true" or "false" in any case, or a number (true unless 0).
bool BoolOf(const Json& node, bool otherwise = false);

}  // namespace engine
