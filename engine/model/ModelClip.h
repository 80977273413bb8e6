#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

class Assets;

// A motion of a model's nodes. It finds them by name, so it fits every model with these bones.
struct ModelClip {
  enum class Property { Position, Rotation, Scale, Shape };

  struct Channel {
    enum class Between { Step, Linear, Cubic };

    // Before the first key and after the last one, that key holds.
    Vec4 At(float time) const;

    std::string node;
    Property property = Property::Position;
    int shape = 0;
    Between between = Between::Linear;
    std::vector<float> times;  // at least one, ascending
    std::vector<Vec4> values;  // one a key; three (slope in, value, slope out) when cubic
  };

  // The first clip of a model.
  static std::shared_ptr<ModelClip> Load(Assets& assets, const std::string& path);
  // The value at `share` of the way; rotations (x, y, z, w) take the shorter way round.
  static Vec4 Mix(Property property, Vec4 from, Vec4 to, float share);

  std::string name;
  float length = 0;
  std::vector<Channel> channels;
};

}  // namespace engine
