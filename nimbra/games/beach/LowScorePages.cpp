#include "nimbra/games/beach/LowScorePages.h"

#include <algorithm>

#include "engine/core/InTurn.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/games/kit/LowScores.h"

namespace nimbra {
namespace {

std::vector<int> Repeated(const std::vector<int>& pages, int count) {
  std::vector<int> all;
  for (int i = 0; i < count && !pages.empty(); ++i) all.push_back(InTurn(pages, i));
  return all;
}

// But page 0 comes last.
std::vector<int> WorstFirst(const BookScores& book, const std::vector<int>& favoured = {}) {
  std::vector<int> pages = LowestFirst(book.scores, favoured);
  if (std::erase(pages, 0) > 0) pages.push_back(0);
  return pages;
}

std::vector<int> WithoutCovers(std::vector<int> pages, const BookScores& book) {
  std::erase_if(pages, book.isCover);
  return pages;
}

}  // namespace

std::vector<int> GetLowScoreIndex(const BookScores& book, int count) {
  if (HasTooFewScores(book.scores, count))
    return WithoutCovers(Repeated(Indexes(book.scores.size()), count), book);
  if (book.range) return AtMost(count, WithoutCovers(*book.range, book));
  return WithoutCovers(AtMost(count, WorstFirst(book)), book);
}

std::vector<int> GetLowScoreIndex_LV(const BookScores& book, int count) {
  if (HasTooFewScores(book.scores, count))
    return Repeated(WithoutCovers(Indexes(book.scores.size()), book), count);
  const std::vector<int> range = book.range.value_or(std::vector<int>());
  // Of a short range only the length counts, unless that means the cover alone.
  if (!range.empty() && std::ssize(range) < count) {
    const std::vector<int> first = WithoutCovers(Indexes(range.size()), book);
    return first.empty() ? WithoutCovers(range, book) : Repeated(first, count);
  }

  return AtMost(count, WithoutCovers(WorstFirst(book, range), book));
}

}  // namespace nimbra
