// The least that a C++ app needs to run the system: here it asks for the exit at once.
#include <cstdio>
#include <filesystem>

#include "engine/core/Stage.h"
#include "engine/draw/Display.h"
#include "nimbra/app/App.h"
#include "nimbra/host/HostLink.h"

struct Host : nimbra::Host {
  void Call(const nimbra::HostCall& call) override {
    if (call.method == "InitApp") engine::Service<nimbra::HostLink>().Send("ExitApp", "bye");
    if (call.method == "NimbraToNative") exitCode = call.Text(0);
  }
  std::string Ask(const std::string&) override { return {}; }

  std::string exitCode;
};

int main() {
  Host host;
  const std::filesystem::path resources = NIMBRA_RESOURCES, home = "home";

  engine::Stage stage({.resources = resources, .home = home, .audible = true});
  nimbra::HostLink& link = engine::Service<nimbra::HostLink>();  // for any thread
  link.Connect(&host);
  engine::Display display({.kind = engine::Display::Kind::None});
  nimbra::StartApp();
  while (host.exitCode.empty() && display.Frame()) {
  }

  std::puts(host.exitCode.c_str());
}
