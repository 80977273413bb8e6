#pragma once

#include <mutex>
#include <string>
#include <vector>

#include "nimbra/Engine.h"
#include "nimbra/host/Host.h"

namespace nimbra {

struct HostMessage {
  std::string name;
  std::string text;
};

// All traffic with the host passes here. A service of the stage; without a host, calls are dropped
// and questions get an empty answer.
class HostLink : public Object {
 public:
  HostLink();

  void Connect(Host* host) { host_ = host; }

  void Call(const HostCall& call);
  std::string Ask(const std::string& method);
  void DetectFace(const uint8_t* image, ImagePara& para, FaceData& result);

  // For the host, from any thread: the message arrives at the start of the next frame.
  void Send(std::string name, std::string text = {});
  // Sends the "ResponseRequest" that answers a "GetRequest" or "PostRequest".
  void Respond(const HostCall& request, bool success, const std::string& response);

  Event<const HostCall&> called;
  Event<const HostMessage&> received;

 private:
  void Deliver();

  Ref<Host> host_;
  std::mutex mutex_;
  std::vector<HostMessage> inbox_;
};

}  // namespace nimbra
