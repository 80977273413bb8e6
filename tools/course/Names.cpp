#include "tools/course/Names.h"

#include <algorithm>
#include <numeric>
#include <utility>
#include <vector>

namespace course {

size_t Difference(const std::string& one, const std::string& other) {
  std::vector<size_t> before, above, row(other.size() + 1);
  std::iota(row.begin(), row.end(), 0);
  for (size_t i = 0; i < one.size(); ++i) {
    before = std::exchange(above, row);
    row[0] = i + 1;
    for (size_t j = 0; j < other.size(); ++j) {
      row[j + 1] = std::min({above[j] + (one[i] != other[j]), above[j + 1] + 1, row[j] + 1});
      const bool swapped = i > 0 && j > 0 && one[i] == other[j - 1] && one[i - 1] == other[j];
      if (swapped) row[j + 1] = std::min(row[j + 1], before[j - 1] + 1);
    }
  }
  return row.back();
}

}  // namespace course
