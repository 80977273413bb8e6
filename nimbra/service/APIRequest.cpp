#include "nimbra/service/APIRequest.h"

#include <algorithm>

#include "engine/io/Format.h"

namespace nimbra {

std::string APIRequest::API() const {
  std::string api = path_;
  char separator = '?';
  for (const auto& [key, value] : params_) api += std::exchange(separator, '&') + key + "=" + value;
  return api;
}

engine::Wait APIRequest::UntilDone() {
  return engine::Until([request = shared_from_this()] { return request->IsDone; });
}

void APIRequest::SetParam(const std::string& key, const std::string& value) {
  const auto known = std::ranges::find(params_, key, &decltype(params_)::value_type::first);
  if (known == params_.end()) {
    params_.emplace_back(key, value);
  } else {
    known->second = value;
  }
}

void APIRequest::HandTo(IChannel& channel) {
  IsDone = false;
  channel.ProcessRequest(shared_from_this());
}

}  // namespace nimbra
