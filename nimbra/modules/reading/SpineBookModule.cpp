#include "nimbra/modules/reading/SpineBookModule.h"

#include "engine/motion/SkeletonView.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/LessonManager.h"
#include "nimbra/lesson/book/PageView.h"
#include "nimbra/lesson/book/PageWords.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {

void SpineBookModule::InitSpine(int cover) {
  const Lecture::Spine* record = DataTransTool::TryGetSpine(*LessonData, cover);
  skeleton_ =
      record ? CreateSDA(record->rigging(), record->texture(), record->animation()) : nullptr;
  cover_ = cover;
}

std::shared_ptr<Texture> SpineBookModule::GetPageTexture(int page, int number) const {
  const std::string url =
      skeleton_ ? DataTransTool::TryGetSpineBgUrl(*LessonData, number, cover_) : "";
  return url.empty() ? PictureOf(page) : DownloadManager::S().GetDownloadedImage(url);
}

// Each page has a view of its own, so that its figures stay while it is turned away.
void SpineBookModule::SetSpineAnim(int number, int sound) {
  Spine = nullptr;
  if (!skeleton_ || number < 1) return;

  SceneObject* figures = PageUI->FilledView().Figures;
  Spine = SceneObject::Make("Spine", figures)->Add<SkeletonView>();
  Spine->SetSkeleton(skeleton_);
  if (!Spine->Has(std::to_string(number))) {
    PrintError("The book's animation has no page {0}", number);
    return Spine->object->Destroy();
  }
  Spine->object->SetLocalScale(figures->Size().x / kPageUnits.x);
  Spine->onEvent.Add(this, [sound](const SkeletonEvent& event) {
    if (ToLower(event.name) == "sound") LessonManager::S().PlaySound(sound);
  });
  Spine->Play(std::to_string(number));
  Spine->timeScale = 0;
}

Completion SpineBookModule::StartSpineAnim() {
  if (!Spine) return {};
  Spine->timeScale = 1;
  return Spine->Play(std::string(Spine->Animation()));
}

}  // namespace nimbra
