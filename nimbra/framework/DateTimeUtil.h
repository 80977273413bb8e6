#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string_view>

namespace nimbra {

// A moment as the device's clock shows it, in its time zone.
using DateTime = std::chrono::local_time<std::chrono::milliseconds>;

namespace DateTimeUtil {

DateTime LocalNow();
// Beyond the calendar's reach: its first or last moment.
DateTime GetDateTimeFromUnix(int64_t seconds);
// From a text of whole seconds since 1970; nothing if it is no such number.
std::optional<DateTime> GetTime(std::string_view timeStamp);
int64_t ConvertDateTimeInt(DateTime time);  // whole seconds since 1970

double SecondsBetween(DateTime from, DateTime to);
int HourOf(DateTime time);
std::chrono::year_month_day DateOf(DateTime time);

}  // namespace DateTimeUtil
}  // namespace nimbra
