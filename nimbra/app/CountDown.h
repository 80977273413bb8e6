#pragma once

#include <optional>

#include "nimbra/Engine.h"
#include "nimbra/framework/DateTimeUtil.h"

namespace nimbra {

class CountDownPanel;

// Watches for the begin of a live class and counts its last minute down, once for each course.
class CountDown : public Component {
 public:
  void Reset();  // for a new course

 private:
  void OnUpdate() override;

  Ref<CountDownPanel> panel_;
  bool opened_ = false;
  std::optional<DateTime> shownAt_;
};

}  // namespace nimbra
