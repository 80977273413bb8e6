#pragma once

#include <map>
#include <string>
#include <vector>

#include "tools/model/Sculpture.h"

namespace tools {

// A clip as it is written: keys for some properties of some bones.
class Dance {
 public:
  explicit Dance(float seconds);

  // `bones` is "a,b"; a name behind a "~" does the same in a mirror.
  void AddKeys(const ClayFigure& figure, const std::string& bones, const std::string& property,
               const std::string& keys);
  void Add(const Dance& other, float start, float seconds);  // stretched to that length
  Motion Perform(const Sculpture& sculpture) const;

  const float length;

 private:
  enum class Moves { Place, Turn, Size, Sight };
  using Keys = std::map<float, Vec3>;  // by time

  std::map<std::pair<int, Moves>, Keys> tracks_;
};

}  // namespace tools
