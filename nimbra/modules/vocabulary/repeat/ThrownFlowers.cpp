#include "nimbra/modules/vocabulary/repeat/ThrownFlowers.h"

#include "engine/core/Fields.h"
#include "engine/core/InTurn.h"
#include "engine/motion/Ease.h"

namespace nimbra {
namespace {

constexpr float kBetween = 0.16f;
constexpr float kFlightSeconds = 0.75f;
constexpr float kArc = 330;  // above the way from the audience
// How far in from where it lands, and how far below the stage.
constexpr Vec2 kAudience{0.5f, -170};

// So that the next one always lies where there is most room.
constexpr float kStepX = 0.445f, kStepY = 0.165f;

// Nothing lies under the microphone, in the middle.
constexpr float kFree = 0.17f;

constexpr Vec3 kWreath{0, 250, 0};  // its middle
constexpr float kRadius = 270, kFlowerScale = 1.25f;
constexpr float kFirstDegrees = -25, kLastDegrees = 205;
constexpr float kJoinSeconds = 0.6f, kBetweenJoining = 0.03f;

float BesideTheMiddle(float share) {
  return share < 0.5f ? share * (1 - kFree) : 1 - (1 - share) * (1 - kFree);
}

float Fraction(float number) { return number - std::floor(number); }

}  // namespace

void ThrownFlowers::Describe(Fields& fields) { fields("Kinds", Kinds); }

void ThrownFlowers::Throw(int count) {
  for (int i = 0; i < count && !Kinds.empty(); ++i, ++thrown_) {
    const Rect stage = object->LocalRect();
    const Vec2 share{BesideTheMiddle(Fraction(0.3f + thrown_ * kStepX)),
                     Fraction(0.5f + thrown_ * kStepY)};
    SceneObject* flower = InTurn(Kinds, thrown_)->Clone(object);
    lying_.emplace_back(flower);
    StartRoutine(Fly(flower, {stage.min + share * stage.Size(), 0}, i * kBetween));
  }
}

Routine ThrownFlowers::Fly(Ref<SceneObject> flower, Vec3 to, float delay) {
  const float lies = to.x < 0 ? 70 : -70;
  const Vec3 from{kAudience.x * to.x, object->LocalRect().min.y + kAudience.y, 0};
  co_await Seconds(delay);
  flower->SetActive(true);
  co_await Over(kFlightSeconds, [&](float share) {
    const Vec3 way = Lerp(from, to, share);
    flower->SetLocalPosition({way.x, way.y + 4 * kArc * share * (1 - share), 0});
    flower->SetLocalEuler({0, 0, lies + 360 * (1 - share)});
  });
}

void ThrownFlowers::MakeWreath() {
  const float last = std::max<float>(std::ssize(lying_) - 1, 1);
  for (size_t i = 0; i < lying_.size(); ++i) {
    const float angle = Lerp(kFirstDegrees, kLastDegrees, i / last);
    StartRoutine(Join(lying_[i], angle, i * kBetweenJoining));
  }
}

Routine ThrownFlowers::Join(Ref<SceneObject> flower, float angle, float delay) {
  const Vec3 from = flower->LocalPosition();
  const float lay = flower->LocalEuler().z;
  const Vec3 to =
      kWreath + kRadius * Vec3(std::cos(glm::radians(angle)), std::sin(glm::radians(angle)), 0);
  co_await Seconds(delay);
  co_await Over(kJoinSeconds, [&](float share) {
    const float eased = Eased(Ease::InOutSine, share);
    flower->SetLocalPosition(Lerp(from, to, eased));
    flower->SetLocalEuler({0, 0, Lerp(lay, angle + 180, eased)});
    flower->SetLocalScale(Lerp(1.0f, kFlowerScale, eased));
  });
}

}  // namespace nimbra
