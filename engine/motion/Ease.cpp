/*
 * Turns the share of time that has passed into the share of a movement that is done. Eased pins
 * both ends and picks a shape from a table by the enum's value, while EaseNamed searches the same
 * table by name and turns the position back into the enum. The table's default entry calls Eased
 * once more with the easing that a service holds.
 */
#include "engine/motion/Ease.h"

#include <cmath>
#include <numbers>
#include <stdexcept>
#include <string>

#include "engine/core/Stage.h"

namespace engine {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kOvershoot = 1.70158f;  // swings a tenth of the way beyond its end

using Shape = float (*)(float);

float Sine(float u) { return 1 - std::cos(u * kPi / 2); }
float Quad(float u) { return u * u; }
float Expo(float u) { return std::exp2(10 * (u - 1)); }
float Swing(float u, float overshoot) { return u * u * ((overshoot + 1) * u - overshoot); }
float Back(float u) { return Swing(u, kOvershoot); }
// Dips by about 0.2, which InOut halves to the same tenth that Back has.
float WideBack(float u) { return Swing(u, kOvershoot * 1.525f); }

// At 1 the formula is still about 0.0005 beyond the end; Eased never asks for it there.
float OutElastic(float u) { return 1 - std::exp2(-10 * u) * std::cos(u * 2 * kPi / 0.3f); }

// A fall and three hops, each a quarter as high as the one before.
float OutBounce(float u) {
  // Counts time in lengths of the first fall: 1 + 1 + 0.5 + 0.25 = 2.75.
  const float t = u * 2.75f;
  // A parabola that is lowest at `top` and reaches 1 at each touch: for the first hop, t = 1 gives
  // 0.25 + 0.75.
  const auto hop = [t](float top, float height) { return (t - top) * (t - top) + 1 - height; };
  if (t < 1) return hop(0, 1);
  if (t < 2) return hop(1.5f, 1 / 4.0f);
  if (t < 2.5f) return hop(2.25f, 1 / 16.0f);
  return hop(2.625f, 1 / 64.0f);
}

template <Shape in>
float Out(float u) {
  // Runs the shape backwards and upside down, so a slow start becomes a slow end.
  return 1 - in(1 - u);
}

template <Shape in>
float InOut(float u) {
  // With Quad, 0.25 gives 0.5² / 2 = 0.125 and 0.75 gives 0.875.
  return u < 0.5f ? in(2 * u) / 2 : 1 - in(2 - 2 * u) / 2;
}

// In the order of `Ease`.
constexpr struct {
  std::string_view name;
  Shape shape;
} kEasings[] = {
    {"default", [](float u) { return Eased(DefaultEase(), u); }},
    {"linear", [](float u) { return u; }},
    {"smooth", [](float u) { return u * u * (3 - 2 * u); }},
    {"inSine", Sine},
    {"outSine", Out<Sine>},
    {"inOutSine", [](float u) { return (1 - std::cos(u * kPi)) / 2; }},
    {"inQuad", Quad},
    {"outQuad", Out<Quad>},
    {"inOutQuad", InOut<Quad>},
    {"outExpo", Out<Expo>},
    {"inBack", Back},
    {"outBack", Out<Back>},
    {"inOutBack", InOut<WideBack>},
    {"outElastic", OutElastic},
    {"outBounce", OutBounce},
    {"hold", [](float) { return 0.0f; }},
};

struct Chosen {
  Ease ease = Ease::OutExpo;
};

}  // namespace

float Eased(Ease ease, float share) {
  if (share <= 0) return 0;
  if (share >= 1) return 1;
  // The enum's value is the index, so a new easing needs the same place in both lists.
  return kEasings[static_cast<int>(ease)].shape(share);
}

Ease DefaultEase() { return Service<Chosen>().ease; }

void SetDefaultEase(Ease ease) {
  // Default as its own choice would make the table's first entry call itself without end.
  if (ease != Ease::Default) Service<Chosen>().ease = ease;
}

std::optional<Ease> EaseNamed(std::string_view name) {
  for (const auto& easing : kEasings) {
    if (easing.name == name) return static_cast<Ease>(&easing - kEasings);
  }
  return {};
}

void ReadField(Ease& value, std::string_view text, const FieldContext&) {
  const std::optional<Ease> ease = EaseNamed(text);
  if (!ease) throw std::runtime_error('"' + std::string(text) + "\" is not an easing");
  value = *ease;
}

}  // namespace engine
