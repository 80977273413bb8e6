#include "engine/draw/gl/Intake.h"

namespace engine {

// Nobody waits for long: each further frame takes half as much again. What goes on taking much is
// held up no more.
void Intake::Begin(bool takesAll) {
  constexpr size_t kMostAtFirst = 3 << 20;
  if (!isWhole_) most_ += most_ / 2;
  if (isWhole_ && bytes_ <= kMostAtFirst) most_ = kMostAtFirst;
  bytes_ = 0;
  isWhole_ = true;
  takesAll_ = takesAll;
}

bool Intake::HasRoomFor(size_t bytes) {
  return isWhole_ = isWhole_ && (takesAll_ || bytes_ == 0 || bytes_ + bytes <= most_);
}

}  // namespace engine
