/*
 * A small HTTP server on the loopback address for tests. One thread accepts connections and gives
 * each a thread of its own, which receives a request, finds the answer and sends it until either
 * side ends the connection. What these threads and the test share is guarded by one mutex. A
 * condition variable cuts delays short when the server is destroyed.
 */
#include "tests/stage/engine/WebServer.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <sstream>
#include <stdexcept>

#include "engine/io/Format.h"

namespace engine {
namespace {

bool ReceiveMore(int connection, std::string& received) {
  char piece[4096];
  const ssize_t count = recv(connection, piece, sizeof piece, 0);
  if (count > 0) received.append(piece, count);
  return count > 0;
}

std::optional<WebServer::Request> Receive(int connection) {
  std::string received;
  size_t headEnd = 0;
  // The request's head ends at the first empty line. It may arrive in pieces, and the last piece
  // may already hold the start of the body.
  while ((headEnd = received.find("\r\n\r\n")) == received.npos) {
    if (!ReceiveMore(connection, received)) return {};
  }
  // Two of the four bytes stay with the head, so its last line ends in a line break like the
  // others.
  WebServer::Request request{.head = received.substr(0, headEnd + 2),
                             .body = received.substr(headEnd + 4)};
  std::istringstream(request.head) >> request.method >> request.target;
  const std::vector<std::string> aroundLength = Split(request.head, "Content-Length:");
  // std::stoul skips the blank before the number and stops at the line's end. Without the header
  // there is no body to wait for.
  while (aroundLength.size() > 1 && request.body.size() < std::stoul(aroundLength[1])) {
    if (!ReceiveMore(connection, request.body)) return {};
  }
  return request;
}

bool SendAll(int connection, std::string_view bytes) {
  // MSG_NOSIGNAL turns a client that has gone into an error here, where SIGPIPE would end the
  // whole test program.
  return send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL) == std::ssize(bytes);
}

}  // namespace

WebServer::WebServer() : listener_(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
  sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
  socklen_t size = sizeof address;
  auto* generic = reinterpret_cast<sockaddr*>(&address);
  // The address has port 0, so the system picks a free one, and getsockname tells which.
  if (bind(listener_, generic, size) || listen(listener_, SOMAXCONN) ||
      getsockname(listener_, generic, &size)) {
    throw std::runtime_error("The test's web server can't listen");
  }
  port_ = ntohs(address.sin_port);
  acceptor_ = std::thread([this] { Accept(); });
}

WebServer::~WebServer() {
  // This makes accept4 fail, which ends the acceptor's loop. The socket is closed only after the
  // join, when nobody uses its number any more.
  shutdown(listener_, SHUT_RDWR);
  acceptor_.join();
  close(listener_);
  {
    const std::lock_guard lock(mutex_);
    closing_ = true;
    for (const int connection : connections_) shutdown(connection, SHUT_RDWR);
  }
  closed_.notify_all();
  // The lock is already released, since each talker needs it to finish. The acceptor is gone, so
  // no talker can be added during the loop.
  for (std::thread& talker : talkers_) talker.join();
}

std::string WebServer::Url(const std::string& path) const {
  return Format("http://127.0.0.1:{0}{1}", port_, path);
}

std::string WebServer::Serve(const std::string& path, std::string body) {
  return On(path, [body = std::move(body)](const Request&) { return Reply{body}; });
}

std::string WebServer::On(const std::string& path, Handler handler) {
  const std::lock_guard lock(mutex_);
  handlers_[path] = std::move(handler);
  return Url(path);
}

std::vector<WebServer::Request> WebServer::Heard() const {
  const std::lock_guard lock(mutex_);
  return heard_;
}

int WebServer::Count(const std::string& path) const {
  const std::lock_guard lock(mutex_);
  return counts_.contains(path) ? counts_.at(path) : 0;
}

int WebServer::MostAtOnce() const {
  const std::lock_guard lock(mutex_);
  return mostWaiting_;
}

void WebServer::Accept() {
  for (int connection; (connection = accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;) {
    const int on = 1;
    setsockopt(connection, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    const std::lock_guard lock(mutex_);
    connections_.insert(connection);
    // Connections are numbered from 1 in the order in which they are accepted.
    const int number = talkers_.size() + 1;
    talkers_.emplace_back([this, connection, number] { Talk(connection, number); });
  }
}

void WebServer::Talk(int connection, int number) {
  while (std::optional<Request> request = Receive(connection)) {
    request->connection = number;
    if (!Send(connection, Answer(std::move(*request)))) break;
  }
  // Erasing and closing under one lock keeps the destructor from shutting down a number that the
  // system has since given to another socket.
  const std::lock_guard lock(mutex_);
  connections_.erase(connection);
  shutdown(connection, SHUT_RDWR);
  close(connection);
}

WebServer::Reply WebServer::Answer(Request request) {
  const std::string path = Split(request.target, '?')[0];
  std::unique_lock lock(mutex_);
  request.attempt = ++counts_[path];
  heard_.push_back(request);
  const auto handler = handlers_.find(path);
  // The handler runs under the lock, so it mustn't call On, Serve, Heard, Count or MostAtOnce,
  // which would wait for the same lock.
  Reply reply = handler == handlers_.end() ? Reply{"No such file", 404} : handler->second(request);

  // Wait gives up the lock, so other requests can raise the count meanwhile: three that are
  // delayed together make 3.
  mostWaiting_ = std::max(mostWaiting_, ++waiting_);
  if (reply.delay > 0) Wait(lock, reply.delay);
  --waiting_;
  return reply;
}

void WebServer::Wait(std::unique_lock<std::mutex>& lock, double seconds) {
  closed_.wait_for(lock, std::chrono::duration<double>(seconds), [this] { return closing_; });
}

// False when the connection is to be closed.
bool WebServer::Send(int connection, const Reply& reply) {
  if (reply.hangUp) return false;
  // The length is that of the whole body even if less is sent. With 1000 bytes and stopAfter 100
  // the client gets 100 and still expects 900.
  const std::string head = Format("HTTP/1.1 {0} Test\r\nContent-Length: {1}\r\n{2}\r\n",
                                  reply.status, reply.body.size(), reply.headers);
  const std::string_view body = reply.body;
  if (!SendAll(connection, head)) return false;
  if (!SendAll(connection, body.substr(0, reply.stopAfter.value_or(body.npos)))) return false;
  // A pause needs stopAfter as well, as the rest of the body is sent from there.
  if (reply.pause > 0) {
    std::unique_lock lock(mutex_);
    Wait(lock, reply.pause);
    lock.unlock();
    return SendAll(connection, body.substr(*reply.stopAfter));
  }
  return !reply.stopAfter || reply.hangs;  // a hanging one waits for a request that never comes
}

}  // namespace engine
