#include "tools/model/Dance.h"

#include "tools/model/Notation.h"

namespace tools {
namespace {

constexpr int kPosesPerSecond = 30;

Vec3 Smoothly(const std::map<float, Vec3>& keys, float time) {
  const auto next = keys.upper_bound(time);
  if (next == keys.begin()) return next->second;
  const auto last = std::prev(next);
  if (next == keys.end()) return last->second;
  return glm::mix(last->second, next->second, glm::smoothstep(last->first, next->first, time));
}

}  // namespace

Dance::Dance(float seconds) : length(seconds) {
  if (seconds <= 0) throw std::runtime_error("a clip needs a length");
}

void Dance::AddKeys(const ClayFigure& figure, const std::string& bones, const std::string& property,
                    const std::string& keys) {
  struct Kind {
    Moves moves;
    Vec3 (*read)(const std::string&);
    Vec3 mirror;
  };
  static const std::map<std::string, Kind> kKinds = {
      {"move",
       {Moves::Place, [](const std::string& text) { return Vec3(Numbers(text)); }, {-1, 1, 1}}},
      {"rotate", {Moves::Turn, Angles, {1, -1, -1}}},
      {"scale", {Moves::Size, Size, Vec3(1)}},
      {"show", {Moves::Sight, Size, Vec3(1)}}};
  if (!kKinds.contains(property)) throw std::runtime_error("there is no property " + property);
  const Kind& kind = kKinds.at(property);

  const std::vector<std::string> values = Pieces(keys, ';');
  for (const std::string& bone : Pieces(bones, ',')) {
    const bool mirrored = bone.starts_with('~');
    for (size_t i = 0; i < values.size(); ++i) {
      const size_t colon = values[i].find(':');
      const float time = colon == std::string::npos
                             ? length * i / std::max<size_t>(values.size() - 1, 1)
                             : Numbers(values[i].substr(0, colon)).x;
      tracks_[{figure.Index(bone.substr(mirrored)), kind.moves}][time] =
          kind.read(values[i].substr(colon + 1)) * (mirrored ? kind.mirror : Vec3(1));
    }
  }
}

void Dance::Add(const Dance& other, float start, float seconds) {
  for (const auto& [track, keys] : other.tracks_)
    for (const auto& [time, value] : keys)
      tracks_[track][start + time * seconds / other.length] = value;
}

Motion Dance::Perform(const Sculpture& sculpture) const {
  Motion motion;
  const int steps = static_cast<int>(std::ceil(length * kPosesPerSecond));
  for (int step = 0; step <= steps; ++step) motion.times.push_back(length * step / steps);

  for (const auto& [track, keys] : tracks_) {
    const auto [bone, moves] = track;
    for (int step = 0; step <= steps; ++step) {
      const float time = motion.times[step];
      const Vec3 value = Smoothly(keys, time);
      if (moves == Moves::Place) {
        motion.places[bone].push_back(sculpture.figure.FromParent(bone) + value * sculpture.unit);
      } else if (moves == Moves::Turn) {
        motion.turns[bone].emplace_back(glm::radians(value));
      } else if (moves == Moves::Size) {
        motion.sizes[bone].push_back(value);
      } else {
        // It switches at its keys, and until the first is as it was formed.
        const auto next = keys.upper_bound(time);
        const bool shown = next == keys.begin() ? !sculpture.figure.bones[bone].hidden
                                                : std::prev(next)->second.x > 0;
        motion.sizes[bone].resize(steps + 1, Vec3(1));
        if (!shown) motion.sizes[bone][step] = Vec3(0);
      }
    }
  }
  return motion;
}

}  // namespace tools
