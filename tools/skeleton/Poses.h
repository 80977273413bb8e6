#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "tools/skeleton/Drawing.h"

namespace skeleton {

struct Animation {
  struct Key {
    double share;  // of the animation's length
    std::vector<double> values;
    glm::dvec4 handles;  // of the way to this key, in the unit square
    bool holds;          // there is no way: it jumps here
  };
  struct Line {
    int part;
    std::string property;
    std::vector<Key> keys;

    std::vector<double> At(double share) const;
  };

  // Such as "0; 20; 0" for "rotate".
  static std::vector<Key> ReadKeys(const std::string& keys, const std::string& property,
                                   double length);  // throws
  // From a line such as "arm-left,arm-right rotate 0; 20; 0".
  void AddKeys(const Drawing& drawing, const std::string& parts, const std::string& property,
               const std::string& keys);  // throws

  std::string name;
  double length = 0;
  std::vector<Line> lines;  // a later one holds over an earlier one
  struct Event {
    std::string name, text;
  };
  std::multimap<double, Event> events;
  bool isModel = false;  // it belongs to the skeleton that these are for
};

// A text of key poses, with the drawing that it moves.
struct Poses {
  static Poses Read(const std::filesystem::path& file);  // throws, with file and line

  std::optional<Drawing> drawing;
  std::vector<Animation> animations;
  std::string like;  // the skeleton that these are for, if it has files of its own
  std::vector<std::filesystem::path> sources;
};

}  // namespace skeleton
