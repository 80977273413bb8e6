#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <optional>
#include <string_view>

// Space: x to the right, y up, z away from the viewer. Angles are degrees; a positive turn about z
// is counter-clockwise on the screen.
namespace engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

inline constexpr Quat kNoRotation{1, 0, 0, 0};

// A turn about z, then x, then y, and back again with each angle in 0..360.
Quat FromEuler(Vec3 degrees);
Vec3 ToEuler(Quat rotation);

inline float Clamp01(float value) { return std::clamp(value, 0.0f, 1.0f); }

// The value at `share` of the way; the share is clamped to 0..1.
template <class T>
T Lerp(const T& from, const T& to, float share) {
  return from + (to - from) * Clamp01(share);
}
// Normalised linear interpolation, the shorter way round.
Quat Lerp(const Quat& from, const Quat& to, float share);

// The nearest whole number; halves go to the even one.
inline int RoundToInt(double value) { return static_cast<int>(std::lrint(value)); }

struct Rect {
  Vec2 min{0};
  Vec2 max{0};

  Vec2 Size() const { return max - min; }
  Vec2 Center() const { return (min + max) / 2.0f; }
  bool Contains(Vec2 point) const {
    return point.x >= min.x && point.x <= max.x && point.y >= min.y && point.y <= max.y;
  }
  bool operator==(const Rect&) const = default;
};

struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  static constexpr Color FromBytes(int r, int g, int b, int a = 255) {
    return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f};
  }
  // "#rgb", "#rrggbb" or "#rrggbbaa"; the "#" may be left out.
  static std::optional<Color> FromHex(std::string_view text);

  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  Color operator+(Color o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
  Color operator-(Color o) const { return {r - o.r, g - o.g, b - o.b, a - o.a}; }
  Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  Color operator*(float k) const { return {r * k, g * k, b * k, a * k}; }
  bool operator==(const Color&) const = default;
};

inline constexpr Color kWhite{1, 1, 1, 1};
inline constexpr Color kBlack{0, 0, 0, 1};
inline constexpr Color kTransparent{0, 0, 0, 0};

}  // namespace engine
