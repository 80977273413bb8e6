#pragma once

#include <memory>

namespace nimbra {

class APIRequest;

// The way to the web service.
class IChannel {
 public:
  // Sends the request's `API` and `Body` as they are now, keeps the request, and gives it its
  // `Answer` exactly once.
  virtual void ProcessRequest(std::shared_ptr<APIRequest> api) = 0;

 protected:
  ~IChannel() = default;
};

}  // namespace nimbra
