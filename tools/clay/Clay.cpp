/*
 * Forms coloured triangle meshes from simple shapes. Each shape hands Sheet a function of u and v;
 * Sheet samples it on a grid and joins the points by triangles. Egg is the surface that Shell
 * covers and that Patch and Spot paint on, so At, Front and Normal have to describe the same
 * surface. Everything collects in points and corners, and the joint set at that moment goes into
 * each new point.
 */
#include "tools/clay/Clay.h"

#include <glm/gtc/constants.hpp>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace tools {
namespace {

constexpr float kPi = glm::pi<float>();
constexpr float kRoundness = 2.4f;  // of an egg seen from above

// The other coordinate of a point on a squarish circle.
float Across(float along, float squareness) {
  // Solves |x|^n + |y|^n = 1 for y: with squareness 2, 0.6 gives 0.8. Past the rim the max yields
  // 0 instead of NaN.
  return std::pow(std::max(1 - std::pow(std::abs(along), squareness), 0.0f), 1 / squareness);
}

// A cubic curve through all points, radius included; the path needs two. `at` counts in spans, so
// 1.5 is halfway from the second point to the third. An `at` slightly outside continues the end
// span, which Tube needs for its differences.
Vec4 Spline(const std::vector<Vec4>& path, float at) {
  const int last = static_cast<int>(path.size()) - 1;
  const int span = std::clamp(static_cast<int>(at), 0, last - 1);
  const Vec4 from = path[span], to = path[span + 1];
  const Vec4 out = span == 0 ? to - from : (to - path[span - 1]) / 2.0f;
  const Vec4 in = span + 1 == last ? to - from : (path[span + 2] - from) / 2.0f;
  const float t = at - span;
  return glm::mix(from, to, t * t * (3 - 2 * t)) + (out * (1 - t) - in * t) * (t * (1 - t));
}

}  // namespace

Vec2 ToVec2(const Json& numbers) {
  return {numbers.at(0).get<float>(), numbers.at(1).get<float>()};
}
Vec3 ToVec3(const Json& numbers) { return {ToVec2(numbers), numbers.at(2).get<float>()}; }

Vec3 ToColor(const Json& hex) {
  // "#ff8000" has the bytes 255, 128 and 0, which become 1, 0.502 and 0.
  const int value = std::stoi(hex.get<std::string>().substr(1), nullptr, 16);
  return Vec3(value >> 16, value >> 8 & 255, value & 255) / 255.0f;
}

Clay::Paint Plain(Vec3 color) {
  return [color](Vec2) { return color; };
}

Egg Egg::From(const Json& record) {
  return {ToVec3(record.at("at")), ToVec3(record.at("radii")), record.at("squareness"),
          record.at("taper")};
}

Vec2 Egg::Girth(float height) const {
  const float share = height / radii.y;
  // Narrows only x, and only below the center. At the bottom smoothstep gives 0.926, so a taper of
  // 0.3 leaves 0.72 of the width.
  const float narrowing = 1 - taper * glm::smoothstep(0.0f, 1.2f, -share);
  // Never quite 0, because Front divides by it.
  return Vec2(radii.x * narrowing, radii.z) * std::max(Across(share, squareness), 1e-4f);
}

Vec3 Egg::At(float around, float up) const {
  const float height = radii.y * std::sin(up * kPi / 2);
  Vec2 way(std::sin(around * kPi), std::cos(around * kPi));
  way /= std::pow(std::pow(std::abs(way.x), kRoundness) + std::pow(std::abs(way.y), kRoundness),
                  1 / kRoundness);
  way *= Girth(height);
  return center + Vec3(way.x, height, way.y);
}

Vec3 Egg::Front(Vec2 spot) const {
  const Vec2 girth = Girth(spot.y);
  return center + Vec3(spot, girth.y * Across(spot.x / girth.x, kRoundness));
}

