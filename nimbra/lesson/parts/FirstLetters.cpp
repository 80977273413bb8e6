/*
 * Picks the letters that can be offered as wrong choices beside a word's first one, in
 * alphabetical order. It starts from the whole alphabet and strikes out the letter itself, its
 * soundalikes and those that IsRuder objects to.
 */
#include "nimbra/lesson/parts/FirstLetters.h"

#include "engine/io/Format.h"
#include "nimbra/Engine.h"
#include "nimbra/lesson/parts/Misspell.h"

namespace nimbra {
namespace {

// clang-format off
constexpr struct {
  std::string_view beginning, soundsLike;
} kSoundalikes[] = {{"c", "kqs"}, {"k", "cq"}, {"q", "ck"}, {"s", "c"}, {"g", "j"}, {"j", "g"},
                    {"kn", "n"},  {"gn", "n"}, {"wr", "r"}, {"ph", "f"}, {"x", "ez"}, {"who", "h"},
                    {"ho", "o"},  {"on", "w"}, {"u", "yo"}, {"eu", "y"}, {"e", "i"},  {"ei", "a"},
                    {"ai", "e"},  {"al", "o"}, {"au", "o"}, {"aw", "o"}, {"ou", "a"}, {"ow", "a"},
                    {"o", "u"},   {"i", "e"}};
// clang-format on

}  // namespace

std::string OtherFirstLetters(std::string_view word) {
  const std::string name = ToLower(word);
  std::string taken = name.substr(0, 1);
  // All beginnings that fit add up: "knee" matches both "k" and "kn", so k, c, q and n are taken.
  for (const auto& [beginning, soundsLike] : kSoundalikes)
    if (name.starts_with(beginning)) taken += soundsLike;

  std::string letters = "abcdefghijklmnopqrstuvwxyz";
  std::erase_if(letters, [&](char letter) {
    return taken.find(letter) != taken.npos ||
           IsRuder(std::string(name).replace(0, 1, 1, letter), name);
  });
  // Asked of `word`, since `name` is already in lower case.
  const bool isCapital = !word.empty() && word[0] >= 'A' && word[0] <= 'Z';
  return isCapital ? ToUpper(letters) : letters;
}

}  // namespace nimbra
