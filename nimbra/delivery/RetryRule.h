#pragma once

#include "engine/io/Http.h"

namespace nimbra {

// How one attempt at a file has ended.
struct DownloadAttempt {
  engine::HttpOutcome outcome;  // a file with the wrong digest counts as `Refused`
  bool answered = false;        // its server was there, if only with trouble or half an answer
};

// Whether a queued file is asked for again. It is given up when it has been refused three times, or
// has failed twenty times otherwise, which leaves a server about a minute to recover. Silence is no
// failure of the file while the whole network may be away.
class RetryRule {
 public:
  static constexpr float kSecondsBetween = 3;

  bool TriesAgain(DownloadAttempt attempt, bool networkIsThere) {
    if (attempt.outcome == engine::HttpOutcome::Refused) {
      patience_ -= kPatience / 3;
    } else if (attempt.outcome != engine::HttpOutcome::Unreachable) {
      return false;
    } else if (attempt.answered || networkIsThere) {
      patience_ -= kPatience / 20;
    }
    return patience_ > 0;
  }

 private:
  static constexpr int kPatience = 60;
  int patience_ = kPatience;
};

}  // namespace nimbra
