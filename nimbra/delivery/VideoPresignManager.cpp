/*
 * Has the web service sign the keys of a course's videos in one request and writes the resulting
 * addresses back into the video messages. PresignUrl first lists the subtitles, then waits for
 * Sign, and only then sorts the videos into those handed to the host's proxy and those to be
 * downloaded. The callback runs last, when the addresses are in place.
 */
#include "nimbra/delivery/VideoPresignManager.h"

#include <set>

#include "engine/media/VideoPlayer.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/service/DataAPIManager.h"
#include "nimbra/service/NimbraApi.h"

namespace nimbra {
namespace {

using Videos = VideoPresignManager::Videos;

// The request and the search in its answer must both use this choice of key, or no address would
// be found.
const std::string& KeyOf(const Lecture::LectureVideo& video) {
  return video.qhd_key().empty() ? video.key() : video.qhd_key();
}

void AddSubtitles(const Videos& videos, std::vector<UrlParser>& list) {
  std::set<std::string> seen{""};
  for (const Lecture::LectureVideo* video : videos) {
    if (seen.insert(video->en_srt_url()).second) list.emplace_back(video->en_srt_url());
  }
}

Routine Sign(Videos videos) {
  RPC::PresignUrlRequest request;
  std::set<std::string> seen;
  for (const Lecture::LectureVideo* video : videos) {
    // Videos that share a key are asked for once, yet each gets the address in the loop after the
    // answer.
    if (!seen.insert(KeyOf(*video)).second) continue;
    RPC::PresignUrlRequest::File& item = *request.add_items();
    item.set_filename(KeyOf(*video));
    item.set_bucket(video->bucket());
  }

  const auto query = NimbraApi::vembos_download_presign_urls::CreateQuery();
  co_await SendWithWait(query, DataAPIManager::S(), request);
  // Without an answer the videos keep the addresses they had, and PresignUrl still goes on to its
  // callback.
  if (!query->QueryRespons) co_return Print("Response ERROR!  {0}", JsonTool::ToJson(request));

  for (Lecture::LectureVideo* video : videos) {
    if (const auto url = VideoPresignManager::TryGetUrl(KeyOf(*video), *query->QueryRespons)) {
      video->set_presignurl(*url);
    } else {
      Print("URL: {0}  no found", video->key());
    }
  }
}

Routine HandToProxy(Lecture::LectureVideo& video) {
  const Object waiting;  // an answer that comes after this routine has ended finds nobody
  std::optional<std::string> proxied;
  Platform().VideoProxy(video.presignurl(),
                        {&waiting, [&proxied](const std::string& url) { proxied = url; }});
  // The optional tells an empty answer from none, so an empty address ends the wait as well.
  co_await Until([&proxied] { return proxied.has_value(); });
  video.set_presignurl(*proxied);
}

}  // namespace

Routine VideoPresignManager::PresignUrl(Videos videos, std::vector<UrlParser>& list,
                                        Callback<const Videos&> callback) {
  if (videos.empty()) co_return;
  VideoPlayer::LoadLibraryAhead();
  AddSubtitles(videos, list);
  co_await Sign(videos);

  for (Lecture::LectureVideo* video : videos) {
    // A video without an address is neither streamed nor listed, and the others go on.
    if (video->presignurl().empty()) continue;
    if (Platform().IsAndroid10()) {
      co_await HandToProxy(*video);
    } else {
      list.emplace_back(video->presignurl());
    }
  }
  callback(videos);
}

// The answer is a list of objects with keys as field names. The first object that has the key
// wins, and an element that is no object counts as one without fields.
std::optional<std::string> VideoPresignManager::TryGetUrl(
    const std::string& key, const google::protobuf::ListValue& presign) {
  for (const google::protobuf::Value& element : presign.values()) {
    const auto& fields = element.struct_value().fields();
    if (const auto field = fields.find(key); field != fields.end()) {
      return field->second.string_value();
    }
  }
  return {};
}

}  // namespace nimbra
