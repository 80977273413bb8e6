#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace tools {

// Of everything that the tools make. Its level leaves room for a voice, music and a sound at once,
// at some -16 LUFS together.
inline constexpr int kSampleRate = 24'000;
inline constexpr float kLevel = 0.7f;

struct Speaker {
  enum class Throat { Woman, Man };

  Throat throat = Throat::Woman;
  float pitch = 1;  // of the throat's own; the vowels stay as they are
  float pace = 1;   // below 1 is slower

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

// What stands between slashes is sounds in ARPAbet, not words: "/SH/", "/K AE T/". Letters before
// the first slash are only for the eye: "A, a/AE/, apple".
Speech Speak(const std::string& text, const Speaker& speaker);

}  // namespace tools
