#include "nimbra/playground/games/ghost/GhostItem.h"

#include <numbers>

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Text.h"

namespace nimbra {
namespace {

constexpr float moveSpeed = 250;
constexpr float upDownDis = 100;

const char* AnyIdle() {
  constexpr const char* kIdles[] = {"idle", "idle02", "idle03"};
  return kIdles[RandomInt(0, std::ssize(kIdles))];
}

Vec2 Heading(Vec2 direction) {
  return direction == Vec2(0) ? Vec2(1, 0) : glm::normalize(direction);
}

}  // namespace

void GhostItem::Describe(Fields& fields) {
  fields("ghostSpine", ghostSpine)("itemText", itemText)("GanTanHao", GanTanHao);
}

void GhostItem::SetContent(const std::string& word) {
  itemText->SetText(Trim(word));
  ShowMarks(false);
}

void GhostItem::ShowMarks(bool shown) {
  GanTanHao->SetActive(shown);
  itemText->object->Parent()->SetActive(shown);
}

void GhostItem::PlayThenIdle(const std::string& animation) {
  ghostSpine->PlayThenLoop(animation, AnyIdle());
}

Vec2 GhostItem::Room() const { return (object->Parent()->Size() - object->Size()) / 2.0f - 5.0f; }

void GhostItem::ItemRandomMove() {
  speedScale = 1;
  moving_.Stop();
  moving_ = StartRoutine(Wander());
}

Routine GhostItem::Wander() {
  for (Vec2 direction = Heading({RandomFloat(-1, 1), RandomFloat(-1, 1)});; co_await NextFrame()) {
    const Vec2 at = object->LocalPosition();
    for (const int axis : {0, 1}) {
      if (std::abs(at[axis]) < Room()[axis] || at[axis] * direction[axis] <= 0) continue;
      direction[axis] = at[axis] > 0 ? RandomFloat(-1, 0) : RandomFloat(0, 1);
      direction = Heading(direction);
    }
    object->SetLocalPosition({at + direction * moveSpeed * speedScale * Now().delta, 0});
  }
}

void GhostItem::TurnMoveType(Vec2 place, std::function<bool()> isLit, Callback<> resultAction) {
  ghostSpine->Play(AnyIdle(), true);
  moving_.Stop();
  moving_ = StartRoutine(Hide(place, std::move(isLit), std::move(resultAction)));
}

// In shares of the room: where a window has shrunk, no ghost may be left outside.
Routine GhostItem::Hide(Vec2 place, std::function<bool()> isLit, Callback<> resultAction) {
  hiding_ = true;
  for (float time = 0;; time += Now().delta) {
    const Vec2 at = place * (Room() - Vec2(0, upDownDis));
    object->SetLocalPosition(
        {at.x, at.y + std::sin(time * std::numbers::pi_v<float>) * upDownDis, 0});
    if (isLit()) break;
    co_await NextFrame();
  }
  hiding_ = false;
  resultAction();
}

void GhostItem::FindOut() {
  oldParent = object->Parent();
  object->SetParent(oldParent->Parent(), Keep::World);
  ShowMarks(true);
}

void GhostItem::BackToZero() {
  if (oldParent) object->SetParent(oldParent);
  GanTanHao->SetActive(false);
  object->SetLocalPosition(Vec3(0));
}

}  // namespace nimbra
