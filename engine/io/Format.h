#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

// Everyday work with texts. They are UTF-8, and no result depends on the device's language.
namespace engine {

// --- Formatting ---

// What `Format` can show: texts, numbers, truth values ("True", "False") and enumerations (by the
// name that a `ToString(value)` in their namespace gives, else by number).
class FormatArgument {
 public:
  template <class T>
  FormatArgument(const T& value) {
    if constexpr (std::same_as<T, bool>) {
      value_ = std::string(value ? "True" : "False");
    } else if constexpr (std::same_as<T, char>) {
      value_ = std::string(1, value);
    } else if constexpr (std::floating_point<T>) {
      value_ = value;
    } else if constexpr (std::is_enum_v<T> && requires { ToString(value); }) {
      value_ = std::string(ToString(value));
    } else if constexpr (std::integral<T> || std::is_enum_v<T>) {
      value_ = static_cast<int64_t>(value);
    } else {
      value_ = std::string(value);
    }
  }

  std::string Show(std::string_view style) const;

 private:
  std::variant<std::string, int64_t, float, double> value_;
};

std::string FormatList(std::string_view pattern, std::initializer_list<FormatArgument> arguments);

// `Format("{0}_{1:0000}", "Row", 7)` is "Row_0007". Styles of numbers: "0000" (at least these
// digits), "0.00" and "F2" (these decimals), "0.##" (at most these), "N0" (thousands parted by
// commas), "D2". Halves go away from zero. "{{" and "}}" are braces; a placeholder without an
// argument stays as it is.
template <class... Args>
std::string Format(std::string_view pattern, const Args&... arguments) {
  return FormatList(pattern, {FormatArgument(arguments)...});
}

// --- Cutting and joining ---

// A signed address as the log may show it: the query holds its key.
inline std::string WithoutQuery(const std::string& url) { return url.substr(0, url.find('?')); }

// Keeps empty pieces: "a,,b" has three and "" has one.
std::vector<std::string> Split(std::string_view text, std::string_view separator);
std::vector<std::string> Split(std::string_view text, char separator);
std::string Join(const std::vector<std::string>& pieces, std::string_view separator);

std::string Trim(std::string_view text, std::string_view characters = " \t\n\v\f\r");
std::string Replace(std::string_view text, std::string_view what, std::string_view with);  // all

inline bool Contains(std::string_view text, std::string_view part) {
  return text.find(part) != text.npos;
}

// --- Case: of Latin letters with and without accents, Greek and Cyrillic ones ---

std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);

// --- Numbers: the whole text but for white space around it; "+1", ".4" and "1e3" count ---

std::optional<int> ParseInt(std::string_view text);
std::optional<int64_t> ParseInt64(std::string_view text);
std::optional<float> ParseFloat(std::string_view text);  // finite ones only
std::optional<double> ParseDouble(std::string_view text);

// --- Characters ---

std::u32string DecodeUtf8(std::string_view text);  // what is no UTF-8 becomes U+FFFD
std::string EncodeUtf8(std::u32string_view characters);
std::string EncodeUtf8(char32_t character);
int CharacterCount(std::string_view text);
std::string_view WithoutByteOrderMark(std::string_view text);

// Of any script.
bool IsLetter(char32_t character);
bool IsDigit(char32_t character);
bool IsWordCharacter(char32_t character);  // a letter, a digit, an accent or "_"

}  // namespace engine
