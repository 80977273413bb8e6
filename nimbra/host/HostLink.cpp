/*
 * Passes calls to the host on directly, but queues what the host sends. `Send` may run on another
 * thread and only fills the inbox; `Deliver` empties it in the stage's message phase and raises
 * `received` there, in order of arrival.
 */
#include "nimbra/host/HostLink.h"

#include "engine/core/Stage.h"
#include "engine/io/Json.h"

namespace nimbra {
namespace {

// What a host throws is its own affair: no failure of the course, which goes on without an answer.
template <class Call>
void Bear(Call&& call) {
  try {
    call();
  } catch (const std::exception& error) {
    LogError(std::string("Exception: ") + error.what());
  } catch (...) {
    LogError("Exception: the host threw something that says nothing about itself");
  }
}

}  // namespace

HostLink::HostLink() {
  Stage::Current().At(Phase::Messages).Add(this, [this] { Deliver(); });
}

void HostLink::Call(const HostCall& call) {
  // Raised before the host is called, and also without one, so listeners see calls that go
  // nowhere.
  called(call);
  if (host_) Bear([&] { host_->Call(call); });
}

std::string HostLink::Ask(const std::string& method) {
  called({method});
  std::string answer;
  if (host_) Bear([&] { answer = host_->Ask(method); });
  return answer;
}

void HostLink::DetectFace(const uint8_t* image, ImagePara& para, FaceData& result) {
  if (host_) Bear([&] { host_->DetectFace(image, para, result); });
}

void HostLink::Send(std::string name, std::string text) {
  const std::lock_guard lock(mutex_);
  inbox_.push_back({std::move(name), std::move(text)});
}

void HostLink::Respond(const HostCall& request, bool success, const std::string& response) {
  // Arguments 0 and 2 are the name and number as `RequestAPI` places them; `Text` throws if either
  // is absent.
  const Json record = {{"api", request.Text(0)},
                       {"uuid", request.Text(2)},
                       {"response", response},
                       {"success", success}};
  Send("ResponseRequest", WriteJson(record));
}

void HostLink::Deliver() {
  std::vector<HostMessage> arrived;
  {
    // The lock covers only the swap. A listener may thus call `Send` without a deadlock, and its
    // message waits for the next delivery.
    const std::lock_guard lock(mutex_);
    arrived.swap(inbox_);
  }
  for (const HostMessage& message : arrived) received(message);
}

}  // namespace nimbra
