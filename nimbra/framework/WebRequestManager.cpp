/*
 * Sends HTTP requests in two ways. `FetchText` is a routine that repeats a lost request and
 * returns one reply. The manager instead makes a `WebRequest` component on its own object; the
 * caller may add headers and a callback, and `SendRequest` then starts the routine that sends it,
 * reports the reply and destroys the component. So a reference to such a request must not be used
 * once its callback has run.
 */
#include "nimbra/framework/WebRequestManager.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <stdexcept>

#include "nimbra/framework/Logger.h"

namespace nimbra {
namespace {

std::string FormEncoded(std::string_view text) {
  std::string encoded;
  // Unsigned, because `isalnum` is undefined for negative values. Each byte is encoded by itself:
  // "a b&é" in UTF-8 becomes "a+b%26%C3%A9".
  for (const unsigned char c : text) {
    if ((c < 0x80 && std::isalnum(c)) || Contains("*-._", std::string(1, c))) {
      encoded += c;
    } else {
      // Room for '%', two hex digits and the closing zero.
      char escape[4];
      std::snprintf(escape, sizeof escape, "%%%02X", c);
      encoded += c == ' ' ? "+" : escape;
    }
  }
  return encoded;
}

}  // namespace

std::string Complaint(const HttpTransfer& reply) { return reply.Error() + " from " + reply.Url(); }

// The address is taken by value, since later tries read it after the routine has been suspended.
RoutineOf<HttpTransfer> FetchText(std::string url) {
  constexpr double kSilence = 8;
  std::vector<HttpTransfer> tries;
  const auto answered = [](const HttpTransfer& transfer) {
    // Any end but `Unreachable` is an answer, so no other failure is tried again.
    return transfer.Ended() && transfer.Outcome() != HttpOutcome::Unreachable;
  };
  const auto allLost = [&] { return std::ranges::all_of(tries, &HttpTransfer::Ended); };
  const auto decided = [&] { return allLost() || std::ranges::any_of(tries, answered); };

  for (const double rest : {0, 1, 4}) {
    // The rest is only for when every earlier try has ended. If one is still silent, the next goes
    // out at once.
    if (rest > 0 && allLost()) co_await RealSeconds(rest);
    // `tries` is still empty here for the first request, so only the repeats ask for a new
    // connection.
    tries.push_back(HttpSend({.url = url, .allowFiles = true, .connectAnew = !tries.empty()}));
    co_await Until([&, seen = int64_t{0}, since = Now().realTime]() mutable {
      int64_t received = 0;
      for (const HttpTransfer& transfer : tries) received += transfer.BytesReceived();
      // Any new byte, from whichever try, starts the eight seconds afresh, so a slow but living
      // transfer isn't doubled.
      if (received != std::exchange(seen, received)) since = Now().realTime;
      return decided() || Now().realTime >= since + kSilence;
    });
    if (std::ranges::any_of(tries, answered)) break;
  }
  // After the third try there is no more limit here: it waits for an answer or until all have
  // ended.
  co_await Until(decided);

  const auto answer = std::ranges::find_if(tries, answered);
  // If none was answered, the last failure is returned for the caller to report.
  const HttpTransfer reply = answer == tries.end() ? tries.back() : *answer;
  for (const HttpTransfer& transfer : tries) transfer.Abort();
  co_return reply;
}

using WebRequest = WebRequestManager::WebRequest;

WebRequest& WebRequest::SetRequestHeader(const std::string& name, const std::string& value) {
  Request.SetHeader(name, value);
  return *this;
}

WebRequest& WebRequest::Callback(Handler callback) {
  callback_ = std::move(callback);
  return *this;
}

RoutineHandle WebRequest::SendRequest(Handler callback) {
  if (std::exchange(sent_, true)) throw std::logic_error("had started!");
  // A callback given here replaces an earlier one; an empty one leaves it in place.
  if (callback) callback_ = std::move(callback);
  return StartRoutine(Send());
}

Routine WebRequest::Send() {
  const double start = Now().realTime;
  const HttpTransfer transfer = HttpSend(Request);
  co_await transfer;
  callback_(transfer);
  Destroy();
  // After `Destroy` only the routine's own locals are read, no members. The cost is in
  // milliseconds.
  Print("Cost:{0:0.##} URL:{1}", (Now().realTime - start) * 1000, transfer.Url());
}

WebRequest& WebRequestManager::Get(const std::string& url) { return Make("GET", url); }

WebRequest& WebRequestManager::Post(const std::string& url, const Form& form) {
  std::vector<std::string> fields;
  for (const auto& [name, value] : form) {
    fields.push_back(FormEncoded(name) + '=' + FormEncoded(value));
  }
  return Make("POST", url, Join(fields, "&"), "application/x-www-form-urlencoded");
}

WebRequest& WebRequestManager::Post(const std::string& url, const std::string& data) {
  return Make("POST", url, data, "application/json");
}

WebRequest& WebRequestManager::Put(const std::string& url, const std::string& json) {
  return Make("PUT", url, json, "application/json");
}

WebRequest& WebRequestManager::Make(const std::string& method, const std::string& url,
                                    std::string body, const std::string& contentType) {
  WebRequest& request = *object->Add<WebRequest>();
  // This replaces the whole request, headers too, so the content type can only be set after it.
  request.Request = {.url = url,
                     .method = method,
                     .body = std::move(body),
                     .timeout = static_cast<int>(RequestTimeout)};
  if (!contentType.empty()) request.SetRequestHeader("Content-Type", contentType);
  return request;
}

}  // namespace nimbra
