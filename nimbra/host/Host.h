#pragma once

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

#include "engine/core/Ref.h"
#include "nimbra/host/FaceData.h"

namespace nimbra {

using HostArgument = std::variant<std::string, int32_t, float>;

struct HostCall {
  std::string method;
  std::vector<HostArgument> arguments;

  const std::string& Text(size_t index) const { return std::get<std::string>(arguments.at(index)); }
  int32_t Int(size_t index) const { return std::get<int32_t>(arguments.at(index)); }
  bool operator==(const HostCall&) const = default;
};

// The app that the system runs in. It is called on the frame's thread, and speaks back through
// `HostLink::Send`.
class Host : public engine::Object {
 public:
  virtual void Call(const HostCall& call) = 0;
  // Calls one of the few methods that take nothing and return a text.
  virtual std::string Ask(const std::string& method) = 0;
  // The host's native `faceDetect`. A host without one leaves the result as it is.
  virtual void DetectFace(const uint8_t* /*image*/, ImagePara&, FaceData&) {}
};

}  // namespace nimbra
