#pragma once

#include <functional>
#include <map>
#include <ostream>
#include <string>
#include <vector>

#include "nimbra/Engine.h"
#include "nimbra/host/Host.h"

namespace nimbra {

// A host that keeps all it hears and does only what the test says.
//
//   host.On("Eval", [this](const HostCall&) { host.Send("DidStartRecording"); });
//   host.Serve("nimbra/kestovo/config", R"({"code": 0})");
//   EXPECT_EQ(host.Heard("CourseEnd").at(0).Int(0), 2);
class ScriptedHost : public Host {
 public:
  using Reaction = std::function<void(const HostCall&)>;

  // The message arrives at the start of the next frame.
  void Send(const std::string& message, const std::string& text = {});
  // Reacts to every call of that method, in place of what was done before.
  void On(const std::string& method, Reaction reaction);
  // Answers every web-service request for that path, whatever its query.
  void Serve(const std::string& path, const std::string& response, bool success = true);
  // Answers one "GetRequest" or "PostRequest" that was heard.
  void Respond(const HostCall& request, const std::string& response, bool success = true);

  std::vector<HostCall> Heard(const std::string& method) const;
  int Count(const std::string& method) const { return static_cast<int>(Heard(method).size()); }
  // The methods called, in order; with a list, only those on it.
  std::vector<std::string> Methods(const std::vector<std::string>& among = {}) const;

  std::vector<HostCall> calls;  // without the questions that `answers` holds
  // To "getCachePath", "getAppVersion" and "getSystemVersion".
  std::map<std::string, std::string> answers;
  Ref<Host> understudy;  // gets what the script leaves open

  void Call(const HostCall& call) override;
  std::string Ask(const std::string& method) override;

 private:
  std::map<std::string, Reaction> reactions_;
  std::map<std::string, Reaction> endpoints_;
};

void PrintTo(const HostCall& call, std::ostream* out);

}  // namespace nimbra
