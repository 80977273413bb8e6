#pragma once

#include <string>
#include <vector>

#include "nimbra/framework/UrlParser.h"
#include "nimbra/framework/XSingleton.h"
#include "nimbra/service/IChannel.h"

namespace nimbra {

// Gets the answer's text; it is empty when the request failed.
using QueryCallBack = Callback<const std::string&>;

// The channel to the web service. The host makes every call, and no call has a time limit.
class DataAPIManager : public XSingleton<DataAPIManager>, public IChannel {
 public:
  using Pairs = std::vector<std::string>;  // key, value, key, value…

  void ProcessRequest(std::shared_ptr<APIRequest> api) override;
  // A GET, or a POST where there is a body. Ends when the host has answered.
  Routine DoRequestDataApi(std::string api, QueryCallBack callBack, std::string json = {});

  // The bundle mapping and the skin configuration: from the service, or from the project test API.
  RoutineHandle RequestAssetPathAPI(std::string appversion, bool isKestovo, QueryCallBack callBack);
  RoutineHandle RequestSkinConfigAPI(bool isKestovo, QueryCallBack callBack);

  // The project test API is asked directly. Each answer is also kept in the persistent folder.
  RoutineHandle RequestTestKestovoAPI(const std::string& api, QueryCallBack callBack,
                                      const Pairs& pas = {});
  static std::string GetKestovoAPIToken(int64_t& timeStamp);
  static UrlParser GetTestKestovoAPI(const std::string& api, const Pairs& pas);

 private:
  Routine DownloadMapping(std::string appversion, QueryCallBack callBack);
};

}  // namespace nimbra
