#pragma once

#include <chrono>
#include <list>
#include <string>

#include "nimbra/host/HostLink.h"

namespace nimbra {

// Says in the log, once each, which answers the host has owed for ten seconds by the wall clock. It
// changes nothing else: the waits have no limit. A service of the stage.
class OwedAnswers : public Object {
 public:
  OwedAnswers();

  std::chrono::seconds patience{10};

 private:
  using Clock = std::chrono::steady_clock;

  struct Debt {
    std::string message;  // that pays it
    std::string number;   // of a web request
    std::string question;
    Clock::time_point since = Clock::now();
  };

  void Note(const HostCall& call);
  void Strike(const HostMessage& message);
  void Remind();

  std::list<Debt> debts_;
};

}  // namespace nimbra
