#include "nimbra/lesson/parts/CurtainCall.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/screen/Screen.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/parts/WordPicture.h"

namespace nimbra {
namespace {

constexpr Vec2 kRoom{900, 650};   // that it fills on the floor
constexpr float kGrowth = 1.15f;  // at least, against its size in a large card
constexpr float kStep = 250;      // from the picture's lower edge down to its feet
constexpr float kMargin = 45;     // below them

constexpr float kArc = 80;  // of a hop, above the higher end
constexpr Vec3 kLanding{1.08f, 0.86f, 1};
constexpr Vec3 kBent{1.09f, 0.757f, 1};
constexpr float kBentDegrees = 7.5f;

constexpr float kHopSeconds = 0.43f, kLandSeconds = 0.3f;
constexpr float kBendSeconds = 0.25f, kRiseSeconds = 0.3f;
constexpr float kSpareSeconds = 0.05f;
constexpr float kShortest = 2 * kHopSeconds + kBendSeconds + kRiseSeconds + kSpareSeconds;

}  // namespace

void CurtainCall::Describe(Fields& fields) {
  fields("Shadow", Shadow)("Body", Body)("Waist", Waist)("Figure", Figure);
}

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
  feet_ = {box.Center().x, shadow ? std::min((*shadow)[3].y, box.min.y) : box.min.y};
  Figure->object->SetLocalPosition(Vec3(-feet_, 0));
  const Vec2 size = glm::max(Vec2(box.Size().x, box.max.y - feet_.y), Vec2(1));
  scale_ = std::max(std::min(kRoom.x / size.x, kRoom.y / size.y), kGrowth * ScaleInCard());
  Shadow->SetWidth(0.8f * scale_ * size.x);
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
  const double back = Now().time + seconds - kSpareSeconds;
  co_await Over(kHopSeconds, [this](float share) { Fly(share); });
  Tween::Scale(Body, scale_ * kLanding, kLandSeconds).From().With(Ease::OutBack);
  co_await Seconds((seconds - kShortest) / 2);
  co_await Bow();
  co_await Until([back] { return Now().time > back - kHopSeconds; });
  co_await Over(kHopSeconds, [this](float share) { Fly(1 - share); });
  object->Destroy();
}

Routine CurtainCall::Bow() {
  const float upright = Waist->LocalEuler().z;
  Tween::Scale(Waist, kBent, kBendSeconds).With(Ease::InOutSine);
  co_await Tween::Rotate(Waist, upright - kBentDegrees, kBendSeconds).With(Ease::InOutSine);
  Tween::Scale(Waist, 1, kRiseSeconds).With(Ease::OutBack);
  co_await Tween::Rotate(Waist, upright, kRiseSeconds).With(Ease::OutBack);
}

float CurtainCall::ScaleInCard() const {
  return inside_->object->WorldScale().x / object->WorldScale().x;
}

void CurtainCall::Fly(float share) {
  const Vec2 card = Vec2(object->ToLocal(inside_->object->ToWorld(Vec3(feet_, 0))));
  // Thrown up from one height, and down to the other.
  const float top = std::max(card.y, 0.0f) + kArc;
  const float up = std::sqrt(top - card.y), fall = (up + std::sqrt(top)) * share - up;
  Body->SetLocalPosition({card.x * (1 - share), top - fall * fall, 0});
  Body->SetLocalScale(Lerp(ScaleInCard(), scale_, share * share));
  Shadow->SetLocalScale(share * share);
}

}  // namespace nimbra
