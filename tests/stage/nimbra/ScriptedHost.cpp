/*
 * Stands between the app and its host, records the calls and lets a test script the answers. A
 * call goes to the first taker: a reaction set by On, then for web requests an endpoint set by
 * Serve, then the understudy if there is one. Questions put through Ask are answered but not
 * recorded.
 */
#include "tests/stage/nimbra/ScriptedHost.h"

#include <algorithm>
#include <iterator>
#include <nlohmann/json.hpp>

#include "engine/core/Stage.h"
#include "nimbra/host/HostLink.h"

namespace nimbra {

void ScriptedHost::Send(const std::string& message, const std::string& text) {
  Service<HostLink>().Send(message, text);
}

void ScriptedHost::On(const std::string& method, Reaction reaction) {
  reactions_[method] = std::move(reaction);
}

void ScriptedHost::Serve(const std::string& path, const std::string& response, bool success) {
  // The lambda outlives this call, so it keeps its own copies of the response and the flag.
  endpoints_[path] = [=, this](const HostCall& request) { Respond(request, response, success); };
}

void ScriptedHost::Respond(const HostCall& request, const std::string& response, bool success) {
  Service<HostLink>().Respond(request, success, response);
}

std::vector<HostCall> ScriptedHost::Heard(const std::string& method) const {
  std::vector<HostCall> heard;
  std::copy_if(calls.begin(), calls.end(), std::back_inserter(heard),
               [&](const HostCall& call) { return call.method == method; });
  return heard;
}

std::vector<std::string> ScriptedHost::Methods(const std::vector<std::string>& among) const {
  std::vector<std::string> methods;
  for (const HostCall& call : calls) {
    if (among.empty() || std::count(among.begin(), among.end(), call.method)) {
      methods.push_back(call.method);
    }
  }
  return methods;
}

void ScriptedHost::Call(const HostCall& call) {
  // Recorded before any reaction runs, so a reaction that counts calls finds its own among them.
  calls.push_back(call);
  if (const auto reaction = reactions_.find(call.method); reaction != reactions_.end()) {
    // A copy is run, so a reaction may replace itself through On while it is still running.
    return Reaction(reaction->second)(call);
  }
  if (call.method == "GetRequest" || call.method == "PostRequest") {
    // The query is cut off: "/a?b=1" looks up "/a". Without a '?' the whole address is the key.
    const auto endpoint = endpoints_.find(call.Text(0).substr(0, call.Text(0).find('?')));
    if (endpoint != endpoints_.end()) return endpoint->second(call);
  }
  if (understudy) understudy->Call(call);
}

std::string ScriptedHost::Ask(const std::string& method) {
  if (const auto answer = answers.find(method); answer != answers.end()) return answer->second;
  return understudy ? understudy->Ask(method) : "";
}

void PrintTo(const HostCall& call, std::ostream* out) {
  *out << call.method << '(';
  for (const char* separator = ""; const HostArgument& argument : call.arguments) {
    // Going through JSON puts texts in quotes and escapes them, so the text "1" and the number 1
    // print differently.
    std::visit([&](const auto& value) { *out << separator << nlohmann::json(value); }, argument);
    separator = ", ";
  }
  *out << ')';
}

}  // namespace nimbra
