/*
 * Holds the content of one class for its readers and asks for its film's address. Init can be
 * called again for another class: it first stops the running request, whose answer would otherwise
 * land in the new content.
 */
#include "nimbra/video/older/VideoClassUrlManager.h"

#include "nimbra/delivery/VideoPresignManager.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {

void VideoClassUrlManager::Init(Json data) {
  StopAllRoutines();
  _data = std::move(data);
  VideoURL.clear();
  VideoClassID = TextOf(Member(_data, "id"));
  if (Member(_data, "video").is_object()) StartRoutine(Presign());
}

Routine VideoClassUrlManager::Presign() {
  Lecture::LectureVideo video;
  video.set_bucket(TextOf(Member(_data, "video", "bucket")));
  video.set_key(TextOf(Member(_data, "video", "key")));
  video.set_qhd_key(TextOf(Member(_data, "video", "qhd_key")));
  // Points to a local of this routine, which lives on in its frame until the wait is over.
  const VideoPresignManager::Videos videos{&video};
  std::vector<UrlParser> unwanted;
  co_await VideoPresignManager::S().PresignUrl(videos, unwanted);
  if (VideoURL.empty()) VideoURL = video.presignurl();
}

}  // namespace nimbra
