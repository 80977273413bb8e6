#include "nimbra/lesson/parts/PagePictures.h"

#include "engine/motion/SkeletonView.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {

void PagePictures::InitSkeletonGraphic(int count, int pages) {
  _skeletonGraphic.assign(std::max(pages, 0), Refs<SkeletonView>(std::max(count, 0)));
}

void PagePictures::LoadSkeletonAsset(int index, int page, SceneObject* transform, int pageNum) {
  if (pageNum < 0 || pageNum >= std::ssize(_skeletonGraphic) || index < 0 ||
      index >= std::ssize(_skeletonGraphic[pageNum])) {
    return PrintError("There is no picture {0} on page view {1}", index, pageNum);
  }
  for (const auto& row : _skeletonGraphic)
    if (row[index]) row[index]->object->SetActive(false);

  Ref<SkeletonView>& view = _skeletonGraphic[pageNum][index];
  if (!view) {
    view = SceneObject::Make("PagePicture", transform)->Add<SkeletonView>();
    view->SetSkeleton(LessonContent().CreateLessonSDA(index));
    view->onEvent.Add(this, [](const auto&) { AudioManager::S().PlaySoundEffect("Barking"); });
    view->object->SetLocalScale(0.35f);
    view->object->SetAnchors(Vec2(0), Vec2(0));
  }
  view->object->SetActive(true);
  view->Play(Format("p{0}", page));
  view->timeScale = 0;
  animationTime = std::max(animationTime, view->Duration());
}

void PagePictures::StartSpineAnimation(int page) {
  if (page < 0 || page >= std::ssize(_skeletonGraphic)) return;
  for (const auto& view : _skeletonGraphic[page])
    if (view) view->timeScale = 1;
}

}  // namespace nimbra
