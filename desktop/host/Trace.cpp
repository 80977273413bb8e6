/*
 * Listens to the stage's `HostLink` and writes each call to the host and each message from it as
 * it happens, stamped with the frame. Both handlers mask secrets before anything reaches `Write`.
 */
#include "desktop/host/Trace.h"

#include <stdexcept>

#include "engine/core/Secrets.h"
#include "engine/core/Stage.h"
#include "nimbra/host/HostLink.h"

namespace desktop {

using namespace nimbra;

Trace::Trace(const std::filesystem::path& file) : file_(file) {
  // Thrown before any handler is added, so a failed trace leaves none behind.
  if (!file_) throw std::runtime_error("can't write " + file.string());

  HostLink& link = Service<HostLink>();
  link.called.Add(this, [this](const HostCall& call) {
    Json arguments = Json::array();
    for (const HostArgument& argument : call.arguments) {
      // Each argument keeps its own JSON type, so numbers stay numbers; only strings are masked.
      std::visit([&](const auto& value) { arguments.push_back(value); }, argument);
      if (arguments.back().is_string()) arguments.back() = MaskSecrets(TextOf(arguments.back()));
    }
    Write({{"frame", Now().frame}, {"call", call.method}, {"args", arguments}});
  });
  link.received.Add(this, [this](const HostMessage& message) {
    Write({{"frame", Now().frame}, {"message", message.name}, {"text", MaskSecrets(message.text)}});
  });
}

// Flushed at once: a trace is wanted most when the program has died.
void Trace::Write(const Json& line) { file_ << WriteJson(line) << std::endl; }

}  // namespace desktop
