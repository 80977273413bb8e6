#include "nimbra/learner/LearningEventPayload.h"

#include <charconv>
#include <cmath>
#include <cstdio>

#include "engine/io/Format.h"

namespace nimbra {
namespace {

constexpr char kWhiteSpace[] = " \t\r\n";

std::string EscapedUnit(unsigned unit) {
  char escape[16];
  std::snprintf(escape, sizeof escape, "\\u%04X", unit);
  return escape;
}

std::string Escaped(char32_t character) {
  constexpr std::u32string_view kSpecial = U"\"\\\b\t\n\f\r";
  constexpr std::string_view kLetters = "\"\\btnfr";
  if (const size_t at = kSpecial.find(character); at != kSpecial.npos) return {'\\', kLetters[at]};
  if (character >= 0x20 && character <= 0x7E) return {static_cast<char>(character)};
  if (character <= 0xFFFF) return EscapedUnit(character);
  const unsigned beyond = character - 0x10000;
  return EscapedUnit(0xD800 + (beyond >> 10)) + EscapedUnit(0xDC00 + (beyond & 0x3FF));
}

std::string Write(std::nullopt_t) { return "null"; }
std::string Write(bool truth) { return truth ? "true" : "false"; }
std::string Write(int64_t number) { return std::to_string(number); }

std::string Write(double number) {
  if (!std::isfinite(number)) return "null";
  char digits[32];
  char* end = std::to_chars(digits, std::end(digits), number, std::chars_format::general, 15).ptr;
  const std::string text = engine::ToUpper(std::string_view(digits, end));
  return text.find_first_of(".E") == text.npos ? text + ".0" : text;
}

std::string Write(std::string_view text) {
  std::string quoted = "\"";
  for (const char32_t character : engine::DecodeUtf8(text)) quoted += Escaped(character);
  return quoted + "\"";
}

}  // namespace

LearningEventPayload::LearningEventPayload(std::initializer_list<Member> members) {
  for (const Member& member : members) Add(member);
}

void LearningEventPayload::Add(const Member& member) {
  if (!members_.empty()) members_ += ',';
  members_ += Write(member.key) + ":";
  members_ += std::visit([](auto value) { return Write(value); }, member.value);
}

std::string LearningEventPayload::AppendedTo(std::string object) const {
  const size_t end = object.find_last_not_of(kWhiteSpace);
  if (end == object.npos || end == 0 || object[end] != '}') return object;
  const size_t last = object.find_last_not_of(kWhiteSpace, end - 1);
  if (last == object.npos) return object;
  return object.insert(end, (object[last] == '{' ? "" : ",") + members_);
}

}  // namespace nimbra
