/*
 * Moves a figure between some place and its object's own origin, and bends it at the waist. Both
 * hops follow the one curve in Fly; HopTo runs its share backwards and so retraces HopFrom.
 * SetSize gives the scale that a hop has at the floor, so it comes before the hops.
 */
#include "nimbra/lesson/show/Performer.h"

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"

namespace nimbra {
namespace {

constexpr float kArc = 80;  // of a hop, above its higher end
constexpr float kShadowShare = 0.8f;
constexpr float kLandSeconds = 0.3f;
constexpr Vec3 kLanding{1.08f, 0.86f, 1};
constexpr float kBendSeconds = 0.25f;
constexpr Vec3 kBent{1.09f, 0.757f, 1};
constexpr float kBentDegrees = 7.5f;

}  // namespace

void Performer::Describe(Fields& fields) {
  fields("Shadow", Shadow)("Body", Body)("Waist", Waist)("Stand", Stand);
}

void Performer::SetSize(float scale, float width) {
  scale_ = scale;
  Shadow->SetWidth(kShadowShare * width);
}

Routine Performer::HopFrom(Vec2 place, float scale) {
  co_await Over(kHopSeconds, [=, this](float share) { Fly(place, scale, share); });
  // Fly has ended at scale_, to which this springs back from the squash. It isn't awaited: the
  // routine ends while the figure still settles.
  Tween::Scale(Body, scale_ * kLanding, kLandSeconds).From().With(Ease::OutBack);
}

Routine Performer::HopTo(Vec2 place, float scale) {
  return Over(kHopSeconds, [=, this](float share) { Fly(place, scale, 1 - share); });
}

void Performer::Fly(Vec2 there, float scale, float share) {
  // Thrown up from one height, and down to the other.
  const float top = std::max(there.y, 0.0f) + kArc;
  // If there.y is 20, top is 100 and fall runs from -8.94 to 10: the height starts at 20, peaks at
  // 100 about 0.47 of the way, and ends at 0.
  const float up = std::sqrt(top - there.y), fall = (up + std::sqrt(top)) * share - up;
  Body->SetLocalPosition({there.x * (1 - share), top - fall * fall, 0});
  Body->SetLocalScale(Lerp(scale, scale_, share * share));
  Shadow->SetLocalScale(share * share);
}

Routine Performer::Bow() {
  // The bow returns to the angle found here, so it must not begin while another one bends the
  // waist.
  const float upright = Waist->LocalEuler().z;
  Tween::Scale(Waist, kBent, kBendSeconds).With(Ease::InOutSine);
  co_await Tween::Rotate(Waist, upright - kBentDegrees, kBendSeconds).With(Ease::InOutSine);
  Tween::Scale(Waist, 1, kBowSeconds - kBendSeconds).With(Ease::OutBack);
  co_await Tween::Rotate(Waist, upright, kBowSeconds - kBendSeconds).With(Ease::OutBack);
}

}  // namespace nimbra
