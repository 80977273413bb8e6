#pragma once

#include <optional>
#include <string>
#include <vector>

#include "nimbra/framework/UrlParser.h"
#include "nimbra/framework/XSingleton.h"
#include "nimbra/schema/Messages.h"

namespace google::protobuf {
class ListValue;
}

namespace nimbra {

// Gets the signed addresses of a course's videos from the web service.
class VideoPresignManager : public XSingleton<VideoPresignManager> {
 public:
  using Videos = std::vector<Lecture::LectureVideo*>;

  // Sets each video's `PresignURL`, to the host's proxy for it where the host streams videos, and
  // adds to `list` what has to be downloaded: subtitles, and the videos that are not streamed.
  // It runs as a part of the caller's routine, which keeps the videos and the list alive.
  Routine PresignUrl(Videos videos, std::vector<UrlParser>& list,
                     Callback<const Videos&> callback = {});

  static std::optional<std::string> TryGetUrl(const std::string& key,
                                              const google::protobuf::ListValue& presign);
};

}  // namespace nimbra
