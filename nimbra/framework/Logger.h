#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/io/Format.h"
#include "nimbra/Engine.h"

namespace nimbra {

// One line on its way to the engine's log. Most callers want the three functions below.
class Logger {
 public:
  enum class LogLevel { LOG, WARNNING, ERROR };
  static LogLevel& Level();  // lines below it are not printed

  explicit Logger(std::string log) : LogMessage(std::move(log)) {}

  Logger& AsLog() { return As(LogLevel::LOG); }
  Logger& AsWarnning() { return As(LogLevel::WARNNING); }
  Logger& AsError() { return As(LogLevel::ERROR); }
  Logger& DoColor(std::optional<Color> co);

  // Without arguments the message stays as it is, braces included.
  template <class... Args>
  Logger& Format(const Args&... paras) {
    if constexpr (sizeof...(paras) > 0) formatted_ = engine::Format(LogMessage, paras...);
    return *this;
  }
  const std::string& ToString() const { return formatted_ ? *formatted_ : LogMessage; }

  void Print() const;
  void PrintWarnning() { AsWarnning().Print(); }
  void PrintError() { AsError().Print(); }

  const std::string LogMessage;
  LogLevel level = LogLevel::LOG;
  std::optional<Color> color;  // for whoever shows the line; never a part of its text

 private:
  Logger& As(LogLevel newLevel);

  std::optional<std::string> formatted_;
};

template <class... Args>
Logger ToLogFormat(std::string_view pattern, const Args&... args) {
  return Logger(std::string(pattern)).Format(args...);
}
template <class... Args>
Logger ToLogFormat(std::string_view pattern, Color color, const Args&... args) {
  return ToLogFormat(pattern).Format(args...).DoColor(color);
}
inline Logger ToLog(std::string_view text) { return ToLogFormat(text); }
inline Logger ToLog(std::string_view text, Color color) { return ToLogFormat(text, color); }

// `Print("Exit Scene:{0}", name)`. A colour may stand before the arguments.
template <class... Args>
void Print(std::string_view pattern, const Args&... args) {
  ToLogFormat(pattern, args...).Print();
}
template <class... Args>
void PrintWarnning(std::string_view pattern, const Args&... args) {
  ToLogFormat(pattern, args...).PrintWarnning();
}
template <class... Args>
void PrintError(std::string_view pattern, const Args&... args) {
  ToLogFormat(pattern, args...).PrintError();
}

}  // namespace nimbra
