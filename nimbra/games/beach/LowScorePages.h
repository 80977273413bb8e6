// How the beach games choose `count` pages by the child's reading scores, which are one for each
// page of the book.
#pragma once

#include <functional>
#include <optional>
#include <vector>

namespace nimbra {

struct BookScores {
  std::vector<float> scores;
  std::optional<std::vector<int>> range;  // the module's, if it has entries
  std::function<bool(int page)> isCover;
};

// The range as it is given; without one, the worst read first. Covers take a round away.
std::vector<int> GetLowScoreIndex(const BookScores& book, int count);
// The worst read first, where a page of the range counts a whole point worse. Covers are passed
// over.
std::vector<int> GetLowScoreIndex_LV(const BookScores& book, int count);

}  // namespace nimbra
