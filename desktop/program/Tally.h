#pragma once

#include <string>

#include "engine/core/Ref.h"

namespace desktop {

class StandInHost;

// Counts what the child has done, as the course reports it.
class Tally : public engine::Object {
 public:
  explicit Tally(const StandInHost& host);

  // "10 modules, 78 stars, 6:46 minutes of lesson": the record tells the course's type.
  std::string Summary(const std::string& startRecord) const;
  double SecondsOfSilence() const;  // since the last report, but for the teacher's gestures

 private:
  const StandInHost& host_;
  int starsBefore_;
  int count_ = 0;
  double reportedAt_ = 0;
};

}  // namespace desktop
