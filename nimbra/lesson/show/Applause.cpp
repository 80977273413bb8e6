/*
 * Brings the mascot and the learnt cards into a module as it ends, in places worked out from what
 * is still on view. Applaud adds the applause inactive, measures the remaining things, and only
 * then shows it, hangs a garland if the wall allows and picks the mascot's place. The height of
 * his head then gives the room for garlands that have set none. ShowLearnt must come after that,
 * because it makes the garlands lay out their cards at once.
 */
#include "nimbra/lesson/show/Applause.h"

#include <algorithm>

#include "engine/motion/SkeletonView.h"
#include "engine/screen/Screen.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/lesson/show/Cast.h"
#include "nimbra/lesson/show/Garland.h"
#include "nimbra/lesson/show/InView.h"
#include "nimbra/lesson/show/MascotSpot.h"
#include "nimbra/props/ShowSoftly.h"

namespace nimbra {
namespace {

constexpr Rect kMiddle{{-230, -440}, {230, 0}};  // what he takes up there
constexpr Rect kWall{{-560, 40}, {560, 380}};    // where the garland hangs
constexpr float kBareWall = 0.1f;                // as much of it may be covered
constexpr Vec2 kFromTheCorner{225, 60};
constexpr float kBesideScale = 0.7f;
constexpr float kAboveHead = 85;  // with the string's sag
constexpr float kString = 400;
constexpr size_t kFewCards = 3;

// Adds up the overlap with each thing by itself, so where two things lie on each other their area
// counts twice. Rectangles that merely touch add nothing.
float Covered(const Rect& spot, const std::vector<Rect>& things) {
  float area = 0;
  for (const Rect& thing : things) {
    const Vec2 shared = glm::min(spot.max, thing.max) - glm::max(spot.min, thing.min);
    if (shared.x > 0 && shared.y > 0) area += shared.x * shared.y;
  }
  return area;
}

// Compares his shrunken rectangle in both corners, with his feet at the middle of its lower edge;
// a tie goes to the left. In an area of 1280 by 720 the feet come to x -415 or 415, at y -300.
void StandInFreerCorner(SceneObject& stage, Vec2 area, const std::vector<Rect>& things) {
  const Vec2 left = kFromTheCorner - area / 2.0f, right{-left.x, left.y};
  const auto coveredAt = [&](Vec2 spot) {
    const Vec2 size = kMiddle.Size() * kBesideScale;
    return Covered({spot - Vec2(size.x / 2, 0), spot + Vec2(size.x / 2, size.y)}, things);
  };
  const bool toRight = coveredAt(right) < coveredAt(left);
  const Vec2 corner(toRight ? 1 : 0, 0);
  stage.SetAnchors(corner, corner);  // he stays there when the screen changes
  stage.SetLocalPosition(Vec3(toRight ? right : left, 0));
  stage.SetLocalScale(kBesideScale);
}

void StandOn(SceneObject& stage, const MascotSpot& spot) {
  // The callback holds the stage by reference, so it must not run once the stage is gone.
  FitToScreen(&stage, [&stage, place = Ref(spot.object)] { stage.SetPosition(place->Position()); });
  stage.SetLocalScale(spot.object->LocalScale().x);
  if (!spot.Front) return;
  spot.Front->SetActive(true);
  spot.Front->MoveToLast();
}

}  // namespace

void Applaud(SceneObject* module, const std::vector<Learnt>& learnt, const SceneObject* leaving) {
  // Collected before the applause is added, or its own mascot would be among those hidden below.
  const std::vector<SkeletonView*> figures = module->FindAllBelow<SkeletonView>(Among::Shown);
  const auto applause = Instantiate("LessonModule/Parts/Applause", module);
  applause->SetActive(false);
  const auto mascot = applause->FindBelow<SkeletonView>()->GetSkeleton();
  for (SkeletonView* figure : figures)
    if (figure->GetSkeleton() == mascot) ShowSoftly(*figure->object, false);

  // Measured while the applause is still inactive, so that it doesn't count as a thing in its own
  // way.
  const std::vector<Rect> things = ThingsInView(*module, *module, 0, leaving);
  applause->SetActive(true);
  const Vec2 wall = kWall.Size();
  // The wall measures 1120 by 340, so things covering 38080 or more keep the garland away: a
  // single one of 200 by 200 within it is enough.
  const bool isBare = Covered(kWall, things) < kBareWall * wall.x * wall.y;
  const bool hasPlace = module->FindBelow<Cast>() || module->FindBelow<Garland>();
  if (isBare && !hasPlace) {
    const auto garland = Instantiate("LessonModule/Parts/Garland", applause);
    garland->SetLocalPosition({0, kString, 0});
    garland->MoveToFirst();
  }
  // Searched only now, so that a garland just added gets its room and its cards like the module's
  // own.
  const std::vector<Garland*> garlands = module->FindAllBelow<Garland>();

  SceneObject& stage = *applause->Find("Stage");
  if (const auto spots = module->FindAllBelow<MascotSpot>(Among::Shown); !spots.empty()) {
    StandOn(stage, *spots.back());
  } else if (Covered(kMiddle, things) > 0) {
    StandInFreerCorner(stage, module->Size(), things);
  } else if (!garlands.empty() && !learnt.empty() && learnt.size() < kFewCards) {
    stage.SetLocalScale(kBesideScale);  // to leave room for larger cards
  }

  // With the stage at y -300 and scale 0.7, the head is at -300 + 440 * 1.05 * 0.7 = 23.4. A
  // string at 400 then leaves 400 - 23.4 - 85 = 291.6 for the cards. A result of 0 makes the
  // garland use its usual height.
  const float head = stage.LocalPosition().y + kMiddle.Size().y * 1.05f * stage.LocalScale().y;
  for (Garland* garland : garlands) {
    const float string = module->ToLocal(garland->object->Position()).y;
    if (garland->Room.y == 0) garland->Room.y = std::max(string - head - kAboveHead, 0.0f);
  }
  ShowLearnt(*module, learnt);
}

void ShowLearnt(SceneObject& module, const std::vector<Learnt>& learnt) {
  if (Cast* cast = module.FindBelow<Cast>()) return cast->Enter(learnt);
  const std::vector<Garland*> rows = module.FindAllBelow<Garland>();
  if (rows.empty()) return;
  // Rounded up, so no card is left over: 7 on 3 rows hang as 3, 3 and 1. Later rows may get none,
  // as 5 on 4 rows give 2, 2, 1 and 0, and such a row hides itself.
  const size_t each = (learnt.size() + rows.size() - 1) / rows.size();
  for (auto from = learnt.begin(); Garland * row : rows) {
    const auto end = from + std::min<size_t>(each, learnt.end() - from);
    row->Hang({from, end});
    from = end;
  }
}

}  // namespace nimbra
