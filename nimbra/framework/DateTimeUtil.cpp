/*
 * Converts between Unix seconds and the device's local time. All conversions go through `Epoch`,
 * which reads the UTC offset anew at each call, so a round trip is exact only while the offset
 * stays the same.
 */
#include "nimbra/framework/DateTimeUtil.h"

#include <algorithm>
#include <charconv>

#include "engine/core/Clock.h"

namespace nimbra::DateTimeUtil {
namespace {

namespace chrono = std::chrono;

constexpr int64_t kEndOfYear9999 = 253'402'300'799;

// The start of 1970 in local time: with an offset of 28800 seconds it is 08:00 on 1 January.
DateTime Epoch() { return DateTime(chrono::seconds(engine::UtcOffsetSeconds())); }

}  // namespace

DateTime LocalNow() { return Epoch() + chrono::milliseconds(engine::UnixMilliseconds()); }

DateTime GetDateTimeFromUnix(int64_t seconds) {
  // Clamped before the addition, so that a huge number cannot overflow when it is turned into
  // milliseconds.
  return Epoch() + chrono::seconds(std::clamp(seconds, -kEndOfYear9999, kEndOfYear9999));
}

std::optional<DateTime> GetTime(std::string_view timeStamp) {
  int64_t seconds = 0;
  const char* end = timeStamp.data() + timeStamp.size();
  const std::from_chars_result read = std::from_chars(timeStamp.data(), end, seconds);
  // The number must fill the whole text: "12a", " 12", "+12" and an empty text all give nothing.
  if (read.ec != std::errc() || read.ptr != end) return std::nullopt;
  return GetDateTimeFromUnix(seconds);
}

int64_t ConvertDateTimeInt(DateTime time) {
  // Cuts towards zero: 1.9 seconds give 1, and -0.5 gives 0.
  return chrono::duration_cast<chrono::seconds>(time - Epoch()).count();
}

double SecondsBetween(DateTime from, DateTime to) {
  return chrono::duration<double>(to - from).count();
}

int HourOf(DateTime time) {
  return chrono::floor<chrono::hours>(time - chrono::floor<chrono::days>(time)).count();
}

chrono::year_month_day DateOf(DateTime time) {
  return chrono::year_month_day(chrono::floor<chrono::days>(time));
}

}  // namespace nimbra::DateTimeUtil
