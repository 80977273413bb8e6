#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <thread>

namespace httplib {
class Server;
}

namespace desktop {

// Serves the files below a folder, and their `CourseCatalogue`, over HTTP on a free port of the
// loopback address.
class SampleServer {
 public:
  static constexpr char kHostName[] = "samples.test";
  // How courses and replies write the address of a file.
  static std::string Address(const std::string& path);

  explicit SampleServer(std::filesystem::path folder);  // throws when it gets no port
  ~SampleServer();

  int Port() const { return port_; }
  // For a client that does not know where `kHostName` leads. Other addresses stay as they are.
  std::string Resolved(const std::string& address) const;

 private:
  std::unique_ptr<httplib::Server> server_;
  int port_ = 0;
  std::thread thread_;
};

}  // namespace desktop
