#include "desktop/host/SampleServer.h"

#include <httplib.h>

#include <algorithm>
#include <fstream>
#include <system_error>

#include "desktop/host/CourseCatalogue.h"
#include "desktop/host/Loopback.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"

namespace desktop {
namespace {

constexpr char kLoopback[] = "127.0.0.1";
constexpr int kWorkers = 4;
constexpr int64_t kPiece = 256 << 10;
constexpr char kBytes[] = "application/octet-stream";  // which is never compressed

// A whole film in memory would count as the lesson's, which plays in the same process.
void SendInPieces(const std::filesystem::path& file, httplib::Response& reply) {
  const auto send = [stream = std::make_shared<std::ifstream>(file, std::ios::binary)](
                        size_t from, size_t count, httplib::DataSink& sink) {
    std::string piece(std::min<size_t>(count, kPiece), '\0');
    stream->seekg(from).read(piece.data(), piece.size());
    return stream->good() && sink.write(piece.data(), piece.size());
  };
  reply.set_content_provider(engine::FileSize(file), kBytes, send);
}

void Serve(const std::filesystem::path& folder, const httplib::Request& request,
           httplib::Response& reply) {
  const auto file = engine::Below(folder, request.path);
  if (file && engine::FileExists(*file) && engine::FileSize(*file) > kPiece)
    return SendInPieces(*file, reply);

  std::optional<std::string> bytes = CourseCatalogue(folder).Answer(request.path, request.params);
  if (!bytes) {
    reply.status = 404;
    return;
  }
  reply.body = std::move(*bytes);
  reply.set_header("Content-Type", kBytes);
}

}  // namespace

int Bind(httplib::Server& server, int port) {
  server.new_task_queue = [] { return new httplib::ThreadPool(kWorkers); };
  server.set_keep_alive_max_count(1);  // an idle connection would hold a worker, and the end
  server.set_tcp_nodelay(true);
  socket_t listener = INVALID_SOCKET;
  server.set_socket_options([&listener](socket_t socket) {
    listener = socket;
    const int yes = 1;  // else nobody gets a port for a minute after its last connection
    ::setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  });
  const int found = port == 0                              ? server.bind_to_any_port(kLoopback)
                    : server.bind_to_port(kLoopback, port) ? port
                                                           : -1;
  if (found <= 0)
    throw std::system_error(errno, std::generic_category(),
                            engine::Format("can't listen on port {0}", port));
  ::listen(listener, SOMAXCONN);  // the library's queue of 5 makes a burst wait a whole second
  return found;
}

std::string SampleServer::Address(const std::string& path) {
  return engine::Format("http://{0}/{1}", kHostName, path);
}

SampleServer::SampleServer(std::filesystem::path folder)
    : server_(std::make_unique<httplib::Server>()) {
  server_->Get(".*", [folder](const httplib::Request& request, httplib::Response& reply) {
    Serve(folder, request, reply);
  });
  port_ = Bind(*server_);
  thread_ = std::thread([this] { server_->listen_after_bind(); });
  // A stop before this point would be lost.
  while (!server_->is_running()) std::this_thread::sleep_for(std::chrono::microseconds(100));
}

SampleServer::~SampleServer() {
  server_->stop();
  thread_.join();
}

std::string SampleServer::Resolved(const std::string& address) const {
  const std::string root = Address("");
  if (!address.starts_with(root)) return address;
  return engine::Format("http://{0}:{1}/{2}", kLoopback, port_, address.substr(root.size()));
}

}  // namespace desktop
