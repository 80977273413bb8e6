#include "nimbra/games/beach/LowScorePages.h"

#include <algorithm>
#include <numeric>

#include "nimbra/framework/Logger.h"

namespace nimbra {
namespace {

bool HasTooFewScores(const BookScores& book, int count) {
  if (std::ssize(book.scores) >= count) return false;
  PrintError("sentence game round number is bigger than pages number");
  return true;
}

std::vector<int> FirstPages(size_t count) {
  std::vector<int> pages(count);
  std::iota(pages.begin(), pages.end(), 0);
  return pages;
}

std::vector<int> Repeated(const std::vector<int>& pages, int count) {
  std::vector<int> all;
  for (int i = 0; i < count && !pages.empty(); ++i) all.push_back(pages[i % pages.size()]);
  return all;
}

// Page 0 comes last, and of equal ones the earlier first.
std::vector<int> WorstFirst(const std::vector<float>& scores) {
  std::vector<int> pages = FirstPages(scores.size());
  std::ranges::stable_sort(pages, {}, [&](int page) { return std::pair(page == 0, scores[page]); });
  return pages;
}

std::vector<int> AtMost(std::vector<int> pages, size_t count) {
  pages.resize(std::min(pages.size(), count));
  return pages;
}

std::vector<int> WithoutCovers(std::vector<int> pages, const BookScores& book) {
  std::erase_if(pages, book.isCover);
  return pages;
}

}  // namespace

std::vector<int> GetLowScoreIndex(const BookScores& book, int count) {
  if (HasTooFewScores(book, count))
    return WithoutCovers(Repeated(FirstPages(book.scores.size()), count), book);
  if (book.range) return AtMost(WithoutCovers(*book.range, book), count);
  return WithoutCovers(AtMost(WorstFirst(book.scores), count), book);
}

std::vector<int> GetLowScoreIndex_LV(const BookScores& book, int count) {
  if (HasTooFewScores(book, count))
    return Repeated(WithoutCovers(FirstPages(book.scores.size()), book), count);
  const std::vector<int> range = book.range.value_or(std::vector<int>());
  // Of a short range only the length counts.
  if (!range.empty() && std::ssize(range) < count)
    return Repeated(WithoutCovers(FirstPages(range.size()), book), count);

  std::vector<float> scores = book.scores;
  for (const int page : FirstPages(scores.size()))
    if (std::ranges::count(range, page) > 0) scores[page] -= 1;
  return AtMost(WithoutCovers(WorstFirst(scores), book), count);
}

}  // namespace nimbra
