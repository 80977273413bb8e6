/*
 * Counts the time without a touch and then plays a short show on a clone of the waiting item.
 * InviteTouch loops without an end of its own and awaits ShowTouch, which a press cuts short;
 * `next` isn't asked during a show. The clone belongs to a Likeness inside ShowTouch, so it goes
 * when that routine does.
 */
#include "nimbra/props/InviteTouch.h"

#include <cmath>
#include <numbers>

#include "engine/draw/CanvasGroup.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Input.h"
#include "nimbra/props/TouchItem.h"

namespace nimbra {
namespace {

constexpr float kFirstAfter = 6, kAgainAfter = 8;
constexpr float kSeconds = 1.6f;
constexpr int kHops = 3;
constexpr float kHopHeight = 0.5f;
constexpr float kSwell = 0.18f;

float UnitOf(const SceneObject& object) {  // in the world
  return glm::distance(object.ToWorld({1, 0, 0}), object.ToWorld(Vec3(0)));
}

// Goes with the routine, however that ends.
struct Likeness {
  Likeness(const Invitation& invitation, SceneObject* stage)
      : object(invitation.item->Clone(stage, Keep::World)), group(object->GetOrAdd<CanvasGroup>()) {
    object->SetSize(invitation.item->Size());
    group->raycast = false;
    // It is there already, and makes no entrance.
    for (Animator* animator : object->FindAllBelow<Animator>()) animator->SetEnabled(false);
    // Keeps the apparent size under another parent: an item unit of 0.5 in the world on a stage
    // unit of 0.25 needs a scale of 2.
    object->SetLocalScale(UnitOf(*invitation.item) / UnitOf(*stage));
  }
  Likeness(const Likeness&) = delete;
  ~Likeness() {
    if (object) object->Destroy();
  }

  Ref<SceneObject> object;
  Ref<CanvasGroup> group;
};

bool IsHeld(const SceneObject& thing) {
  const TouchItem* item = thing.Get<TouchItem>();
  return item && item->IsDraging();
}

// Both are taken by value, since a coroutine doesn't keep the target of a reference alive while it
// is suspended.
Routine ShowTouch(Invitation invitation, Ref<SceneObject> stage) {
  const Likeness likeness(invitation, stage);
  SceneObject& figure = *likeness.object;
  const Vec3 from = figure.Position(), scale = figure.LocalScale();
  const auto wave = [](float share, int bows) {
    return std::abs(std::sin(share * bows * std::numbers::pi_v<float>));
  };
  for (float seconds = 0; seconds < kSeconds && !Service<Input>().WentDown();
       seconds += Now().delta) {
    const float share = seconds / kSeconds;
    if (invitation.goal) {
      const Vec3 place = Lerp(from, invitation.goal->Position(), invitation.way * share);
      figure.SetPosition(place + Vec3(0, kHopHeight * wave(share, kHops), 0));
      // Opaque for the first two thirds, then fading: at a share of 5/6 the alpha is 0.5.
      likeness.group->alpha = std::min(1.0f, 3 * (1 - share));
    } else {
      figure.SetLocalScale(scale * (1 + kSwell * wave(share, 2)));
    }
    co_await NextFrame();
  }
}

}  // namespace

Routine InviteTouch(Ref<SceneObject> stage, std::function<Invitation(int shown)> next) {
  int shown = 0;
  float idle = 0, after = kFirstAfter;
  for (;; co_await NextFrame()) {
    const Invitation invitation = next(shown);
    if (!invitation.item || IsHeld(*invitation.item) || Service<Input>().WentDown()) {
      idle = 0;
      after = kFirstAfter;
      continue;
    }
    idle += Now().delta;
    if (idle < after) continue;
    co_await ShowTouch(invitation, stage);
    ++shown;
    idle = 0;
    // The show counts towards the eight seconds, so 6.4 remain after it.
    after = kAgainAfter - kSeconds;
  }
}

}  // namespace nimbra
