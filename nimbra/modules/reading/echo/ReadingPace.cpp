/*
 * Moves a runner along the track in each update, towards a goal that is either the far end or the
 * share of the line read so far.
 */
#include "nimbra/modules/reading/echo/ReadingPace.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Fields.h"
#include "nimbra/lesson/book/UISubtitle.h"

namespace nimbra {
namespace {

constexpr float kBehindTheChild = 0.8f;  // of the way in a second
constexpr float kLeaps = 6, kLeapHeight = 12;

}  // namespace

void ReadingPace::Describe(Fields& fields) { fields("Slow", Slow)("Fast", Fast); }

void ReadingPace::Cross(bool slowly, float seconds, float size) {
  runner_ = slowly ? Slow : Fast;
  Slow->SetActive(slowly);
  Fast->SetActive(!slowly);
  runner_->SetLocalScale(size);
  line_ = nullptr;
  share_ = 0;
  // The lower bound keeps the division sound for a reading of no length. A reading of 4 seconds
  // gives 0.25 of the way in a second.
  speed_ = 1 / std::max(seconds, 0.1f);
}

void ReadingPace::Follow(UISubtitle* line) {
  line_ = line;
  line->ShareRead = 0;
  share_ = 0;
  speed_ = kBehindTheChild;
}

void ReadingPace::OnUpdate() {
  if (!runner_) return;
  float goal = line_ ? line_->ShareRead : 1;
  // Rounds down to whole leaps: 0.4 * 6 = 2.4 becomes 2 / 6. The small addition keeps a product
  // just under a whole number from losing a leap.
  if (runner_ == Fast) goal = std::floor(goal * kLeaps + 0.01f) / kLeaps;  // never in the air
  // The share never falls, even if the goal does.
  share_ = std::max(share_, std::min(share_ + speed_ * Now().delta, goal));
  const float leap = std::abs(std::sin(std::numbers::pi_v<float> * kLeaps * share_));
  const Rect track = object->LocalRect();
  runner_->SetLocalPosition({Lerp(track.min.x, track.max.x, share_),
                             track.min.y + (runner_ == Fast ? kLeapHeight * leap : 0), 0});
}

}  // namespace nimbra
