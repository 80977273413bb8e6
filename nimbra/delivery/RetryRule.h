#pragma once

namespace engine {
enum class HttpOutcome;
}

namespace nimbra {

// How one attempt at a file has ended.
struct DownloadAttempt {
  engine::HttpOutcome outcome;  // a file with the wrong digest counts as `Refused`
  bool answered = false;        // its server was there, if only with trouble or half an answer
  bool gotFurther = false;      // less of the file is missing than ever

  bool IsSilent() const;
};

// Whether a queued file is asked for again. It is given up after three refusals, after three silent
// attempts in a row at a server that has answered nothing else, or after twenty other failures,
// which leave a server about a minute to recover. They are counted anew after one that got further.
// Silence is no failure of the file while the whole network may be away: such an attempt is put to
// this rule only once the network has been seen after it, and as `answered` if its server has been.
class RetryRule {
 public:
  static constexpr float kSecondsBetween = 3;

  bool TriesAgain(DownloadAttempt attempt);

 private:
  static constexpr int kPatience = 60;
  int patience_ = kPatience;
  int silent_ = 0;
};

}  // namespace nimbra
