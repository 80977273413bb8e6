#include "nimbra/lesson/parts/ISpellAlphabet.h"

#include "engine/io/Format.h"

namespace nimbra {
namespace {

constexpr char kBlue[] = "00A1FF";
constexpr char kGray[] = "666666";

}  // namespace

std::string ISpellAlphabet::WithLitLetters(std::string_view word, int index, int length) {
  const std::u32string letters = DecodeUtf8(word);
  std::string text;
  for (int i = 0; i < std::ssize(letters); ++i) {
    const bool lit = i >= index && i < index + std::max(length, 1);
    text += Format("<color=#{0}>{1}</color>", lit ? kBlue : kGray, EncodeUtf8(letters[i]));
  }
  return text;
}

}  // namespace nimbra
