/*
 * Builds the teacher's body out of clay, on a skeleton that is made along with it. Shapes belong
 * to the bone that `clay.joint` names when they are added, so each bone is added just before what
 * it should carry. Spine and chest come first, then the arms, the neck and the head with ears,
 * glasses and hair. Measures and colors come from the look, and her right side is her left with x
 * negated. Other code finds the bones by name, so the names must stay as they are.
 */
#include "tools/teacher/Figure.h"

#include <glm/gtc/constants.hpp>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace tools {
namespace {

constexpr char kHeadBone[] = "vembo_head_bs";  // each of its children swings

Vec3 Color(const Json& look, const std::string& name) {
  return ToColor(look.at("colors").at(name));
}

// About the axis that points to the viewer: a positive angle lifts the end on her left.
Quat Tilted(float degrees) { return glm::angleAxis(glm::radians(degrees), Vec3(0, 0, 1)); }

// A part that says `"both": true` is there on either side.
std::vector<float> Sides(const Json& part) {
  return part.value("both", false) ? std::vector{1.0f, -1.0f} : std::vector{1.0f};
}

void AddBalls(Clay& clay, const Json& look, const Json& balls, Vec3 origin) {
  for (const Json& ball : balls) {
    const Vec3 radii = ToVec3(ball.at("radii"));
    // Bigger balls get a finer mesh: radii of 0.05 each have a length of 0.087 and give 17.
    const int detail = std::clamp(static_cast<int>(glm::length(radii) * 200), 10, 26);
    for (const float side : Sides(ball)) {
      // Mirroring a part negates its x and also its tilt, else both sides would lean the same way.
      clay.Ball(origin + ToVec3(ball.at("at")) * Vec3(side, 1, 1), radii,
                Color(look, ball.at("color")), detail, Tilted(side * ball.value("tilt", 0.0f)));
    }
  }
}

}  // namespace

Figure::Figure(const Json& look) {
  const Egg head = Egg::From(look.at("head"));
  const Vec3 nape = head.center - Vec3(0, 0.75f * head.radii.y, 0);
  const int spine = AddBone("Spine", -1, Vec3(0));
  // The chest goes on the spine, and Arm looks the spine up by name, so the bone must exist before
  // both.
  Chest(look);
  for (const float side : {1.0f, -1.0f}) Arm(look, side);

  // Body clips turn the neck; the face player turns the head on it.
  const int neck = AddBone("Neck", spine, nape - Vec3(0, 0.04f, 0));
  const float radius = look.at("neck");
  clay.Tube({{nape - Vec3(0, 0.07f, 0), radius}, {nape, radius}},
            glm::mix(Color(look, "skin"), Color(look, "blush"), 0.3f) * 0.95f, 14);
  // The inner call comes first and gives the parent. Both bones sit at the nape, where the head
  // turns.
  AddBone("head", AddBone("GEO", neck, nape), nape);
  // From here on ears, glasses and hair hang on this bone.
  AddBone(kHeadBone, clay.joint, head.center - Vec3(0, 0.07f, 0.02f));
  AddBalls(clay, look, look.at("ears"), head.center);
  if (look.contains("glasses")) Glasses(look);
  Hair(look);
}

std::string Figure::Sided(float side, const std::string& name) {
  return (side > 0 ? "Left" : "Right") + name;
}

// An open cardigan over a blouse.
void Figure::Chest(const Json& look) {
  const Egg chest = Egg::From(look.at("chest"));
  clay.Shell(chest, 28, Plain(Color(look, "cardigan")));

  const float top = 0.985f * chest.radii.y;
  const auto neckline = [&](float margin) {
    return [=](float s) {
      // In the middle the line is 0.135 below the top, and at both ends the bracket is 0, so it
      // meets the shoulders there. A margin of 0.009 widens the V and deepens it by 0.027: what
      // shows of the trim around the blouse.
      return Vec2(
          s * (0.046f + margin),
          top - (0.135f + 3 * margin) * (1 - s * s * std::abs(s) * 0.3f - std::abs(s) * 0.7f));
    };
  };
  const auto shoulders = [&](float margin) {
    return [=](float s) { return Vec2(s * (0.046f + margin), top); };
  };
  const Vec3 trim = Color(look, "trim");
  clay.Patch(chest, 0.003f, neckline(0.009f), shoulders(0.009f), Plain(trim), 10, 12);
  clay.Patch(chest, 0.006f, neckline(0), shoulders(0), Plain(Color(look, "blouse")), 10, 12);
  // Starts just under the tip of the trim, which is 0.162 below the top. With a top of 0.2 there
  // are buttons at 0.015, -0.035 and -0.085.
  for (float y = top - 0.185f; y > -0.1f; y -= 0.05f) {
    clay.Ball(chest.Front({0, y}), {0.008f, 0.008f, 0.005f}, Color(look, "buttons"), 10);
  }
  AddBalls(clay, look, look.at("collar"), Vec3(0));
}

