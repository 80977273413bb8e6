/*
 * Loads what courses share by sending up to four requests before waiting for the first of them.
 * The bundle mapping and the skins are kept in their managers and not asked for again once they
 * are there; stars and videos are asked for at each call. A failed request doesn't stop the
 * routine, so `CheckSharedData` belongs after its end, to tell whether the two lasting parts have
 * arrived.
 */
#include "nimbra/app/SharedData.h"

#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/schema/assetbundle.pb.h"
#include "nimbra/service/DataAPIManager.h"
#include "nimbra/service/NimbraApi.h"

namespace nimbra {
namespace {

// A failed or unreadable answer leaves `kept`, a member of `owner`, as it is.
template <class Message>
QueryCallBack KeepIn(const Object& owner, std::shared_ptr<const Message>& kept,
                     decltype(&JsonTool::Read) read) {
  // `kept` is captured by reference, so `owner` has to be the object that holds it.
  return {&owner, [&kept, read](const std::string& json) {
            if (json.empty()) return;
            const auto message = std::make_shared<Message>();
            read(json, *message, {});
            // Replaced only when the new message has been filled, so a read that throws leaves the
            // old one.
            kept = message;
          }};
}

void KeepStars(const RPC::ZibboGrowingStar* reply) {
  UserDataManager::S().StarTotal = 0;
  // Without a reply the day's stars count as 0, not as what an earlier start has left.
  UserDataManager::S().DayRemainStar = reply ? reply->day_remain_star() : 0;
}

void KeepVideos(const RPC::RES_VideoConfig* reply) {
  // Without a reply the default message is used, which overwrites the addresses of an earlier
  // start. Both branches are lvalues, so `videos` refers to a living message and not to a
  // temporary copy.
  const auto& videos = (reply ? *reply : RPC::RES_VideoConfig::default_instance()).video_config();
  ApplicationManager& app = ApplicationManager::S();
  app.header_video_url = videos.header_video_url();
  app.tail_video_url = videos.tail_video_url();
  app.song_header_url = videos.song_header_url();
  app.song_tail_url = videos.song_tail_url();
}

}  // namespace

Routine LoadAllData(bool isKestovo) {
  // The day's stars and videos are this start's alone: once it is given up, nobody hears of them.
  const Object ear;
  ApplicationManager& app = ApplicationManager::S();
  AssetBundleManager& bundles = AssetBundleManager::S();
  DataAPIManager& service = DataAPIManager::S();

  // A handle stays empty where the data is already there.
  RoutineHandle mapping, skins;
  if (!bundles.DataBase) {
    mapping = service.RequestAssetPathAPI(Platform().GetAppVersion(), isKestovo,
                                          KeepIn(bundles, bundles.DataBase, JsonTool::Read));
  }
  if (!app.SkinConfigs) {
    skins =
        service.RequestSkinConfigAPI(isKestovo, KeepIn(app, app.SkinConfigs, JsonTool::ReadReply));
  }
  const Wait stars = SendWithWait(
      NimbraApi::Vembo_User_Zibbo_growning_Star::CreateQuery()->SetCallBack(&ear, KeepStars),
      service);
  const Wait videos = SendWithWait(
      NimbraApi::nimbra_kestovo_config::CreateQuery()->SetCallBack(&ear, KeepVideos), service);

  // The requests are under way by now, so the order of these waits doesn't matter: together they
  // last as long as the slowest.
  co_await mapping;
  co_await skins;
  co_await stars;
  co_await videos;
}

bool CheckSharedData() {
  const ApplicationManager& app = ApplicationManager::S();
  // The flags say what is missing, so the log prints true for the part that isn't there. The
  // number of teachers is only logged and doesn't decide the result.
  const bool noSkins = !app.SkinConfigs;
  const bool noMapping = !AssetBundleManager::S().DataBase;
  if (!noSkins && !noMapping) return true;
  PrintError("Resouces check Error skin:{0} DataBase {1} Teachers.Count={2} ", noSkins, noMapping,
             app.Teachers.size());
  return false;
}

}  // namespace nimbra