Vec3 Egg::Normal(Vec3 point) const {
  // Is 1 on the surface and grows outwards. It restates what Girth and At compute, so it must
  // change along with them.
  const auto outside = [this](Vec3 p) {
    const float narrowing = 1 - taper * glm::smoothstep(0.0f, 1.2f, -p.y / radii.y);
    p = glm::abs(p / radii / Vec3(narrowing, 1, 1));
    return std::pow(std::pow(p.x, kRoundness) + std::pow(p.z, kRoundness),
                    squareness / kRoundness) +
           std::pow(p.y, squareness);
  };
  Vec3 slope;
  for (int axis = 0; axis < 3; ++axis) {
    Vec3 step(0);
    step[axis] = 1e-3f;
    slope[axis] = outside(point - center + step) - outside(point - center - step);
  }
  return glm::normalize(slope);
}

// Calls `at` row by row from v = 0, an order that Tube relies on. Where a shape closes, the points
// at u = 0 and u = 1 stay separate.
void Clay::Sheet(int columns, int rows, const std::function<Point(float, float)>& at) {
  for (int row = 0; row <= rows; ++row) {
    for (int column = 0; column <= columns; ++column) {
      const size_t here = points.size(), below = here - columns - 1;
      // Corners have 16 bits, and glTF bars 65535 as an index, so 65534 is the last.
      if (here >= UINT16_MAX) throw std::runtime_error("the mesh has too many points");
      Point& point = points.emplace_back(at(float(column) / columns, float(row) / rows));
      point.joint = joint;
      if (row == 0 || column == 0) continue;
      // Counter-clockwise seen from outside; the portrait leaves out triangles that turn the other
      // way.
      for (const size_t corner : {below - 1, below, here, below - 1, here, here - 1}) {
        corners.push_back(static_cast<uint16_t>(corner));
      }
    }
  }
}

void Clay::Shell(const Egg& egg, int detail, const Paint& paint) {
  Sheet(detail, detail * 3 / 4, [&](float u, float v) {
    const float around = 2 * u - 1;  // most points go to the front
    // 0.5 shrinks to 0.29 while 1 stays 1, so the seam still closes at the back.
    const Vec3 place = egg.At(around * (0.55f + 0.45f * std::pow(around, 4.0f)), 2 * v - 1);
    return Point{place, egg.Normal(place), paint(place - egg.center)};
  });
}

void Clay::Ball(Vec3 center, Vec3 radii, Vec3 color, int detail, Quat turn) {
  Sheet(detail, detail * 2 / 3, [&](float u, float v) {
    const float girth = std::sin(v * kPi);
    const Vec3 way(girth * std::sin(u * 2 * kPi), -std::cos(v * kPi),
                   girth * std::cos(u * 2 * kPi));
    return Point{center + turn * (way * radii), turn * glm::normalize(way / radii), color};
  });
}

void Clay::Tube(const std::vector<Vec4>& path, Vec3 color, int detail, int ringsPerSpan) {
  if (path.size() < 2) throw std::runtime_error("a tube needs two points");
  const int capRings = std::max(detail / 4, 1);
  const int rings = (static_cast<int>(path.size()) - 1) * ringsPerSpan;
  const int rows = rings + 2 * capRings;
  Vec3 side = glm::normalize(Vec3(0.1f, 0.2f, 1));  // carried along, so that it does not twist
  Sheet(detail, rows, [&](float u, float v) {
    // Rings outside 0..rings form the caps: they stay at the path's end while `cap` turns. With
    // detail 8 and two points, ring runs from -2 to 3 and cap through -90, -45, 0, 0, 45 and 90
    // degrees.
    const float ring = v * rows - capRings, inside = std::clamp<float>(ring, 0, rings);
    const float at = inside / ringsPerSpan;
    const Vec4 middle = Spline(path, at);
    const Vec4 change = Spline(path, at + 0.01f) - Spline(path, at - 0.01f);
    const Vec3 ahead = glm::normalize(Vec3(change));
    // Starts from the side of the row before and takes out only what points along the path, so
    // rows must come in order.
    side = glm::normalize(side - ahead * glm::dot(side, ahead));
    const float cap = (ring - inside) / capRings * kPi / 2;
    const Vec3 out =
        glm::angleAxis(u * 2 * kPi, ahead) * side * std::cos(cap) + ahead * std::sin(cap);
    // Tilts the normal back where the tube widens; towards the tip of a cap this fades out.
    const Vec3 swelling = ahead * (std::cos(cap) * change.w / glm::length(Vec3(change)));
    return Point{Vec3(middle) + out * middle.w, glm::normalize(out - swelling), color};
  });
}

