#pragma once

#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace tools {

// Of everything that the tools make. Its level leaves room for a voice, music and a sound at once,
// at some -16 LUFS together.
inline constexpr int kSampleRate = 24'000;
inline constexpr float kLevel = 0.7f;

// Only what lies around a peak that would rise above `most` is turned down.
void Amplify(std::vector<float>& samples, float gain, float most);

struct Speaker {
  // "teacher", "man", "child" or "mascot".
  static std::optional<Speaker> Named(std::string_view name);

  std::string name = "teacher";
  bool slow = false;  // as for somebody who learns the line
  float pace = 1;     // any other one is no recording's, but a computer's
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
  bool IsHeard() const;  // no, if a microphone was off
};

// The line's recording, see Recordings.h. If there is none, flite speaks it, and hurries where it
// would need more than `most` seconds.
//
// What stands between slashes is sounds in ARPAbet, not words: "/SH/", "/K AE T/". Letters before
// the first slash are only for the eye: "A, a/AE/, apple".
Speech Speak(const std::string& text, const Speaker& speaker,
             float most = std::numeric_limits<float>::infinity());

}  // namespace tools
