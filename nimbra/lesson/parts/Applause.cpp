#include "nimbra/lesson/parts/Applause.h"

#include "engine/motion/SkeletonView.h"
#include "engine/screen/Screen.h"

namespace nimbra {
namespace {

constexpr float kBeside = -470;

}  // namespace

void Applaud(SceneObject* module, bool besideContent) {
  const std::vector<SkeletonView*> cast = module->FindAllBelow<SkeletonView>(Among::Shown);
  SceneObject* applause = Instantiate("LessonModule/Parts/Applause", module);
  SkeletonView* dancer = applause->FindBelow<SkeletonView>();
  const auto mascot = std::ranges::find(cast, dancer->GetSkeleton(), &SkeletonView::GetSkeleton);
  SceneObject* spot = applause->Find("Spot");
  if (mascot != cast.end()) {
    (*mascot)->Play("dance", true);
    spot->SetActive(false);
  } else if (besideContent) {
    spot->SetLocalPosition(spot->LocalPosition() + Vec3(kBeside, 0, 0));
  }
}

}  // namespace nimbra
