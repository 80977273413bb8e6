#include "nimbra/lesson/parts/StarRule.h"

#include <algorithm>
#include <utility>

#include "nimbra/framework/Const.h"

namespace nimbra {
namespace {

constexpr float kLowestReading = -5;  // what lies below is the recogniser's status

}  // namespace

StarRule::Verdict StarRule::Judge(float score) {
  const Const& marks = Const::S();
  const bool first = std::exchange(isFirstAnswer, false);
  if (strict ? score > marks.RIGHT_SCORE : score >= marks.RIGHT_SCORE) {
    failures = 0;
    return {.stars = score >= marks.THRESHOLD3 ? 3 : 2, .passed = true, .over = true};
  }
  if (forgivesSilence && first && score < kLowestReading) return {.muted = true};
  if (++failures < tries) return {.stars = failures > 1 ? 1 : 0};
  failures = 0;
  return {.stars = 1, .over = true};
}

void StarRule::TakeBackFailure() { failures = std::max(failures - 1, 0); }

void StarRule::NextItem() {
  failures = 0;
  isFirstAnswer = true;
}

}  // namespace nimbra
