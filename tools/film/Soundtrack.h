#pragma once

#include <optional>
#include <string>
#include <vector>

#include "tools/film/Script.h"
#include "tools/voice/Speech.h"

namespace film {

// All that is heard, and what the pictures must know of it.
class Soundtrack {
 public:
  struct Sound {
    std::string phoneme;  // "pau" between two words
    double share;         // of it that has passed
  };

  // The music is the script's own, unless a recording is named.
  Soundtrack(const Script& script, const std::string& recordedMusic);

  const std::vector<float>& Samples() const { return samples_; }
  float Loudness(int actor, double time) const;  // of that actor's voice, 0..1
  // What that actor's mouth is saying; nothing before and after its lines.
  std::optional<Sound> SoundAt(int actor, double time) const;

 private:
  struct Take {
    int actor;
    double from;
    tools::Speech speech;
  };
  const Take* TakeAt(int actor, double time) const;

  std::vector<Take> takes_;
  std::vector<float> samples_;
};

}  // namespace film
