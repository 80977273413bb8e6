#include "nimbra/lesson/parts/CurtainCall.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "engine/screen/Screen.h"
#include "nimbra/lesson/hud/Performer.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/parts/WordPicture.h"

namespace nimbra {
namespace {

constexpr Vec2 kRoom{900, 650};   // that it fills on the floor
constexpr float kGrowth = 1.15f;  // at least, against its size in a large card
constexpr float kStep = 250;      // from the picture's lower edge down to its feet
constexpr float kMargin = 45;     // below them

constexpr float kSpareSeconds = 0.05f;
constexpr float kShortest = 2 * Performer::kHopSeconds + Performer::kBowSeconds + kSpareSeconds;

}  // namespace

void CurtainCall::Describe(Fields& fields) { fields("Body", Body)("Figure", Figure); }

void CurtainCall::Of(WordPicture& picture, float seconds) {
  const LessonModule* module = picture.object->FindAbove<LessonModule>();
  if (!module || !picture.IsAnimated() || seconds < kShortest) return;

  SceneObject& area = *module->object;
  auto& call = *Instantiate("LessonModule/Parts/CurtainCall", &area)->Get<CurtainCall>();
  const Rect card = picture.object->LocalRect();
  const Vec3 edge = area.ToLocal(picture.object->ToWorld({card.Center().x, card.min.y, 0}));
  const float lowest = area.LocalRect().min.y + kMargin;
  call.object->SetLocalPosition({edge.x, std::max(edge.y - kStep, lowest), 0});
  call.StandIn(*picture.Animation);
  call.StartRoutine(call.Play(seconds));
}

// It goes on moving as it did in the card.
void CurtainCall::StandIn(SkeletonView& inside) {
  inside_ = &inside;
  Figure->SetSkeleton(inside.GetSkeleton());
  Figure->Play(inside.Animation(), true);
  Figure->SetTime(inside.Time());
  inside.SetAlpha(0);

  const Rect box = Figure->DrawnRect();
  // What floats has its shadow below it.
  const std::optional<Mat4> shadow = Figure->BoneMatrix(Figure->without);
  const Vec2 feet{box.Center().x, shadow ? std::min((*shadow)[3].y, box.min.y) : box.min.y};
  Figure->object->SetLocalPosition(Vec3(-feet, 0));
  const Vec2 size = glm::max(Vec2(box.Size().x, box.max.y - feet.y), Vec2(1));
  const float scale = std::min(kRoom.x / size.x, kRoom.y / size.y);
  Body->SetSize(std::max(scale, kGrowth * ScaleInCard()), scale * size.x);
}

// The next word may come before it is back.
void CurtainCall::OnLateUpdate() {
  if (!inside_ || !inside_->object->IsShown() || inside_->GetSkeleton() != Figure->GetSkeleton())
    object->Destroy();
}

void CurtainCall::OnDisable() {
  if (inside_) inside_->SetAlpha(1);
}

Routine CurtainCall::Play(float seconds) {
  const double back = Now().time + seconds - kSpareSeconds - Performer::kHopSeconds;
  co_await Body->HopFrom(PlaceInCard(), ScaleInCard());
  co_await Seconds((seconds - kShortest) / 2);
  co_await Body->Bow();
  co_await Until([back] { return Now().time > back; });
  co_await Body->HopTo(PlaceInCard(), ScaleInCard());
  object->Destroy();
}

Vec2 CurtainCall::PlaceInCard() const {
  const Vec3 feet = -Figure->object->LocalPosition();
  return Vec2(object->ToLocal(inside_->object->ToWorld(feet)));
}

float CurtainCall::ScaleInCard() const {
  return inside_->object->WorldScale().x / object->WorldScale().x;
}

}  // namespace nimbra
