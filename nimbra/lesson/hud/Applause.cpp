/*
 * Places the dancing mascot and hangs up what was learnt when a module ends. Applaud first
 * measures what is still in view, then settles where he stands, and from that works out how much
 * room the cards have above his head. An ending on a stage leaves this path early and hands the
 * items to Cast instead. Positions are counted from the module's middle, with y upwards.
 */
#include "nimbra/lesson/hud/Applause.h"

#include <algorithm>

#include "engine/motion/SkeletonView.h"
#include "engine/screen/Screen.h"
#include "nimbra/lesson/hud/Cast.h"
#include "nimbra/lesson/hud/InView.h"
#include "nimbra/lesson/hud/PlaysIn.h"

namespace nimbra {
namespace {

constexpr Rect kMiddle{{-230, -440}, {230, 0}};  // what he takes up there
constexpr Rect kWall{{-560, 40}, {560, 380}};    // where the garland hangs
constexpr float kBareWall = 0.1f;                // as much of it may be covered
constexpr Vec2 kFromTheCorner{225, 60};
constexpr float kBesideScale = 0.7f, kPeepingScale = 0.62f;
constexpr float kArmsReach = 184;  // beside him, at either of these scales
constexpr float kAboveHead = 85;   // with the string's sag
constexpr size_t kFewCards = 3;
constexpr float kPhoneHeight = 1080;

// Sums the overlaps, so a part of the spot that lies under two things counts twice. The result
// serves for comparison and can exceed the spot's own area.
float Covered(const Rect& spot, const std::vector<Rect>& things) {
  float area = 0;
  for (const Rect& thing : things) {
    const Vec2 shared = glm::min(spot.max, thing.max) - glm::max(spot.min, thing.min);
    if (shared.x > 0 && shared.y > 0) area += shared.x * shared.y;
  }
  return area;
}

// Of a share of a phone's height, from the middle, on any screen. A scene stands on the lower edge.
float HeightIn(const PlaysIn& place, float share) {
  // Without a picture, on a module 1440 high, a share of 0.25 gives -720 + 270 = -450: 270 above
  // the lower edge, as on a phone. With a picture, its line moves with the module's height and the
  // distance from that line stays in phone units.
  const float line = place.Where.Picture ? place.Where.Line : 0;
  return (line - 0.5f) * place.object->Size().y + (share - line) * kPhoneHeight;
}

void StandAsTold(SceneObject& stage, const PlaysIn& place, Vec2 area) {
  const Vec2 feet = place.CheerAt, half = area / 2.0f;
  // Who looks over the lower edge shows as much of himself on a pad.
  const Vec2 shares{area.x, feet.y < 0 ? kPhoneHeight : area.y};
  // Keeps his arms inside: on a module 1440 wide he stands at most 720 - 184 = 536 from the
  // middle. The lower bound of 0 keeps the clamp's range from being reversed on a very narrow one.
  const float reach = std::max(half.x - kArmsReach, 0.0f);
  // What he stands behind belongs to the picture, which is centred on any screen.
  const Vec2 spot = feet * shares - Vec2(half.x, place.Front ? kPhoneHeight / 2 : half.y);
  stage.SetLocalPosition({std::clamp(spot.x, -reach, reach), spot.y, 0});
  stage.SetLocalScale(feet.y < 0 ? kPeepingScale : kBesideScale);
}

void StandInFreerCorner(SceneObject& stage, Vec2 area, const std::vector<Rect>& things) {
  const Vec2 left = kFromTheCorner - area / 2.0f, right{-left.x, left.y};
  const auto coveredAt = [&](Vec2 spot) {
    const Vec2 size = kMiddle.Size() * kBesideScale;
    return Covered({spot - Vec2(size.x / 2, 0), spot + Vec2(size.x / 2, size.y)}, things);
  };
  // When both corners are equally covered, he takes the left one.
  stage.SetLocalPosition(Vec3(coveredAt(right) < coveredAt(left) ? right : left, 0));
  stage.SetLocalScale(kBesideScale);
}

void HangInRows(const Refs<Garland>& rows, const std::vector<Garland::Item>& learnt) {
  // Rounded up, so 5 items on 2 rows hang as 3 and 2. A late row may get none, as with 4 items on
  // 3 rows. There must be at least one row, which the caller checks.
  const size_t each = (learnt.size() + rows.size() - 1) / rows.size();
  for (auto from = learnt.begin(); Garland * row : rows) {
    const auto end = from + std::min<size_t>(each, learnt.end() - from);
    row->Hang({from, end});
    from = end;
  }
}

}  // namespace

void Applaud(SceneObject* module, const std::vector<Garland::Item>& learnt,
             const SceneObject* leaving) {
  const PlaysIn* place = module->Get<PlaysIn>();
  const Vec2 feet = place ? place->CheerAt : Vec2(0);
  const float string = place ? place->HangAt : 0, width = place ? place->HangWidth : 0;
  // Gathered before the applause is made, so that its own mascot isn't among the figures hidden
  // below.
  const std::vector<SkeletonView*> cast = module->FindAllBelow<SkeletonView>(Among::Shown);
  SceneObject* applause = Instantiate("LessonModule/Parts/Applause", module);
  applause->SetActive(false);
  const auto mascot = applause->FindBelow<SkeletonView>()->GetSkeleton();
  for (SkeletonView* figure : cast)
    if (figure->GetSkeleton() == mascot) figure->object->SetActive(false);

  // Measured while the applause is inactive and the module's own mascot is hidden, so that neither
  // counts as covering a spot.
  const std::vector<Rect> things = ThingsInView(*module, *module, 0, leaving);
  applause->SetActive(true);
  SceneObject& stage = *applause->Find("Stage");
  Garland& garland = *applause->FindBelow<Garland>();
  const Vec2 half = module->Size() / 2.0f, wall = kWall.Size();
  SceneObject* front = place ? place->Front : nullptr;
  if (width > 0) garland.Room.x = width;
  if (string > 0) garland.object->SetLocalPosition({0, (string * 2 - 1) * half.y, 0});
  const bool onStage = place && place->End == PlaysIn::Ending::Stage;
  // The wall measures 1120 by 340, so less than 38080 of its 380800 may be covered.
  const bool hangs = string > 0 || Covered(kWall, things) < kBareWall * wall.x * wall.y;

  if (onStage) {
    stage.SetLocalPosition({feet.x * module->Size().x - half.x, HeightIn(*place, feet.y), 0});
    Cast& cast = Cast::Of(module, HeightIn(*place, string));
    if (width > 0) cast.Width = width;
    cast.From = place->From;
    cast.delay = place->HangAfter;
    return cast.Enter(learnt);
  }
  // Zero means that no place was told, which includes a module without PlaysIn, so the pointer is
  // set where it is followed here.
  if (feet != Vec2(0)) {
    StandAsTold(stage, *place, module->Size());
  } else if (Covered(kMiddle, things) > 0) {
    StandInFreerCorner(stage, module->Size(), things);
  } else if (hangs && !learnt.empty() && learnt.size() < kFewCards) {
    stage.SetLocalScale(kBesideScale);  // to leave room for larger cards
  }

  // His height with a twentieth to spare: standing at -440 in full scale, his head is at -440 +
  // 462 = 22. If nothing is left above it, the garland keeps the height it came with.
  const float head = stage.LocalPosition().y + kMiddle.Size().y * 1.05f * stage.LocalScale().y;
  const float room = garland.object->LocalPosition().y - head - kAboveHead;
  if (room > 0) garland.Room.y = room;
  garland.flies = place && place->End == PlaysIn::Ending::Outdoors;
  if (place && !place->HangOn.empty()) {
    HangInRows(place->HangOn, learnt);
  } else if (hangs) {
    garland.Hang(learnt);
  }
  if (!front) return;
  front->SetActive(true);
  front->MoveToLast();
}

}  // namespace nimbra
