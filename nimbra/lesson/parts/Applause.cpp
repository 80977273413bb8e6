/*
 * Adds a mascot to a module and, where there is room, a garland of what was learnt. The things in
 * view are measured once, before the new parts are switched on, and that one list decides whether
 * the garland hangs and where the mascot stands. Places that the caller gives go before the
 * measured ones.
 */
#include "nimbra/lesson/parts/Applause.h"

#include "engine/motion/SkeletonView.h"
#include "engine/screen/Screen.h"
#include "nimbra/lesson/parts/InView.h"

namespace nimbra {
namespace {

constexpr Rect kMiddle{{-230, -440}, {230, 0}};  // what he takes up there
constexpr Rect kWall{{-560, 40}, {560, 380}};    // where the garland hangs
constexpr float kBareWall = 0.1f;                // as much of it may be covered
constexpr Vec2 kFromTheCorner{225, 60};
constexpr float kBesideScale = 0.7f;
constexpr float kPhoneHeight = 1080;

// Things that overlap each other count twice, so the sum can exceed the spot's own area.
float Covered(const Rect& spot, const std::vector<Rect>& things) {
  float area = 0;
  for (const Rect& thing : things) {
    const Vec2 shared = glm::min(spot.max, thing.max) - glm::max(spot.min, thing.min);
    if (shared.x > 0 && shared.y > 0) area += shared.x * shared.y;
  }
  return area;
}

}  // namespace

void Applaud(SceneObject* module, const std::vector<Garland::Item>& learnt, Vec2 feet,
             float string) {
  // Collected before the applause exists, so that its own mascot isn't among those hidden below.
  const std::vector<SkeletonView*> cast = module->FindAllBelow<SkeletonView>(Among::Shown);
  SceneObject* applause = Instantiate("LessonModule/Parts/Applause", module);
  applause->SetActive(false);
  const auto mascot = applause->FindBelow<SkeletonView>()->GetSkeleton();
  for (SkeletonView* figure : cast)
    if (figure->GetSkeleton() == mascot) figure->object->SetActive(false);

  const std::vector<Rect> things = ThingsInView(*module, *module);
  applause->SetActive(true);
  const Vec2 wall = kWall.Size();
  Garland& garland = *applause->FindBelow<Garland>();
  if (string > 0) garland.object->SetLocalPosition({0, (string - 0.5f) * module->Size().y, 0});
  // The wall is 1120 by 340, so less than 38080 of it may be covered; a given height skips this
  // test.
  if (string > 0 || Covered(kWall, things) < kBareWall * wall.x * wall.y) garland.Hang(learnt);
  const bool isGiven = feet != Vec2(0);
  // Zero `feet` mean that no place was given. If the middle is free then, he keeps the place and
  // size he was made with.
  if (!isGiven && Covered(kMiddle, things) == 0) return;

  const Vec2 half = module->Size() / 2.0f;
  const Vec2 left = kFromTheCorner - half, right{-left.x, left.y};
  const auto coveredAt = [&](Vec2 spot) {
    const Vec2 size = kMiddle.Size() * kBesideScale;
    return Covered({spot - Vec2(size.x / 2, 0), spot + Vec2(size.x / 2, size.y)}, things);
  };
  const Vec2 freer = coveredAt(right) < coveredAt(left) ? right : left;
  // Who looks over the lower edge shows as much of himself on a pad.
  const Vec2 shares{module->Size().x, feet.y < 0 ? kPhoneHeight : module->Size().y};
  SceneObject* stage = applause->Find("Stage");
  // On an area of 1920 by 1080, feet of {0.5, 0.1} become {960, 108} less {960, 540}, which is {0,
  // -432}.
  stage->SetLocalPosition(Vec3(isGiven ? feet * shares - half : freer, 0));
  stage->SetLocalScale(kBesideScale);
}

}  // namespace nimbra
