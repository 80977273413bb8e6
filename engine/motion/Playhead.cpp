#include "engine/motion/Playhead.h"

#include "engine/core/SceneObject.h"
#include "engine/motion/Tween.h"

namespace engine {
namespace {

// Frame lengths don't add up exactly, and an end must not slip into the next frame for that.
constexpr double kSlack = 1e-4;

}  // namespace

bool Playhead::Stretch::Passes(float mark) const {
  // Backwards is forwards in a mirror.
  const double sign = to < from ? -1 : 1;
  const double start = sign * from + (withStart ? -kSlack : kSlack);
  const double end = sign * to + kSlack;
  double at = sign * mark;
  if (period > 0 && at <= start) at += period * (std::floor((start - at) / period) + 1);
  return at > start && at <= end;
}

Completion Playhead::Start(const Component& player, float length, bool loops, float time) {
  Stop();
  length_ = length;
  loops_ = loops && length > 0;
  time_ = time;
  done_ = Completion::Pending();
  if (!player.object->IsShown()) {
    Tween::Value(&player, 0, 0, 0, [&player, done = done_](float) {
      if (!player.object->IsShown()) done.Complete();
    });
  }
  return done_;
}

void Playhead::Stop() {
  done_.Cancel();
  ++turn_;
  Seek(0);
}

void Playhead::Seek(float time) {
  time_ = time;
  fresh_ = true;
  finished_ = false;
}

void Playhead::Advance(float seconds, const std::function<void(const Stretch&)>& pass) {
  if (seconds == 0) return;
  // One that has run out turns round at its end.
  if (!loops_ && (seconds < 0 ? time_ > length_ : time_ < 0)) time_ = Time();
  const Stretch stretch{time_, time_ + seconds, loops_ ? length_ : 0, std::exchange(fresh_, false)};
  time_ = stretch.to;
  finished_ = seconds > 0 ? time_ + kSlack >= length_ : time_ <= kSlack;

  const Completion ending = finished_ ? done_ : Completion();
  pass(stretch);
  ending.Complete();
}

float Playhead::Time() const {
  if (loops_) return static_cast<float>(time_ - length_ * std::floor(time_ / length_));
  return time_ + kSlack >= length_ ? length_ : static_cast<float>(std::max(time_, 0.0));
}

}  // namespace engine
