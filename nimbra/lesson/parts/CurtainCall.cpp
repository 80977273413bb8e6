#include "nimbra/lesson/parts/CurtainCall.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/parts/GivesWay.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/lesson/show/Performer.h"

namespace nimbra {
namespace {

constexpr Vec2 kRoom{900, 650};   // that it fills on the floor
constexpr float kGrowth = 1.15f;  // at least, against its size in a large card
constexpr float kStep = 250;      // from the picture's lower edge down to its feet
constexpr float kMargin = 45;     // below them
constexpr float kFloor = 250;     // is in every place at least so high

constexpr Vec2 kRoomBeside{430, 560};  // beside a word
constexpr float kAside = 490;          // from the middle, if the edge is far enough
constexpr float kGap = 20;
constexpr float kLean = 65;  // what it holds may reach so far out when it bows

constexpr float kSpareSeconds = 0.05f;
constexpr float kShortest = 2 * Performer::kHopSeconds + Performer::kBowSeconds + kSpareSeconds;

}  // namespace

void CurtainCall::Describe(Fields& fields) { fields("Body", Body)("Figure", Figure); }

void CurtainCall::Of(WordPicture& picture, float seconds, const Text* word) {
  const LessonModule* module = picture.object->FindAbove<LessonModule>();
  if (!module || !picture.IsAnimated() || seconds < kShortest) return;
  if (word && word->CharacterCount() == 1) return;

  SceneObject& area = *module->object;
  const auto stage = Instantiate("LessonModule/Parts/CurtainCall", &area);
  if (!stage) return;  // a bow is worth no module
  auto& call = *stage->Get<CurtainCall>();
  const Rect card = picture.object->LocalRect();
  const Vec3 edge = area.ToLocal(picture.object->ToWorld({card.Center().x, card.min.y, 0}));
  const float bottom = area.LocalRect().min.y;
  float feet = edge.y - kStep;
  if (!word) feet = std::min(feet, bottom + kFloor);  // the picture may hang high on the wall
  call.object->SetLocalPosition({edge.x, std::max(feet, bottom + kMargin), 0});
  const Vec2 size = call.StandIn(*picture.Animation);
  const float grown = kGrowth * call.ScaleInCard();
  if (!word) {
    const float scale = std::max(std::min(kRoom.x / size.x, kRoom.y / size.y), grown);
    call.Body->SetSize(scale, scale * size.x);
  } else if (!call.StandBeside(*word, size)) {
    call.object->SetLocalPosition(edge);
    call.Body->SetSize(grown, grown * size.x);
  }
  call.StartRoutine(call.Play(seconds));
}

// It goes on moving as it did in the card.
Vec2 CurtainCall::StandIn(SkeletonView& inside) {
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
  return glm::max(Vec2(box.Size().x, box.max.y - feet.y), Vec2(1));
}

// On the side where fewer others stand; false if there is no room for it as large as in its card.
bool CurtainCall::StandBeside(const Text& word, Vec2 size) {
  const SceneObject& area = *object->Parent();
  const float scale = std::min(kRoomBeside.x / size.x, kRoomBeside.y / size.y);
  const float half = scale * size.x / 2;
  const float letters = word.ShownSize().x / 2 * word.object->WorldScale().x / area.WorldScale().x;
  const float edge = area.Size().x / 2 - half;
  const float aside =
      std::min({kAside, edge - kGap, std::max(edge - kLean, letters + kGap + half)});
  if (scale < ScaleInCard() || aside - half < letters + kGap) return false;

  float others = 0;
  for (const SkeletonView* one : object->Parent()->FindAllBelow<SkeletonView>(Among::Shown)) {
    const float x = area.ToLocal(one->object->Position()).x;
    if (std::abs(x) > aside - half) others += x < 0 ? -1 : 1;
  }
  object->SetLocalPosition({others < 0 ? aside : -aside, object->LocalPosition().y, 0});
  Body->SetSize(scale, scale * size.x);

  for (GivesWay* thing : object->Parent()->FindAllBelow<GivesWay>(Among::Shown)) {
    const Rect box = thing->object->LocalRect();
    const float x = area.ToLocal(thing->object->ToWorld(Vec3(box.Center(), 0))).x;
    if (std::abs(x - object->LocalPosition().x) < half + box.Size().x / 2) thing->To(*object);
  }
  return true;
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
