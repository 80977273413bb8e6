#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "tools/clay/ClayFigure.h"

namespace tools {

// A figure or a thing, formed line by line.
class Sculpture {
 public:
  Sculpture() { figure.AddBone("root", -1, Vec3(0)); }

  void Read(std::vector<std::string> words);

  ClayFigure figure;
  float unit = 1;  // metres

 private:
  using Options = std::map<std::string, std::string>;

  Clay Form(const std::vector<std::string>& words, Options& options);
  void Place(Clay shape, Vec3 at, Options& options);
  Vec3 ColorOf(const std::string& name) const;

  std::map<std::string, Vec3> colors_;
  std::optional<Egg> egg_;  // the last one: what is painted lies on it
};

}  // namespace tools
