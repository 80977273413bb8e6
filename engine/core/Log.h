#pragma once

#include <exception>
#include <string_view>

namespace engine {

enum class Severity { Info, Warning, Error };

// Lines go to the listeners of `Stage::logged`, and to the standard error stream from the stage's
// `printFrom` upwards, with their secrets masked. For the frame's thread only.
void Log(Severity severity, std::string_view line);
inline void LogInfo(std::string_view line) { Log(Severity::Info, line); }
inline void LogWarning(std::string_view line) { Log(Severity::Warning, line); }
inline void LogError(std::string_view line) { Log(Severity::Error, line); }
void LogException(const std::exception& error);

// Runs somebody else's code: an exception ends that call and is logged.
template <class Call>
void Guarded(Call&& call) {
  try {
    call();
  } catch (const std::exception& error) {
    LogException(error);
  }
}

}  // namespace engine
