/*
 * Turns a clip's record into data to play from, looking up its path and its prop's; `Item` stays
 * unset where the record has no prop.
 */
#include "nimbra/teacher/avatar/ClipData.h"

#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {

ClipData LectureDataParser::ToClipData(const Lecture::Clip& clip) {
  const AssetBundleManager& bundles = AssetBundleManager::S();
  ClipData data{clip.id(), bundles.GetPathURL(clip.path())};
  if (clip.has_animation_item()) {
    data.Item = {clip.animation_item().id(), bundles.GetPathURL(clip.animation_item().path())};
  }
  return data;
}

}  // namespace nimbra
