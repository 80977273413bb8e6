#include "engine/core/Secrets.h"

#include <algorithm>
#include <optional>

namespace engine {
namespace {

// A key is secret when it ends so, in any letter case: "Token", "X-Signature".
constexpr std::string_view kSecretEndings[] = {"token", "phone", "sms_code", "smscode",
                                               "signature"};
// In an address signatures have short names, too. They are whole keys, unlike that of "design=".
constexpr std::string_view kShortNames[] = {"sig", "sign", "auth_key"};
// What stands behind an address's key, the second one after backslashes in JSON, the third one
// where the address is part of another.
constexpr std::string_view kEqualsSigns[] = {"=", "u003d", "%3d"};

struct Span {
  size_t begin, end;
};

char Lower(char any) { return any >= 'A' && any <= 'Z' ? static_cast<char>(any + 'a' - 'A') : any; }

bool Matches(std::string_view text, std::string_view lower) {
  return std::ranges::equal(text, lower, {}, Lower);
}

// From the back: of the many texts in a long line hardly one has the right last letter.
bool EndsIn(std::string_view ending, std::string_view key) {
  return key.size() >= ending.size() &&
         std::equal(ending.rbegin(), ending.rend(), key.rbegin(),
                    [](char lower, char any) { return lower == Lower(any); });
}

bool EndsInSecret(std::string_view key) {
  return std::ranges::any_of(kSecretEndings, [key](auto ending) { return EndsIn(ending, key); });
}

bool EndsInShortName(std::string_view key) {
  return std::ranges::any_of(kShortNames, [key](std::string_view name) {
    if (!EndsIn(name, key)) return false;
    const std::string_view before = key.substr(0, key.size() - name.size());
    const char last = before.empty() ? '?' : Lower(before.back());
    return last < 'a' || last > 'z' || EndsIn("3f", before);  // an escaped question mark
  });
}

// A line can be a whole file of several MB, and `find_first_of` is three times slower. After a
// value that ends the text, `from` lies beyond it.
size_t NextSign(std::string_view text, size_t from) {
  const auto isSign = [](char any) {
    return any == '"' || any == '\\' || any == '=' || any == '%';
  };
  return std::find_if(text.begin() + std::min(from, text.size()), text.end(), isSign) -
         text.begin();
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
  const size_t depth = Skip(text, keyEnd, "\\") - keyEnd;
  const std::string quote = std::string(depth, '\\') + '"';
  if (!text.substr(keyEnd).starts_with(quote)) return std::nullopt;
  const size_t colon = Skip(text, keyEnd + quote.size(), " \t\r\n");
  if (!text.substr(colon).starts_with(':')) return std::nullopt;

  const size_t value = Skip(text, colon + 1, " \t\r\n");
  if (!text.substr(value).starts_with(quote)) {
    const size_t end = Skip(text, value, "+0123456789");
    return end > value ? std::optional(Span{value, end}) : std::nullopt;
  }
  const size_t begin = value + quote.size();
  size_t end = Reach(text, begin, "\"");
  const size_t backslash = 2 * (depth + 1);  // how long one of the value's own is at this depth
  while (end < text.size() && (end - EscapeStart(text, end)) % backslash != depth) {
    end = Reach(text, end + 1, "\"");
  }
  return Span{begin, end < text.size() ? end - depth : end};
}

std::optional<Span> AddressValue(std::string_view text, size_t keyEnd) {
  const size_t sign = Skip(text, keyEnd, "\\");
  for (const std::string_view equals : kEqualsSigns) {
    if (!Matches(text.substr(sign, equals.size()), equals)) continue;
    const size_t begin = sign + equals.size();
    return Span{begin, EscapeStart(text, Reach(text, begin, "&\" \n,;"))};
  }
  return std::nullopt;
}

}  // namespace

std::string MaskSecrets(std::string_view text) {
  std::string shown;
  size_t copied = 0;
  for (size_t at = 0; (at = NextSign(text, at)) < text.size(); ++at) {
    const std::string_view key = text.substr(0, at);
    const bool isSecret = EndsInSecret(key);
    if (!isSecret && !EndsInShortName(key)) continue;
    std::optional<Span> value = AddressValue(text, at);
    if (!value && isSecret) value = JsonValue(text, at);
    if (!value) continue;
    shown.append(text.substr(copied, value->begin - copied)).append("***");
    at = copied = value->end;
  }
  return shown.append(text.substr(copied));
}

}  // namespace engine
