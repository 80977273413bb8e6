#include "nimbra/games/kit/LowScores.h"

#include <algorithm>

#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"

namespace nimbra {

bool HasTooFewScores(const std::vector<float>& scores, int rounds) {
  if (std::ssize(scores) >= rounds) return false;
  PrintError("sentence game round number is bigger than pages number");
  return true;
}

std::vector<int> LowestFirst(std::vector<float> scores, const std::vector<int>& favoured) {
  std::vector<int> positions = Indexes(scores.size());
  for (const int position : positions) {
    if (std::ranges::count(favoured, position) > 0) scores[position] -= 1;
  }
  std::ranges::stable_sort(positions, {}, [&](int position) { return scores[position]; });
  return positions;
}

}  // namespace nimbra
