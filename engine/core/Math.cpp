#include "engine/core/Math.h"

#include <charconv>

namespace engine {

Quat FromEuler(Vec3 degrees) {
  const Vec3 angles = glm::radians(degrees);
  return glm::angleAxis(angles.y, Vec3(0, 1, 0)) * glm::angleAxis(angles.x, Vec3(1, 0, 0)) *
         glm::angleAxis(angles.z, Vec3(0, 0, 1));
}

Vec3 ToEuler(Quat rotation) {
  const glm::mat3 m = glm::mat3_cast(glm::normalize(rotation));
  const float sinX = std::clamp(-m[2][1], -1.0f, 1.0f);
  // Looking straight up or down, y and z turn about the same axis: y takes it all.
  const Vec3 angles =
      std::abs(sinX) > 0.99999f
          ? Vec3(std::asin(sinX), std::atan2(-m[0][2], m[0][0]), 0)
          : Vec3(std::asin(sinX), std::atan2(m[2][0], m[2][2]), std::atan2(m[0][1], m[1][1]));
  Vec3 degrees = glm::degrees(angles);
  for (int axis = 0; axis < 3; ++axis) {
    degrees[axis] = degrees[axis] < -1e-4f ? degrees[axis] + 360 : std::max(degrees[axis], 0.0f);
  }
  return degrees;
}

Quat Lerp(const Quat& from, const Quat& to, float share) {
  const float t = Clamp01(share);
  return glm::normalize(from * (1 - t) + (glm::dot(from, to) < 0 ? -to : to) * t);
}

std::optional<Color> Color::FromHex(std::string_view text) {
  if (text.starts_with('#')) text.remove_prefix(1);
  uint32_t value = 0;
  const char* end = text.data() + text.size();
  if (std::from_chars(text.data(), end, value, 16).ptr != end) return std::nullopt;
  switch (text.size()) {
    case 3:
      return FromBytes((value >> 8) * 17, (value >> 4 & 15) * 17, (value & 15) * 17);
    case 6:
      return FromBytes(value >> 16, value >> 8 & 255, value & 255);
    case 8:
      return FromBytes(value >> 24, value >> 16 & 255, value >> 8 & 255, value & 255);
    default:
      return std::nullopt;
  }
}

}  // namespace engine
