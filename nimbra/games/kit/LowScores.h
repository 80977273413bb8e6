// For the games that play what the child has read worst.
#pragma once

#include <vector>

namespace nimbra {

bool HasTooFewScores(const std::vector<float>& scores, int rounds);  // and logs it

// The positions of the scores, the lowest first; of equal ones, the earlier. A favoured position
// counts a whole point lower.
std::vector<int> LowestFirst(std::vector<float> scores, const std::vector<int>& favoured = {});

}  // namespace nimbra
