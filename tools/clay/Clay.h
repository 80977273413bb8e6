#pragma once

#include <functional>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <nlohmann/json_fwd.hpp>
#include <vector>

namespace tools {

using Json = nlohmann::ordered_json;
using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;

Vec2 ToVec2(const Json& numbers);
Vec3 ToVec3(const Json& numbers);
Vec3 ToColor(const Json& hex);  // "#rrggbb"

// The shape of a head or a chest: between a ball (squareness 2) and a box, narrower below.
struct Egg {
  static Egg From(const Json& record);

  Vec3 At(float around, float up) const;  // both -1..1; the front is at 0, 0
  Vec3 Front(Vec2 spot) const;            // straight before a spot, which counts from its center
  Vec3 Normal(Vec3 point) const;

  Vec3 center, radii;
  float squareness, taper;

 private:
  Vec2 Girth(float height) const;
};

// Coloured triangles, and the few ways of forming them. What is added hangs on `joint`.
class Clay {
 public:
  struct Point {
    Vec3 position, normal, color;
    int joint = 0, nextJoint = 0;
    float nextShare = 0;
  };
  using Curve = std::function<Vec2(float along)>;  // -1..1, from left to right
  using Paint = std::function<Vec3(Vec2 spot)>;

  // Seen from outside, u runs to the right and v up, both 0..1.
  void Sheet(int columns, int rows, const std::function<Point(float u, float v)>& at);

  void Shell(const Egg& egg, int detail, const Paint& paint);
  void Ball(Vec3 center, Vec3 radii, Vec3 color, int detail, Quat turn = {1, 0, 0, 0});
  // A smooth tube with round ends through points (x, y, z, radius).
  void Tube(const std::vector<Vec4>& path, Vec3 color, int detail, int ringsPerSpan = 1);
  void Box(Vec3 size, float rounding, Vec3 color);  // around the origin
  // An outline (radius, height) from the bottom up, turned about the y axis. Its corners are sharp.
  void Lathe(const std::vector<Vec2>& outline, Vec3 color, int detail);
  void Append(const Clay& other);  // each point keeps its joint

  // Paints the area between two curves on the front of an egg, `lift` above it.
  void Patch(const Egg& egg, float lift, const Curve& lower, const Curve& upper, const Paint& paint,
             int columns = 14, int rows = 1);
  void Spot(const Egg& egg, float lift, Vec2 center, Vec2 radii, const Paint& paint, int rows = 2);

  int joint = 0;
  std::vector<Point> points;
  std::vector<uint16_t> corners;
};

Clay::Paint Plain(Vec3 color);
// The height of a half circle over -1..1.
inline float Arch(float along) { return std::sqrt(std::max(1 - along * along, 0.0f)); }

}  // namespace tools
