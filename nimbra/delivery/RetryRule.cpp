/*
 * Weighs failures against one budget of patience and counts silent attempts apart.
 */
#include "nimbra/delivery/RetryRule.h"

#include "engine/io/Http.h"

namespace nimbra {

using engine::HttpOutcome;

bool DownloadAttempt::IsSilent() const { return outcome == HttpOutcome::Unreachable && !answered; }

bool RetryRule::TriesAgain(DownloadAttempt attempt) {
  if (attempt.IsSilent()) return ++silent_ < 3;
  silent_ = 0;
  if (attempt.gotFurther) patience_ = kPatience;
  // Both kinds draw on the same 60: two refusals leave 20, which the seventh unreachable attempt
  // uses up.
  if (attempt.outcome == HttpOutcome::Refused) {
    patience_ -= kPatience / 3;
  } else if (attempt.outcome == HttpOutcome::Unreachable) {
    patience_ -= kPatience / 20;
  } else {
    return false;
  }
  return patience_ > 0;
}

}  // namespace nimbra
