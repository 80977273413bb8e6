/*
 * Turns a list of keys into the motion of a figure's bones. ReadKeys fills in what keys leave out,
 * Between eases a pose for a moment in time, and Reach bends an arm so that its hand gets to the
 * place the pose names. Perform does this at even steps from 0 to the time of the last key. At
 * each step each moved bone gets exactly one turn, so that its turns match the list of times.
 */
#include "tools/teacher/Moves.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

namespace tools {
namespace {

constexpr int kSamplesPerSecond = 15;

// The turn that takes "down" to `along`, and the front as near to `front` as it gets.
Quat Aimed(Vec3 along, Vec3 front) {
  const Vec3 up = -glm::normalize(along);
  const Vec3 across = glm::normalize(glm::cross(up, front));
  return glm::quat_cast(glm::mat3(across, up, glm::cross(across, up)));
}

struct HandPose {
  // Written for her left hand, and mirrored for the right.
  HandPose(const Json& record, float side)
      : wrist(ToVec3(record.at("at")) * Vec3(side, 1, 1)),
        turn(Aimed(ToVec3(record.at("fingers")) * Vec3(side, 1, 1),
                   ToVec3(record.at("palm")) * Vec3(side, 1, 1))),
        curl(record.contains("curl") ? ToVec3(record.at("curl")) : Vec3(0.05f)) {}

  void Approach(const HandPose& other, float share) {
    // On a long way it swings out in front, and so clears the chest.
    const float arc = 0.8f * share * (1 - share) * glm::distance(wrist, other.wrist);
    wrist = glm::mix(wrist, other.wrist, share) + Vec3(0, 0, arc);
    turn = glm::slerp(turn, other.turn, share);
    curl = glm::mix(curl, other.curl, share);
  }

  Vec3 wrist;
  Quat turn;
  Vec3 curl;  // of the thumb, the index finger and the others; 1 is a fist
};

struct Key {
  float time;
  HandPose left, right;
  Vec3 body, neck;  // degrees: bowing, turning to her left, tilting to her right
};

// What a key leaves out stays as it was.
std::vector<Key> ReadKeys(const Json& records, const Json& hands) {
  Json now = {{"left", "rest"}, {"right", "rest"}, {"body", {0, 0, 0}}, {"neck", {0, 0, 0}}};
  std::vector<Key> keys;
  for (const Json& record : records) {
    // Replaces whole entries: a record with a `body` must give all three of its angles.
    now.update(record);
    const float time = record.at("time");
    // Equal times are refused too, because Between eases over the span from one key to the next.
    if (!keys.empty() && time <= keys.back().time)
      throw std::runtime_error("keys are out of order");
    keys.push_back({time,
                    {hands.at(now["left"].get<std::string>()), 1},
                    {hands.at(now["right"].get<std::string>()), -1},
                    ToVec3(now["body"]),
                    ToVec3(now["neck"])});
  }
  if (keys.size() < 2) throw std::runtime_error("a clip needs two keys");
  return keys;
}

Key Between(const std::vector<Key>& keys, float time) {
  size_t next = 1;
  while (next + 1 < keys.size() && keys[next].time < time) ++next;
  Key pose = keys[next - 1];
  const float share = glm::smoothstep(pose.time, keys[next].time, time);
  pose.left.Approach(keys[next].left, share);
  pose.right.Approach(keys[next].right, share);
  pose.body = glm::mix(pose.body, keys[next].body, share);
  pose.neck = glm::mix(pose.neck, keys[next].neck, share);
  return pose;
}

void Reach(const Figure& figure, float side, const HandPose& hand, Motion& motion) {
  const auto place = [&](const char* bone) { return figure.Place(Figure::Sided(side, bone)); };
  const auto turn = [&](const std::string& bone, Quat rotation) {
    motion.turns[figure.Index(Figure::Sided(side, bone))].push_back(rotation);
  };
  const float upper = glm::distance(place("Arm"), place("Forearm"));
  const float lower = glm::distance(place("Forearm"), place("Hand"));
  const Vec3 way = glm::normalize(hand.wrist - place("Arm"));
  // Places out of reach are approached only as far as the arm goes, and never quite stretched, so
  // the elbow keeps a side to bend to.
  const float far = std::min(glm::distance(hand.wrist, place("Arm")), 0.995f * (upper + lower));

  // The elbow hangs down, and a little out and back.
  const Vec3 hinge = glm::normalize(glm::cross(way, Vec3(0.25f * side, -1, -0.25f)));
  // By the law of cosines, how far along the line to the wrist the elbow is. With both parts 0.25
  // long and the wrist 0.3 away it is 0.15. The elbow then leaves that line at a right angle to
  // it.
  const float along = (far * far + upper * upper - lower * lower) / (2 * far);
  const Vec3 elbow = way * along + glm::cross(hinge, way) * upper * Arch(along / upper);
  const Quat arm = Aimed(elbow, glm::cross(elbow, hinge));
  const Quat forearm = Aimed(way * far - elbow, glm::cross(way * far - elbow, hinge));
  turn("Arm", arm);
  // Turns are relative to the parent bone, so the parent's is taken out. The upper arm hangs on
  // the spine and is left as it is: when she bows, her hands go along.
  turn("Forearm", glm::inverse(arm) * forearm);
  turn("Hand", glm::inverse(forearm) * hand.turn);

  turn("Thumb", glm::angleAxis(-2 * side * hand.curl[0], Vec3(0, 1, 0)));
  for (int i = 0; i < Figure::kFingers; ++i) {
    // Each of the two joints bends by up to 95 degrees towards the palm. Index finger and the rest
    // have their own curl, so she can point.
    const Quat bend = glm::angleAxis(-1.65f * hand.curl[i == 0 ? 1 : 2], Vec3(1, 0, 0));
    turn("Finger" + std::to_string(i), bend);
    turn("Tip" + std::to_string(i), bend);
  }
}

}  // namespace

Motion Perform(const Figure& figure, const Json& records, const Json& hands) {
  const std::vector<Key> keys = ReadKeys(records, hands);
  // Rounded up, and the steps are fitted to the length: 1.5 seconds give 23 steps and 24 poses,
  // the last exactly at the end.
  const int steps = static_cast<int>(std::ceil(keys.back().time * kSamplesPerSecond));
  Motion motion;
  for (int step = 0; step <= steps; ++step) {
    const Key pose = Between(keys, motion.times.emplace_back(keys.back().time * step / steps));
    motion.turns[figure.Index("Spine")].emplace_back(glm::radians(pose.body));
    motion.turns[figure.Index("Neck")].emplace_back(glm::radians(pose.neck));
    Reach(figure, 1, pose.left, motion);
    Reach(figure, -1, pose.right, motion);
  }
  return motion;
}

}  // namespace tools
