#pragma once

#include <string_view>
#include <vector>

namespace tools {

// One channel at `kSampleRate`. Everything made here starts and ends in silence.
using Samples = std::vector<float>;

struct Instrument {
  std::string_view name;
  float ring;  // seconds for which a note of a tune sounds on after its beat
  Samples (*play)(float pitch, float seconds);
};

const Instrument* FindInstrument(std::string_view name);

Samples Slide(float from, float to, float seconds);
Samples Boing(float pitch, float seconds);
Samples Whoosh(float from, float to, float seconds);
Samples Tap(float pitch, float seconds);

}  // namespace tools
