#include "nimbra/service/APIRequest.h"

#include <algorithm>
#include <stdexcept>

#include "engine/io/Format.h"
#include "engine/io/Json.h"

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

void APIRequest::CheckStatus(std::string_view reply) const {
  const engine::Json tree = engine::ParseJson(reply).value_or(engine::Json());
  const engine::Json& code = engine::Member(tree, "code");
  if (code.is_null() || code.is_number() || engine::ParseInt(engine::TextOf(code))) return;
  throw std::runtime_error(path_ + ": the reply's \"code\" is no number");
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
