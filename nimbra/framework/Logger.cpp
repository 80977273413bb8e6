/*
 * Keeps the level below which lines are dropped and passes the others to the engine's log.
 */
#include "nimbra/framework/Logger.h"

#include "engine/core/Log.h"
#include "engine/core/Stage.h"

namespace nimbra {
namespace {

struct Threshold {
  Logger::LogLevel level = Logger::LogLevel::LOG;
};

// Indexed by LogLevel, so the order of both must agree.
constexpr Severity kSeverities[] = {Severity::Info, Severity::Warning, Severity::Error};

}  // namespace

Logger::LogLevel& Logger::Level() { return Service<Threshold>().level; }

Logger& Logger::As(LogLevel newLevel) {
  level = newLevel;
  return *this;
}

Logger& Logger::DoColor(std::optional<Color> co) {
  if (co) color = co;
  return *this;
}

void Logger::Print() const {
  // Without a stage there is no level to ask for, so the line is printed.
  if (Stage::CurrentOrNull() && level < Level()) return;
  Log(kSeverities[static_cast<int>(level)], ToString());
}

}  // namespace nimbra
