#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/io/Http.h"
#include "nimbra/framework/XSingleton.h"

namespace nimbra {

// What went wrong and at which address, for the log.
std::string Complaint(const HttpTransfer& reply);

// For what no course begins without, such as its JSON. On a weak network, or one that has only just
// woken, a request may get no answer, or half of one: then it is sent again after a rest, three
// times in all. While it is silent, the next one goes out beside it, and the first answer counts.
RoutineOf<HttpTransfer> FetchText(std::string url);

// Stand-alone HTTP requests. (The web service is asked through the host instead.)
//
//   WebRequestManager::S().Get(url).SendRequest({this, [this](const HttpTransfer& reply) { … }});
class WebRequestManager : public XSingleton<WebRequestManager> {
 public:
  using Form = std::vector<std::pair<std::string, std::string>>;

  // One request. It leaves after its callback, which it gets whatever the outcome.
  class WebRequest : public Component {
   public:
    using Handler = engine::Callback<const HttpTransfer&>;

    WebRequest& SetRequestHeader(const std::string& name, const std::string& value);
    WebRequest& Callback(Handler callback);
    RoutineHandle SendRequest(Handler callback = {});  // a second call throws

    HttpRequest Request;

   private:
    Routine Send();

    Handler callback_;
    bool sent_ = false;
  };

  // None of these sends yet.
  WebRequest& Get(const std::string& url);
  WebRequest& Post(const std::string& url, const Form& form);
  WebRequest& Post(const std::string& url, const std::string& data);  // of JSON
  WebRequest& Put(const std::string& url, const std::string& json);

  float RequestTimeout = 0;  // its whole seconds hold for the requests made from now on; 0: none

 private:
  WebRequest& Make(const std::string& method, const std::string& url, std::string body = {},
                   const std::string& contentType = {});
};

}  // namespace nimbra
