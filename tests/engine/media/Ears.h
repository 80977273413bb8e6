#pragma once

#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Ref.h"

struct ALCcontext_struct;
struct ALCdevice_struct;

namespace engine {

// Hears what an audible stage plays, on a device whose time passes with the frames of the test: a
// busy machine changes nothing.
class Ears : public Object {
 public:
  static constexpr int kRate = 48'000;

  explicit Ears(int channels = 2);
  ~Ears() override;

  // A frame in which the components are busy for so long before any sound is fed. As on a display,
  // the clock counts that only from the next frame on.
  void Frame(double busySeconds = 0);
  void Play(double seconds);

  std::vector<float> heard;  // the left side

 private:
  void Hear(double seconds);

  int channels_;
  ALCdevice_struct* device_;
  ALCcontext_struct* context_;
  double lastFrame_ = kFrameSeconds;
};

}  // namespace engine
