#include "nimbra/lesson/parts/Applause.h"

#include "engine/motion/SkeletonView.h"
#include "engine/screen/Screen.h"

namespace nimbra {
namespace {

constexpr Vec3 kFromTheCorner{225, 60, 0};
constexpr float kBesideScale = 0.7f;

}  // namespace

void Applaud(SceneObject* module, bool besideContent, Vec2 feet) {
  const std::vector<SkeletonView*> cast = module->FindAllBelow<SkeletonView>(Among::Shown);
  SceneObject* applause = Instantiate("LessonModule/Parts/Applause", module);
  const auto mascot = applause->FindBelow<SkeletonView>()->GetSkeleton();
  for (SkeletonView* figure : cast)
    if (figure->GetSkeleton() == mascot) figure->object->SetActive(false);

  if (!besideContent && feet == Vec2(0)) return;
  SceneObject* stage = applause->Find("Stage");
  const Vec3 spot = feet == Vec2(0) ? kFromTheCorner : Vec3(feet * module->Size(), 0);
  stage->SetLocalPosition(spot - Vec3(module->Size() / 2.0f, 0));
  stage->SetLocalScale(kBesideScale);
}

}  // namespace nimbra
