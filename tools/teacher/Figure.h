#pragma once

#include <string>
#include <vector>

#include "tools/teacher/Clay.h"

namespace tools {

// A teacher without her face, standing with her arms straight down and her palms to the front.
struct Figure {
  struct Bone {
    std::string name;
    int parent;  // -1 for the first
    Vec3 place;  // in the figure; no bone is turned
  };
  static constexpr int kFingers = 4;

  explicit Figure(const Json& look);

  static std::string Sided(float side, const std::string& name);  // "LeftHand" for 1 and "Hand"
  int Index(const std::string& name) const;
  Vec3 Place(const std::string& name) const { return bones[Index(name)].place; }

  std::vector<Bone> bones;
  Clay clay;

 private:
  // What is formed next hangs on the new bone.
  int AddBone(std::string name, int parent, Vec3 place);
  void Chest(const Json& look);
  void Arm(const Json& look, float side);
  void Hand(float side, Vec3 wrist, Vec3 skin);
  void Hair(const Json& look);
  void Lock(const Json& points, Vec3 origin, float side, Vec3 color);
  void Glasses(const Json& look);
};

}  // namespace tools
