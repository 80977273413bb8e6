#include "nimbra/modules/vocabulary/repeat/ReadAfterMeModule_L0.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/WordPicture.h"

namespace nimbra {

void ReadAfterMeModule_L0::Describe(Fields& fields) {
  ReadAfterMeModule_L1::Describe(fields);
  fields("Painted", Painted);
}

std::vector<int> ReadAfterMeModule_L0::WordsToPractise() const {
  const LessonAssetsUrlManager& lesson = LessonContent();
  return lesson.GetWordsCount() > 0 ? lesson.GetTodayWordIndex() : std::vector<int>();
}

Routine ReadAfterMeModule_L0::MovedImageOut() {
  co_await ReadAfterMeModule_L1::MovedImageOut();
  PaintFigure();
}

void ReadAfterMeModule_L0::PaintFigure() {
  if (painted_ == Painted.size() || !MovedPicture->IsAnimated()) return;
  SkeletonView& figure = *Painted[painted_++];
  SceneObject& place = *figure.object->Parent();
  place.SetActive(true);
  figure.SetSkeleton(MovedPicture->Animation->GetSkeleton());
  figure.Play(MovedPicture->Animation->Animation(), true);
  const Rect box = figure.DrawnRect();
  const Vec2 room = place.Size() / glm::max(box.Size(), Vec2(1));
  const float scale = std::min(room.x, room.y);
  figure.object->SetLocalScale(scale);
  figure.object->SetLocalPosition({-scale * box.Center().x, -scale * box.min.y, 0});
}

}  // namespace nimbra