// A ball whose eighths are pushed apart into the corners.
void Clay::Box(Vec3 size, float rounding, Vec3 color) {
  const int steps = rounding > 0 ? 3 : 1;  // of a quarter turn
  // Each rounded corner has its own first and last points, one more than its steps, and the flat
  // faces span the gaps between corners. With rounding that makes 16 columns and 9 rows.
  const int quarter = steps + 1, columns = 4 * quarter, rows = 2 * quarter + 1;
  const Vec3 core = glm::max(size / 2.0f - rounding, 0.0f);
  Sheet(columns, rows, [&](float u, float v) {
    const int column = static_cast<int>(std::lround(u * columns)) % columns,
              side = column / quarter;
    const int ring = static_cast<int>(std::lround(v * rows)),
              row = std::clamp(ring - 1, 0, rows - 2);
    // Columns 3 and 4 both come to 90 degrees but belong to different corners, so a face lies
    // between them.
    const float around = (column - side) * kPi / 2 / steps,
                up = (row - row / quarter) * kPi / 2 / steps;
    const Vec3 way(std::sin(up) * std::sin(around), -std::cos(up), std::sin(up) * std::cos(around));
    Vec3 corner(side < 2 ? 1 : -1, row < quarter ? -1 : 1, side % 3 == 0 ? 1 : -1);
    if (ring == 0 || ring == rows) corner *= Vec3(0, 1, 0);  // closes bottom and top
    return Point{corner * core + way * rounding, way, color};
  });
}

void Clay::Lathe(const std::vector<Vec2>& outline, Vec3 color, int detail) {
  // Each stretch is a sheet of its own, so no normals are shared across an edge. Neighbouring
  // outline points must differ, or the slope has no direction.
  for (size_t i = 1; i < outline.size(); ++i) {
    const Vec2 slope = glm::normalize(outline[i] - outline[i - 1]);
    Sheet(detail, 1, [&](float u, float v) {
      const Vec3 out(std::sin(u * 2 * kPi), 0, std::cos(u * 2 * kPi)), up(0, 1, 0);
      const Vec2 at = glm::mix(outline[i - 1], outline[i], v);
      return Point{out * at.x + up * at.y, out * slope.y - up * slope.x, color};
    });
  }
}

void Clay::Append(const Clay& other) {
  if (points.size() + other.points.size() > UINT16_MAX)
    throw std::runtime_error("the mesh has too many points");
  // Must come before the points are added, since the old number of points is the shift.
  for (const uint16_t corner : other.corners)
    corners.push_back(static_cast<uint16_t>(points.size() + corner));
  points.insert(points.end(), other.points.begin(), other.points.end());
}

void Clay::Patch(const Egg& egg, float lift, const Curve& lower, const Curve& upper,
                 const Paint& paint, int columns, int rows) {
  Sheet(columns, rows, [&](float u, float v) {
    const float along = -std::cos(u * kPi);  // closer together at the ends, where curves turn
    const Vec2 spot = glm::mix(lower(along), upper(along), v);
    const Vec3 place = egg.Front(spot);
    return Point{place + Vec3(0, 0, lift), egg.Normal(place), paint(spot)};
  });
}

void Clay::Spot(const Egg& egg, float lift, Vec2 center, Vec2 radii, const Paint& paint, int rows) {
  // Both arches are 0 high at the ends, so the curves meet there and close the ellipse.
  Patch(
      egg, lift, [&](float s) { return center + radii * Vec2(s, -Arch(s)); },
      [&](float s) { return center + radii * Vec2(s, Arch(s)); }, paint, 10, rows);
}

}  // namespace tools
