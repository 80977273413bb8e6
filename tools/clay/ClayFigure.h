#pragma once

#include <map>
#include <string>
#include <vector>

#include "tools/clay/Clay.h"

namespace tools {

// Clay on bones.
struct ClayFigure {
  struct Bone {
    std::string name;
    int parent;  // -1 for the first
    Vec3 place;  // in the figure; no bone is turned
  };

  int Index(const std::string& name) const;  // throws when there is no such bone
  Vec3 Place(const std::string& name) const { return bones[Index(name)].place; }
  // What is formed next hangs on the new bone.
  int AddBone(std::string name, int parent, Vec3 place);

  std::vector<Bone> bones;
  Clay clay;
};

// A body clip: how bones are turned against their parents, at even times.
struct Motion {
  std::vector<float> times;
  std::map<int, std::vector<Quat>> turns;  // by bone
};

}  // namespace tools
