/*
 * Turns a text as a whole into a number, or into nothing. Integers go straight through
 * `std::from_chars`. Real numbers first pass a filter of characters, then `from_chars` where the
 * library offers it for them, and otherwise `strtof` or `strtod` on a copy, while this thread's
 * locale is switched to "C" and back.
 */
#include "engine/core/Number.h"

#include <locale.h>

#include <charconv>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <string>

namespace engine {
namespace {

// While it lives, this thread's numbers have a decimal point.
class PlainNotation {
 public:
  PlainNotation() {
    static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
    usual_ = uselocale(plain);
  }
  PlainNotation(const PlainNotation&) = delete;
  ~PlainNotation() { uselocale(usual_); }

 private:
  locale_t usual_;
};

template <class Number>
std::optional<Number> ParseWhole(std::string_view text) {
  const char* const last = text.data() + text.size();
  Number number{};
  const auto [end, error] = std::from_chars(text.data(), last, number);
  // Text left over, as in "12a", gives nothing, and so do an empty text and a value out of range,
  // such as "3000000000" for an int.
  if (error != std::errc() || end != last) return {};
  return number;
}

template <class Number>
std::optional<Number> ParseReal(std::string_view text, Number (*parse)(const char*, char**)) {
  // C would also take a "+", spaces, words and hexadecimal digits.
  if (text.starts_with('+') || text.find_first_not_of("0123456789.eE+-") != text.npos) return {};
#ifdef __cpp_lib_to_chars  // several times faster; a device's library may lack it
  const char* const last = text.data() + text.size();
  Number read{};
  const auto [stop, error] = std::from_chars(text.data(), last, read);
  // An error doesn't settle it: the text goes on to the C function below, where "1e999" comes out
  // infinite and is refused.
  if (error == std::errc()) return stop == last ? std::optional(read) : std::nullopt;
#endif
  // A view needn't end in the zero that C looks for.
  const std::string copy(text);
  const PlainNotation notation;
  char* end = nullptr;
  const Number number = parse(copy.c_str(), &end);
  if (copy.empty() || end != copy.c_str() + copy.size() || !std::isfinite(number)) return {};
  return number;
}

}  // namespace

template <>
std::optional<int> ParseNumber(std::string_view text) {
  return ParseWhole<int>(text);
}

template <>
std::optional<int64_t> ParseNumber(std::string_view text) {
  return ParseWhole<int64_t>(text);
}

template <>
std::optional<float> ParseNumber(std::string_view text) {
  return ParseReal(text, std::strtof);
}

template <>
std::optional<double> ParseNumber(std::string_view text) {
  return ParseReal(text, std::strtod);
}

}  // namespace engine
