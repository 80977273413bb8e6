/*
 * Keeps a figure's bones in a flat list, where a bone's position is the number that parents, clay
 * points and motions know it by; AddBone appends, so numbers already given out stay valid.
 */
#include "tools/clay/ClayFigure.h"

#include <algorithm>
#include <stdexcept>

namespace tools {

int ClayFigure::Index(const std::string& name) const {
  const auto bone = std::ranges::find(bones, name, &Bone::name);
  if (bone == bones.end()) throw std::runtime_error("there is no bone " + name);
  return static_cast<int>(bone - bones.begin());
}

Vec3 ClayFigure::FromParent(int bone) const {
  const int parent = bones[bone].parent;
  return bones[bone].place - (parent < 0 ? Vec3(0) : bones[parent].place);
}

int ClayFigure::AddBone(std::string name, int parent, Vec3 place) {
  bones.push_back({std::move(name), parent, place});
  return clay.joint = static_cast<int>(bones.size()) - 1;
}

}  // namespace tools
