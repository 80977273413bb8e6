#pragma once

#include <filesystem>
#include <functional>
#include <string>

namespace desktop {

// The samples and the stand-in's `WebService` for hosts that run elsewhere, on one port of the
// loopback address: a host asks for a service's path, or for a sample's, below the same root.
struct OpenService {
  int port = 0;                   // 0: any free one
  std::filesystem::path data;     // for the service's state
  std::filesystem::path replies;  // see `WebService`

  // Serves for ever, and tells the root's address once it does. Throws when it can't have the port.
  void Run(const std::function<void(const std::string& root)>& started) const;
};

}  // namespace desktop
