#pragma once

#include <string>

#include "nimbra/framework/DateTimeUtil.h"

namespace nimbra {

// By which the teacher greets a child and says goodbye.
inline std::string PartOfDay(DateTime time) {
  const int hour = DateTimeUtil::HourOf(time);
  if (hour < 4 || hour >= 18) return "evening";
  return hour < 12 ? "morning" : "afternoon";
}

}  // namespace nimbra
