/*
 * Replaces typographic signs by plain ones, one kind after the other.
 */
#include "nimbra/framework/Typewritten.h"

#include "engine/io/Format.h"

namespace nimbra {

std::string Typewritten(std::string text) {
  constexpr std::pair<const char*, const char*> kSigns[] = {
      {"“", "\""},  {"”", "\""},  {"‘", "'"},   {"’", "'"},
      {"—", " - "}, {"–", " - "}, {"…", "..."}, {"\u00a0", " "}};
  // Spaces already around a dash stay, so "a — b" gets two on each side.
  for (const auto& [sign, typed] : kSigns) text = engine::Replace(text, sign, typed);
  return text;
}

}  // namespace nimbra