void Figure::Arm(const Json& look, float side) {
  const Json& arm = look.at("arm");
  const Vec3 down(0, -1, 0), radii = ToVec3(arm.at("radii")), sleeve = Color(look, "cardigan");
  const Vec3 shoulder = ToVec3(arm.at("shoulder")) * Vec3(side, 1, 1);
  const Vec3 elbow = shoulder + down * arm.at("upper").get<float>();
  const Vec3 wrist = elbow + down * arm.at("lower").get<float>();

  AddBone(Sided(side, "Arm"), Index("Spine"), shoulder);
  // Upper arm and forearm have the same radius at the elbow, so the sleeve goes on without a step.
  clay.Tube({{shoulder, radii[0]}, {elbow, radii[1]}}, sleeve, 16);
  AddBone(Sided(side, "Forearm"), clay.joint, elbow);
  // The sleeve ends 0.03 above the wrist, and the cuff of the blouse fills part of what is left.
  clay.Tube({{elbow, radii[1]}, {wrist - down * 0.03f, radii[2]}}, sleeve, 16);
  clay.Ball(wrist - down * 0.012f, {radii[2], 0.014f, radii[2]}, Color(look, "blouse"), 12);
  AddBone(Sided(side, "Hand"), clay.joint, wrist);
  Hand(side, wrist, Color(look, "skin"));
}

void Figure::Hand(float side, Vec3 wrist, Vec3 skin) {
  constexpr float kRadius = 0.0088f;
  constexpr float kLengths[kFingers] = {0.022f, 0.024f, 0.022f, 0.017f};  // of a joint; index first
  // Kept because each finger moves `clay.joint` on, while thumb and fingers all start from the
  // hand.
  const int hand = clay.joint;
  const Vec3 mirror(side, 1, 1);
  clay.Ball(wrist + Vec3(0, -0.033f, 0), {0.033f, 0.038f, 0.016f}, skin, 14);

  const Vec3 thumb = wrist + Vec3(0.016f, -0.022f, 0.003f) * mirror;
  AddBone(Sided(side, "Thumb"), hand, thumb);
  clay.Tube({{thumb, 0.012f}, {thumb + Vec3(0.032f, -0.02f, 0.004f) * mirror, kRadius}}, skin, 8);

  for (int i = 0; i < kFingers; ++i) {
    // Runs from 1.5 for the index finger, next to the thumb, to -1.5. It spaces the fingers,
    // spreads them slightly and lets the outer two begin 0.005 higher than the inner two.
    const float outward = 1.5f - i;
    const Vec3 joint = Vec3(0.11f * outward, -1, 0) * mirror * kLengths[i];
    Vec3 from = wrist + Vec3(0.0152f * outward, -0.062f + 0.005f * std::abs(outward), 0) * mirror;
    // Else this finger would hang on the tip of the one before, or on the thumb.
    clay.joint = hand;
    for (const std::string part : {"Finger", "Tip"}) {
      AddBone(Sided(side, part + std::to_string(i)), clay.joint, from);
      clay.Tube({{from, kRadius}, {from + joint, kRadius}}, skin, 8);
      from += joint;
    }
  }
}

