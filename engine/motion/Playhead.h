#pragma once

#include <cstdint>

#include "engine/core/Completion.h"
#include "engine/core/Component.h"

namespace engine {

// Whoever waits for an animation believes its length: a file that states more seconds is broken.
inline constexpr float kLongestAnimation = 600;

// Where an animation stands in its time, which marks it has just passed, and when it has ended.
class Playhead {
 public:
  // The stretch of time that one step has covered.
  struct Stretch {
    double from, to;
    float period;  // 0 unless it loops
    bool withStart;

    bool Passes(float mark) const;
  };

  ~Playhead() { done_.Cancel(); }

  // Cancels what played before. Nobody waits for an animation that can't be seen: if `player`'s
  // object is still hidden in the next frame, it counts as complete.
  Completion Start(const Component& player, float length, bool loops, float time = 0);
  void Stop();  // back to 0; it may run again, but reports nothing any more
  void Seek(float time);

  // Negative seconds run backwards. `pass` is told the stretch before the end is reported, and may
  // start something else.
  void Advance(float seconds, const std::function<void(const Stretch&)>& pass);

  float Length() const { return length_; }
  float Elapsed() const { return static_cast<float>(time_); }  // goes on beyond the length
  float Time() const;                                          // within the animation
  bool Finished() const { return finished_; }                  // a loop too, after its first round
  uint32_t Turn() const { return turn_; }                      // changes with each start and stop

 private:
  double time_ = 0;
  float length_ = 0;
  bool loops_ = false;
  bool fresh_ = true;
  bool finished_ = false;
  uint32_t turn_ = 0;
  Completion done_;
};

}  // namespace engine
