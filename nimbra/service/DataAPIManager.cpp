#include "nimbra/service/DataAPIManager.h"

#include "engine/io/Files.h"
#include "nimbra/framework/DateTimeUtil.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Md5Tool.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/framework/Settings.h"
#include "nimbra/framework/WebRequestManager.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/service/APIBase.h"

namespace nimbra {
namespace {

// The token is the first parameter, and never the last.
std::string WithoutToken(const UrlParser& url) {
  return Replace(url.ToUrl(), "token=" + url.TryGetKey("token").value_or("") + "&", "");
}

void KeepAnswer(const std::string& shownUrl, const std::string& answer) {
  const std::filesystem::path file = PersistentFolder() / (Replace(shownUrl, "/", "_") + ".txt");
  if (!WriteFile(file, shownUrl + "\n" + answer)) LogError("Can't write " + file.string());
}

}  // namespace

void DataAPIManager::ProcessRequest(std::shared_ptr<APIRequest> api) {
  Print("Request:{0}", api->RequestTypeName());
  const auto answer = [api](const std::string& text) {
    Print("Response:{0}", text);
    api->Answer(text);
  };
  StartRoutine(DoRequestDataApi(api->API(), {this, answer}, api->Body().value_or("")));
}

Routine DataAPIManager::DoRequestDataApi(std::string api, QueryCallBack callBack,
                                         std::string json) {
  const Completion answered = Completion::Pending();
  const auto result = [answered, callBack](bool success, const std::string& response) {
    answered.Complete();
    callBack(success ? response : "");
  };
  Platform().RequestAPI(api, {this, result}, json);
  co_await answered;
}

// --- What all courses share ---

RoutineHandle DataAPIManager::RequestAssetPathAPI(std::string appversion, bool isKestovo,
                                                  QueryCallBack callBack) {
  return isKestovo ? RequestTestKestovoAPI("kestovo_test_api/asset/asset_bundles_v2", callBack)
                   : StartRoutine(DownloadMapping(std::move(appversion), callBack));
}

RoutineHandle DataAPIManager::RequestSkinConfigAPI(bool isKestovo, QueryCallBack callBack) {
  return isKestovo ? RequestTestKestovoAPI("kestovo_test_api/asset/zibbo", callBack)
                   : StartRoutine(DoRequestDataApi("nimbra/skin/get_asset", callBack));
}

Routine DataAPIManager::DownloadMapping(std::string appversion, QueryCallBack callBack) {
  const auto cdn = std::make_shared<std::string>();
  const auto readAddress = [cdn](const std::string& text) {
    if (text.empty()) return;
    Print("Mapping:{0}", text);
    RPC::RES_Mapping mapping;
    JsonTool::ReadReply(text, mapping, "nimbra/res_mapping");
    if (!mapping.result().empty()) *cdn = mapping.result(0).res_url();
    if (cdn->empty()) PrintError(R"(nimbra/res_mapping has no "data" with a "res_url")");
  };
  co_await DoRequestDataApi("nimbra/res_mapping?app_version=" + appversion, {this, readAddress});
  if (cdn->empty()) co_return callBack("");

  const HttpTransfer file = co_await FetchText(*cdn);
  callBack(file.Succeeded() ? file.Body() : "");
  if (!file.Succeeded()) PrintError("request:{0} got error:{1}", *cdn, file.Error());
}

// --- The project test API ---

std::string DataAPIManager::GetKestovoAPIToken(int64_t& timeStamp) {
  // The API counts on the device's own clock, whatever its time zone.
  const auto now = std::chrono::floor<std::chrono::seconds>(DateTimeUtil::LocalNow());
  timeStamp = now.time_since_epoch().count();
  return Md5Tool::GetMd5Hash(
      Format(Setting("TEST_API_TOKEN_FORMAT"), Setting("TEST_API_APP_KEY"), timeStamp));
}

UrlParser DataAPIManager::GetTestKestovoAPI(const std::string& api, const Pairs& pas) {
  int64_t timeStamp = 0;
  UrlParser url(Setting("QUILLORY_KESTOVO_API") + api);
  url.AddParma("token", GetKestovoAPIToken(timeStamp));
  url.AddParma("timestamp", std::to_string(timeStamp));
  url.AddParma("appkey", std::to_string(timeStamp));  // the key itself never travels
  for (size_t i = 0; i + 1 < pas.size(); i += 2) url.AddParma(pas[i], pas[i + 1]);
  return url;
}

RoutineHandle DataAPIManager::RequestTestKestovoAPI(const std::string& api, QueryCallBack callBack,
                                                    const Pairs& pas) {
  const UrlParser url = GetTestKestovoAPI(api, pas);
  const std::string shown = WithoutToken(url);
  PrintProgress(Severity::Error, "RequestTestKestovoAPI url:{0}", shown);
  PrintProgress(Severity::Error, "kestovo test url:{0}", shown);
  const auto finish = [shown, callBack](const HttpTransfer& reply) {
    if (!reply.Succeeded()) {
      LogError(shown + " \n\r Have error: " + reply.Error());
      return callBack("");
    }
    KeepAnswer(shown, reply.Body());
    callBack(reply.Body());
  };
  return WebRequestManager::S().Get(url.ToUrl()).SendRequest({this, finish});
}

}  // namespace nimbra
