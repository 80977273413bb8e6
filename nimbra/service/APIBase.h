#pragma once

#include <concepts>
#include <functional>
#include <stdexcept>

#include "engine/core/Event.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/RPCMessage.pb.h"
#include "nimbra/service/APIRequest.h"

namespace nimbra {

// Gets the reply, or null when the request failed.
template <class Response>
using ReqeustCallback = engine::Callback<const Response*>;

// One call to the web service, with its messages. The setters chain:
//
//   auto skins = NimbraApi::nimbra_skin_get_skins::CreateQuery()->AddParam("species_name", name);
//   co_await SendWithWait(skins, DataAPIManager::S());
//   if (skins->QueryRespons) Show(skins->QueryRespons->result());
template <class Request, class Response>
class APIBase final : public APIRequest {
 public:
  using Query = std::shared_ptr<APIBase>;
  using RequestMessage = Request;
  using ReplyCallback = ReqeustCallback<Response>;

  explicit APIBase(std::string_view path) : APIRequest(path) {}

  Query SetRequest(Request req) {
    QueryRequest = std::move(req);
    return Self();
  }
  Query SetCallBack(ReplyCallback callback) {
    Callback = std::move(callback);
    return Self();
  }
  Query SetCallBack(const engine::Object* owner, std::function<void(const Response*)> callback) {
    return SetCallBack({owner, std::move(callback)});
  }
  // A key that is there already keeps its place.
  Query AddParam(const std::string& key, const std::string& value) {
    SetParam(key, value);
    return Self();
  }

  Query SendRequest(IChannel& channel) {
    HandTo(channel);
    return Self();
  }
  Query SendRequest(IChannel& channel, Request request, ReplyCallback callback = {}) {
    return SetCallBack(std::move(callback))->SetRequest(std::move(request))->SendRequest(channel);
  }

  // --- For the channel ---

  std::optional<std::string> Body() const override {
    if (std::same_as<Request, RPC::Void>) return std::nullopt;
    if (!QueryRequest) throw std::invalid_argument("No request message for " + API());
    return JsonTool::ToJson(*QueryRequest);
  }
  std::string RequestTypeName() const override { return Request::descriptor()->full_name(); }

  void Answer(std::string_view text) override {
    std::optional<Response> response;
    const auto read = [&] {
      Response reply;
      JsonTool::ReadReply(text, reply, Path());
      response = std::move(reply);
    };
    if (!text.empty()) engine::Guarded(read);
    const Query alive = SetResponse(std::move(response));
    Callback(QueryRespons ? &*QueryRespons : nullptr);
  }
  Query SetResponse(std::optional<Response> response) {
    QueryRespons = std::move(response);
    IsDone = true;
    return Self();
  }

  std::optional<Request> QueryRequest;
  std::optional<Response> QueryRespons;  // nothing before the reply and after a failure
  ReplyCallback Callback;

 private:
  Query Self() { return std::static_pointer_cast<APIBase>(shared_from_this()); }
};

// Sends now; the wait ends when the request is done and its callback has run.
template <class Api>
engine::Wait SendWithWait(const std::shared_ptr<Api>& api, IChannel& channel) {
  return api->SendRequest(channel)->UntilDone();
}

template <class Api>
engine::Wait SendWithWait(const std::shared_ptr<Api>& api, IChannel& channel,
                          typename Api::RequestMessage request,
                          typename Api::ReplyCallback callback = {}) {
  return api->SendRequest(channel, std::move(request), std::move(callback))->UntilDone();
}

}  // namespace nimbra
