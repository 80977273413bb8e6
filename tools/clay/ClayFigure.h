#pragma once

#include <map>
#include <string>
#include <vector>

#include "tools/clay/Clay.h"

namespace tools {

// Clay, and the bones that it hangs on.
struct ClayFigure {
  struct Bone {
    std::string name;
    int parent;           // -1 for the first
    Vec3 place;           // in the figure; no bone is turned
    bool hidden = false;  // it has no size until a clip gives it one
  };

  int Index(const std::string& name) const;
  Vec3 Place(const std::string& name) const { return bones[Index(name)].place; }
  Vec3 FromParent(int bone) const;
  // What is formed next hangs on the new bone.
  int AddBone(std::string name, int parent, Vec3 place);

  std::vector<Bone> bones;
  Clay clay;
};

// A clip: how bones stand against their parents, at even times. Each map is by bone.
struct Motion {
  std::vector<float> times;
  std::map<int, std::vector<Quat>> turns;
  std::map<int, std::vector<Vec3>> places, sizes;
};

}  // namespace tools
