/*
 * Replaces the values of secret keys in a text by "***" without parsing it as a whole. MaskSecrets
 * stops at each quote, backslash or equals sign, checks whether the text before it ends in a
 * secret key, and has JsonValue or QueryValue find where the value lies. What is between the
 * values is copied unchanged.
 */
#include "nimbra/framework/Secrets.h"

#include <algorithm>
#include <cctype>
#include <optional>

namespace nimbra {
namespace {

// A key is secret when it ends so, in any letter case: "Token", "X-Signature".
constexpr std::string_view kSecretEndings[] = {"token", "phone", "sms_code", "smscode",
                                               "signature"};

struct Span {
  size_t begin, end;
};

bool EndsInSecret(std::string_view key) {
  return std::ranges::any_of(kSecretEndings, [key](std::string_view ending) {
    // The size check keeps the backward comparison from running past the front of the key.
    return key.size() >= ending.size() &&
           std::equal(ending.rbegin(), ending.rend(), key.rbegin(),
                      [](char lower, unsigned char any) { return lower == std::tolower(any); });
  });
}

size_t Skip(std::string_view text, size_t from, std::string_view characters) {
  return std::min(text.find_first_not_of(characters, from), text.size());
}

size_t Reach(std::string_view text, size_t from, std::string_view characters) {
  return std::min(text.find_first_of(characters, from), text.size());
}

// Where the backslashes before `end` begin.
size_t EscapeStart(std::string_view text, size_t end) {
  while (end > 0 && text[end - 1] == '\\') --end;
  return end;
}

// In JSON inside a JSON text the quotes carry backslashes: those of the key show how many.
std::optional<Span> JsonValue(std::string_view text, size_t keyEnd) {
  // 0 in plain JSON, 1 in JSON inside a JSON text, 3 one level further in.
  const size_t depth = Skip(text, keyEnd, "\\") - keyEnd;
  const std::string quote = std::string(depth, '\\') + '"';
  if (!text.substr(keyEnd).starts_with(quote)) return std::nullopt;
  const size_t colon = Skip(text, keyEnd + quote.size(), " \t\r\n");
  if (!text.substr(colon).starts_with(':')) return std::nullopt;

  const size_t value = Skip(text, colon + 1, " \t\r\n");
  if (!text.substr(value).starts_with(quote)) {
    // An unquoted value counts only if it starts with digits or a plus, so null stays readable.
    const size_t end = Skip(text, value, "+0123456789");
    return end > value ? std::optional(Span{value, end}) : std::nullopt;
  }
  const size_t begin = value + quote.size();
  size_t end = Reach(text, begin, "\"");
  const size_t backslash = 2 * (depth + 1);  // how long one of the value's own is at this depth
  // A quote inside the value has more backslashes than the closing one. At depth 1 the value ends
  // at 1 or 5 of them, but not at 3, which is an escaped quote.
  while (end < text.size() && (end - EscapeStart(text, end)) % backslash != depth) {
    end = Reach(text, end + 1, "\"");
  }
  // The closing quote keeps its backslashes; a value that is cut off is masked up to the end of
  // the text.
  return Span{begin, end < text.size() ? end - depth : end};
}

Span QueryValue(std::string_view text, size_t keyEnd) {
  // Backslashes before the end belong to the quote of a surrounding JSON text and stay.
  return {keyEnd + 1, EscapeStart(text, Reach(text, keyEnd, "&\" \n"))};
}

}  // namespace

std::string MaskSecrets(std::string_view text) {
  std::string shown;
  size_t copied = 0;
  for (size_t at = 0; (at = Reach(text, at, "\"\\=")) < text.size(); ++at) {
    if (!EndsInSecret(text.substr(0, at))) continue;
    const std::optional<Span> value = text[at] == '=' ? QueryValue(text, at) : JsonValue(text, at);
    if (!value) continue;
    shown.append(text.substr(copied, value->begin - copied)).append("***");
    // Goes on behind the value, so that nothing inside it is taken for a key.
    at = copied = value->end;
  }
  return shown.append(text.substr(copied));
}

}  // namespace nimbra
