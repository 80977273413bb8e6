#pragma once

#include <cstdint>
#include <stdexcept>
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

  // These throw, and name the call, when it has no such argument.
  const std::string& Text(size_t index) const { return Get<std::string>(index, "text"); }
  int32_t Int(size_t index) const { return Get<int32_t>(index, "whole number"); }
  bool operator==(const HostCall&) const = default;

 private:
  template <class T>
  const T& Get(size_t index, const char* kind) const {
    const T* argument = index < arguments.size() ? std::get_if<T>(&arguments[index]) : nullptr;
    if (!argument)
      throw std::invalid_argument("the argument " + std::to_string(index) + " of " + method +
                                  " is no " + kind);
    return *argument;
  }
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
