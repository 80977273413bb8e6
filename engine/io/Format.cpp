/*
 * Formats and parses numbers, cuts and joins texts, changes their case and converts between UTF-8
 * and single characters. FormatList walks a pattern and passes each placeholder's style to the
 * argument's Show, which writes a number as plain decimal digits; Styled then rounds, pads and
 * groups that text without going back to binary. Case changes and counting decode the text first,
 * so broken bytes become U+FFFD there. What counts as a letter or digit comes from HarfBuzz's
 * Unicode tables.
 */
#include "engine/io/Format.h"

#include <hb.h>

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/core/Number.h"

namespace engine {
namespace {

constexpr char32_t kNoCharacter = 0xFFFD;

// The shortest digits that read back as the same number.
template <class Number, class... Notation>
std::string Digits(Number number, Notation... notation) {
  // Fixed notation can be long: 5e-324 has 323 zeros between the point and its 5.
  char buffer[400];
  return {buffer, std::to_chars(buffer, std::end(buffer), number, notation...).ptr};
}

struct NumberStyle {
  size_t wholeDigits = 1;
  size_t fewestDecimals = 0;
  size_t mostDecimals = 0;
  bool grouped = false;
};

// Reads a letter with a count, such as "F2", or else a picture such as "0.0#". The style must not
// be empty.
NumberStyle ReadStyle(std::string_view style) {
  const auto count = [style](int unsaid) -> size_t {
    // A bare "F" or "N" takes the unsaid count; "F500" is held to 99.
    return std::clamp(ParseInt(style.substr(1)).value_or(unsaid), 0, 99);
  };
  // Sets the bit that makes ASCII capitals small, so "F2" and "f2" are the same; "0" and "#" have
  // it already.
  switch (style[0] | 0x20) {
    case 'd':
      return {.wholeDigits = count(1)};
    case 'f':
      return {1, count(2), count(2)};
    case 'n':
      return {1, count(2), count(2), true};
  }
  // "#,##0.0#" gives one whole digit, grouping for its comma, at least one decimal and at most
  // two.
  const std::string_view whole = style.substr(0, style.find('.'));
  const std::string_view decimals = style.substr(std::min(whole.size() + 1, style.size()));
  return {size_t(std::ranges::count(whole, '0')), size_t(std::ranges::count(decimals, '0')),
          decimals.size(), Contains(whole, ",")};
}

// Carries from the last digit forward: "199" becomes "200", and "99" grows to "100".
void AddOne(std::string& digits) {
  for (auto digit = digits.rbegin(); digit != digits.rend(); ++digit) {
    if ((*digit)++ != '9') return;
    *digit = '0';
  }
  digits.insert(0, "1");
}

// Rounds the written number, not the binary one: 1.005 becomes 1.01.
std::string Styled(std::string digits, const NumberStyle& style) {
  const bool negative = digits.starts_with('-');
  if (negative) digits.erase(0, 1);
  // A number without a point counts as having it behind its last digit.
  const size_t point = std::min(digits.find('.'), digits.size());
  digits.erase(point, 1);
  // Keeps one digit more than wanted, to round by. 1.005 with two decimals is "1005" here; its
  // last 5 is taken off and turns "100" into "101", which is cut into "1" and "01".
  digits.resize(point + style.mostDecimals + 1, '0');
  const bool roundsUp = digits.back() >= '5';
  digits.pop_back();
  if (roundsUp) AddOne(digits);

  // Counted from the end, since a carry may have added a digit: 9.99 with one decimal becomes
  // "100", so 10.0.
  std::string whole = digits.substr(0, digits.size() - style.mostDecimals);
  std::string decimals = digits.substr(whole.size());
  while (decimals.size() > style.fewestDecimals && decimals.back() == '0') decimals.pop_back();
  if (whole.size() < style.wholeDigits) whole.insert(0, style.wholeDigits - whole.size(), '0');
  // Going from the back keeps the places still to come valid: "1234567" gets its commas at 4 and
  // then at 1. The signed size lets short numbers fall below zero and end the loop.
  for (ptrdiff_t at = std::ssize(whole) - 3; style.grouped && at > 0; at -= 3)
    whole.insert(at, ",");

  // What rounds to zero loses its minus: -0.004 with "F2" is "0.00".
  const bool signed_ = negative && digits.find_first_not_of('0') != digits.npos;
  return (signed_ ? "-" : "") + whole + (decimals.empty() ? "" : ".") + decimals;
}

template <class Number>
std::optional<Number> Parse(std::string_view text) {
  const std::string trimmed = Trim(text);
  // Takes off a single plus; "+-5" keeps it, so that it can't pass as "-5".
  const bool hasPlus = trimmed.starts_with('+') && !trimmed.starts_with("+-");
  return ParseNumber<Number>(std::string_view(trimmed).substr(hasPlus));
}

// Runs of capitals whose small letters lie at one distance.
struct CaseRun {
  // `step` is the gap between capitals: from Ā to Į every second character is one, with its small
  // letter right behind it.
  char32_t first, last, distance, step;
};
// The run from À to Þ is parted at ×, which is no letter and has ÷ 32 places on. The Greek one is
// parted at an empty place 32 before the final sigma, so ς stays as it is in capitals.
constexpr CaseRun kCapitals[] = {
    {U'A', U'Z', 32, 1}, {U'À', U'Ö', 32, 1}, {U'Ø', U'Þ', 32, 1}, {U'Ā', U'Į', 1, 2},
    {U'Ĺ', U'Ň', 1, 2},  {U'Ŋ', U'Ŷ', 1, 2},  {U'Ź', U'Ž', 1, 2},  {U'Α', U'Ρ', 32, 1},
    {U'Σ', U'Ϋ', 32, 1}, {U'Ѐ', U'Џ', 80, 1}, {U'А', U'Я', 32, 1},
};

std::string WithCase(std::string_view text, bool capital) {
  std::u32string characters = DecodeUtf8(text);
  for (char32_t& character : characters) {
    for (const CaseRun& run : kCapitals) {
      // Both directions look for the capital. If the subtraction wraps below zero, the huge result
      // lies outside every run.
      const char32_t large = capital ? character - run.distance : character;
      // The step test keeps ToLower from taking ā, which lies between two capitals, for one of
      // them.
      if (large < run.first || large > run.last || (large - run.first) % run.step) continue;
      character = capital ? large : large + run.distance;
      break;
    }
  }
  return EncodeUtf8(characters);
}

// Takes the first character off the text.
char32_t TakeCharacter(std::string_view& text) {
  // The text must not be empty. At least this byte is taken, so DecodeUtf8 always gets to its end.
  const auto lead = static_cast<unsigned char>(text[0]);
  text.remove_prefix(1);
  if (lead < 0x80) return lead;
  // 0x80 to 0xBF can only follow a lead; 0xC0 and 0xC1 could only spell ASCII the long way, and
  // leads above 0xF4 pass U+10FFFF.
  if (lead < 0xC2 || lead > 0xF4) return kNoCharacter;

  const int followers = lead < 0xE0 ? 1 : lead < 0xF0 ? 2 : 3;
  // The lead keeps 5, 4 or 3 bits of its own. For "€", E2 82 AC, that is 2, then 0x82, then
  // 0x20AC.
  char32_t character = lead & (0x3F >> followers);
  for (int i = 0; i < followers; ++i) {
    // The byte that doesn't fit stays in the text: E2 82 41 gives U+FFFD and then "A".
    if (text.empty() || (text[0] & 0xC0) != 0x80) return kNoCharacter;
    character = character << 6 | (text[0] & 0x3F);
    text.remove_prefix(1);
  }
  // The least value that needs so many followers; E0 80 80 would be a zero in three bytes and is
  // refused.
  constexpr char32_t kSmallest[] = {0, 0x80, 0x800, 0x10000};
  const bool surrogate = character >= 0xD800 && character <= 0xDFFF;
  const bool valid = character >= kSmallest[followers] && character <= 0x10FFFF && !surrogate;
  return valid ? character : kNoCharacter;
}

hb_unicode_general_category_t CategoryOf(char32_t character) {
  return hb_unicode_general_category(hb_unicode_funcs_get_default(), character);
}

}  // namespace

std::string FormatArgument::Show(std::string_view style) const {
  return std::visit(
      [style]<class T>(const T& value) -> std::string {
        if constexpr (std::same_as<T, std::string>) {
          return value;
        } else if constexpr (std::integral<T>) {
          return style.empty() ? Digits(value) : Styled(Digits(value), ReadStyle(style));
        } else {
          // Handled before Styled, which would treat the letters of "nan" or "inf" as digits.
          if (std::isnan(value)) return "NaN";
          if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
          // Fixed, because Styled can't read an exponent. A float is written as a float, so 0.1f
          // shows "0.1" and not the longer digits of its double.
          std::string digits = Digits(value, std::chars_format::fixed);
          return style.empty() ? digits : Styled(std::move(digits), ReadStyle(style));
        }
      },
      value_);
}

std::string FormatList(std::string_view pattern, std::initializer_list<FormatArgument> arguments) {
  std::string text;
  while (!pattern.empty()) {
    if (pattern.starts_with("{{") || pattern.starts_with("}}")) {
      // Drops one brace of the pair; the other is added below like any character.
      pattern.remove_prefix(1);
    } else if (const size_t end = pattern[0] == '{' ? pattern.find('}') : pattern.npos;
               end != pattern.npos) {
      const std::string_view inside = pattern.substr(1, end - 1);
      const size_t colon = std::min(inside.find(':'), inside.size());
      // As a size_t, -1 is larger than any count, so a missing, unreadable or negative index fails
      // the next test.
      const size_t index = ParseInt(inside.substr(0, colon)).value_or(-1);
      if (index < arguments.size()) {
        text += arguments.begin()[index].Show(inside.substr(std::min(colon + 1, inside.size())));
        pattern.remove_prefix(end + 1);
        continue;
      }
    }
    // A placeholder that can't be filled loses only its "{" here, and the rest follows character
    // by character.
    text += pattern[0];
    pattern.remove_prefix(1);
  }
  return text;
}

std::vector<std::string> Split(std::string_view text, std::string_view separator) {
  std::vector<std::string> pieces;
  // An empty separator would be found at 0 forever, so the text stays one piece.
  for (size_t end; !separator.empty() && (end = text.find(separator)) != text.npos;) {
    pieces.emplace_back(text.substr(0, end));
    text.remove_prefix(end + separator.size());
  }
  pieces.emplace_back(text);
  return pieces;
}

std::vector<std::string> Split(std::string_view text, char separator) {
  return Split(text, std::string_view(&separator, 1));
}

std::string Join(const std::vector<std::string>& pieces, std::string_view separator) {
  std::string text;
  for (size_t i = 0; i < pieces.size(); ++i) text.append(i ? separator : "").append(pieces[i]);
  return text;
}

std::string Trim(std::string_view text, std::string_view characters) {
  const size_t first = text.find_first_not_of(characters);
  // Nothing but such characters: substr would throw for this position.
  if (first == text.npos) return {};
  return std::string(text.substr(first, text.find_last_not_of(characters) + 1 - first));
}

std::string Replace(std::string_view text, std::string_view what, std::string_view with) {
  // What has been put in is not searched again: "aaa" with "aa" replaced by "a" gives "aa".
  return Join(Split(text, what), with);
}

std::string ToLower(std::string_view text) { return WithCase(text, false); }
std::string ToUpper(std::string_view text) { return WithCase(text, true); }
bool EqualsIgnoringCase(std::string_view a, std::string_view b) { return ToLower(a) == ToLower(b); }

std::optional<int> ParseInt(std::string_view text) { return Parse<int>(text); }
std::optional<int64_t> ParseInt64(std::string_view text) { return Parse<int64_t>(text); }
std::optional<float> ParseFloat(std::string_view text) { return Parse<float>(text); }
std::optional<double> ParseDouble(std::string_view text) { return Parse<double>(text); }

std::u32string DecodeUtf8(std::string_view text) {
  std::u32string characters;
  while (!text.empty()) characters += TakeCharacter(text);
  return characters;
}

std::string EncodeUtf8(std::u32string_view characters) {
  constexpr unsigned char kLeads[] = {0, 0xC0, 0xE0, 0xF0};
  std::string text;
  for (const char32_t character : characters) {
    // One follower for each limit reached: U+20AC passes two, so its lead is 0xE0 | 2, and 0x82
    // and 0xAC follow.
    const int followers = (character >= 0x80) + (character >= 0x800) + (character >= 0x10000);
    text += static_cast<char>(kLeads[followers] | character >> 6 * followers);
    for (int i = followers - 1; i >= 0; --i) {
      text += static_cast<char>(0x80 | (character >> 6 * i & 0x3F));
    }
  }
  return text;
}

std::string EncodeUtf8(char32_t character) { return EncodeUtf8({&character, 1}); }

// Counts code points: an "é" written as "e" and a combining accent is two.
int CharacterCount(std::string_view text) { return static_cast<int>(DecodeUtf8(text).size()); }

std::string_view WithoutByteOrderMark(std::string_view text) {
  return text.substr(text.starts_with("\xEF\xBB\xBF") ? 3 : 0);
}

bool IsLetter(char32_t character) {
  const auto category = CategoryOf(character);
  // HarfBuzz lists its five kinds of letters side by side, from lowercase to uppercase, so a range
  // covers them.
  return category >= HB_UNICODE_GENERAL_CATEGORY_LOWERCASE_LETTER &&
         category <= HB_UNICODE_GENERAL_CATEGORY_UPPERCASE_LETTER;
}

bool IsDigit(char32_t character) {
  return CategoryOf(character) == HB_UNICODE_GENERAL_CATEGORY_DECIMAL_NUMBER;
}

bool IsWordCharacter(char32_t character) {
  const auto category = CategoryOf(character);
  // Combining accents count, so that a word written with them isn't cut in the middle.
  return IsLetter(character) || IsDigit(character) ||
         category == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK ||
         category == HB_UNICODE_GENERAL_CATEGORY_CONNECT_PUNCTUATION;
}

}  // namespace engine
