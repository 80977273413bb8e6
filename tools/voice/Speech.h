#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace tools {

inline constexpr int kSampleRate = 24'000;  // of everything that the tools make

struct Speaker {
  enum class Throat { Woman, Man };

  Throat throat = Throat::Woman;
  float lift = 1;  // raises pitch and timbre together: a smaller person
  float pace = 1;  // below 1 is slower

  // "teacher", "man", "child" or "mascot".
  static std::optional<Speaker> Named(std::string_view name);
};

struct Phoneme {
  std::string name;  // ARPAbet in lower case without stress ("hh", "ax", "ow"); "pau" is silence
  float start = 0;   // in seconds
  float end = 0;
};

struct Speech {
  std::vector<float> samples;     // one channel at `kSampleRate`; see engine/media/Wav.h
  std::vector<Phoneme> phonemes;  // they follow each other without a gap

  float Length() const { return static_cast<float>(samples.size()) / kSampleRate; }
};

// A text between slashes is sounds in ARPAbet, not words: "/SH/", "/K AE T/".
Speech Speak(const std::string& text, const Speaker& speaker);

}  // namespace tools