void Figure::Hair(const Json& look) {
  const Vec3 center = Egg::From(look.at("head")).center;
  const size_t first = clay.points.size();
  // The balls must come before the locks: afterwards `clay.joint` would be the end of a lock, and
  // they would swing with it.
  AddBalls(clay, look, look.at("hair"), center);
  for (const Json& lock : look.at("locks")) {
    for (const float side : Sides(lock)) {
      Lock(lock.at("through"), center, side, Color(look, lock.at("color")));
    }
  }

  const Vec3 shine = Color(look, "shine"), toLight = glm::normalize(Vec3(-0.25f, 0.65f, 0.7f));
  for (size_t i = first; i < clay.points.size(); ++i) {
    Clay::Point& point = clay.points[i];
    // The high power keeps the gloss narrow: a cosine of 0.9 gives 0.43 and so 26 percent of
    // shine. Without the lower limit of 0 the even power would make the far side shine as well.
    const float gloss = std::pow(std::max(glm::dot(point.normal, toLight), 0.0f), 8.0f);
    point.color = glm::mix(point.color, shine, 0.6f * gloss);
  }
}

// It hangs on a chain of bones, one at each of its points from the top down.
void Figure::Lock(const Json& points, Vec3 origin, float side, Vec3 color) {
  std::vector<Vec4> path;
  // The index that the first bone of this lock is about to get; the ones after it follow without a
  // gap, which the joints below rely on.
  const int root = static_cast<int>(bones.size());
  // Each lock starts anew from the head, not from the end of the lock before.
  clay.joint = Index(kHeadBone);
  for (const Json& point : points) {
    // A point is x, y, z and the radius there. A lock needs two or more, each lower than the one
    // before, since the shares below are measured by height.
    path.emplace_back(origin + ToVec3(point) * Vec3(side, 1, 1), point.at(3).get<float>());
    AddBone("Lock" + std::to_string(bones.size()), clay.joint, path.back());
  }
  const size_t first = clay.points.size();
  clay.Tube(path, color, 14, 4);
  for (size_t i = first; i < clay.points.size(); ++i) {
    Clay::Point& point = clay.points[i];
    size_t span = 0;
    while (span + 2 < path.size() && point.position.y < path[span + 1].y) ++span;
    point.joint = root + static_cast<int>(span);
    point.nextJoint = point.joint + 1;
    // Eases from one bone to the next, so the lock bends without a crease. Between bones at
    // heights 0.1 and 0, a point at 0.075 follows the lower one by 0.16, and one at 0.05 by half.
    point.nextShare =
        glm::smoothstep(0.0f, path[span].y - path[span + 1].y, path[span].y - point.position.y);
  }
}

void Figure::Glasses(const Json& look) {
  constexpr int kSteps = 24;
  const Egg head = Egg::From(look.at("head"));
  const Vec2 eye = ToVec2(look.at("eyes").at("at")), radii = ToVec2(look.at("glasses").at("radii"));
  const float wire = look.at("glasses").at("wire");
  const Vec3 color = Color(look, "glasses");
  // A point of a rim, which bends back towards the temple.
  const auto rim = [&](float side, float angle) {
    const Vec2 spot = eye + radii * Vec2(std::cos(angle), std::sin(angle));
    // The wire goes back with the square of the distance from the middle: 0.002 at 0.03, but 0.011
    // at 0.07.
    const float depth = head.radii.z + 0.012f - 2.2f * spot.x * spot.x;
    return Vec4(head.center + Vec3(side * spot.x, spot.y, depth), wire);
  };
  for (const float side : {1.0f, -1.0f}) {
    std::vector<Vec4> ring;
    // The last point falls on the first again, which closes the ring.
    for (int i = 0; i <= kSteps; ++i) ring.push_back(rim(side, glm::two_pi<float>() * i / kSteps));
    clay.Tube(ring, color, 6);
    const Vec3 ear = head.center + Vec3(side * head.radii.x, eye.y + 0.012f, 0.03f);
    clay.Tube({rim(side, 0.25f), {ear + Vec3(side * -0.008f, 0, 0.05f), wire}, {ear, wire}}, color,
              6);
  }
  // An angle of 0 is at the temple and pi at the nose, so 2.9 is a little above the innermost
  // point. The middle of the bridge is lifted by 0.004, and averaging keeps the radius in the
  // fourth value.
  const Vec4 left = rim(1, 2.9f), right = rim(-1, 2.9f);
  clay.Tube({left, (left + right) / 2.0f + Vec4(0, 0.004f, 0, 0), right}, color, 6, 2);
}

}  // namespace tools
