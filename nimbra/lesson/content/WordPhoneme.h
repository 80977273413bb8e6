#pragma once

#include <string>
#include <vector>

#include "engine/io/Json.h"

namespace nimbra {

// Letters of a word that are pronounced together, and how.
struct WordPhoneme {
  std::string Alphabets;
  std::vector<std::string> PhonemesList;

  bool operator==(const WordPhoneme&) const = default;
};

namespace PhonemesUtil {

// From [["c", ["K"]], ["at", ["AE", "T"]]]. A group of another shape is logged and ends the list.
std::vector<WordPhoneme> ConvertJsonToPhoneme(const engine::Json& json);

}  // namespace PhonemesUtil
}  // namespace nimbra
