#pragma once

#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <thread>
#include <vector>

namespace engine {

// A web server on this device that behaves as badly as a test wants.
//
//   server.Serve("/a/cat.png", bytes);
//   server.On("/a/dog.png", [](const auto& request) { return WebServer::Reply{.status = 503}; });
//   HttpGet(server.Url("/a/cat.png"));
class WebServer {
 public:
  struct Request {
    std::string method;
    std::string target;  // path and query
    std::string head;    // the header lines as they came
    std::string body;
    int attempt = 1;     // of this path
    int connection = 0;  // as they came, from 1
  };
  struct Reply {
    std::string body;
    int status = 200;
    std::string headers;  // each line ends in "\r\n"
    double delay = 0;     // seconds before the first byte
    // Only so many of the promised bytes are sent; then the connection is cut, or hangs. After a
    // pause, in seconds, the rest comes.
    std::optional<size_t> stopAfter;
    bool hangs = false;
    double pause = 0;
    bool hangUp = false;  // instead of any answer
  };
  using Handler = std::function<Reply(const Request&)>;  // runs on a thread of the server

  WebServer();
  WebServer(const WebServer&) = delete;
  ~WebServer();

  int Port() const { return port_; }
  std::string Url(const std::string& path) const;

  // These give the address. Any other path is answered with 404.
  std::string Serve(const std::string& path, std::string body);
  std::string On(const std::string& path, Handler handler);

  std::vector<Request> Heard() const;
  int Count(const std::string& path) const;
  int MostAtOnce() const;  // requests that were waiting for their answers together

 private:
  void Accept();
  void Talk(int connection, int number);
  Reply Answer(Request request);
  void Wait(std::unique_lock<std::mutex>& lock, double seconds);
  bool Send(int connection, const Reply& reply);

  int listener_ = -1;
  int port_ = 0;
  mutable std::mutex mutex_;
  std::condition_variable closed_;
  bool closing_ = false;
  std::map<std::string, Handler> handlers_;
  std::map<std::string, int> counts_;
  std::vector<Request> heard_;
  int waiting_ = 0;
  int mostWaiting_ = 0;
  std::set<int> connections_;
  std::vector<std::thread> talkers_;
  std::thread acceptor_;
};

}  // namespace engine
