#pragma once

#include <cstddef>

namespace engine {

// How much one picture of the screen brings to the graphics card: what is new takes some 3 ms a
// megabyte. A new screen that needs more is not whole before the next frames, and the last picture
// stays so long. A service of the stage.
class Intake {
 public:
  void Begin(bool takesAll);  // all: for a picture that is wanted now
  void Add(size_t bytes) { bytes_ += bytes; }
  bool HasRoomFor(size_t bytes);  // if not, it has to be left out
  bool IsWhole() const { return isWhole_; }

 private:
  size_t bytes_ = 0, most_ = 0;
  bool isWhole_ = true, takesAll_ = false;
};

}  // namespace engine
