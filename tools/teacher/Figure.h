#pragma once

#include <string>

#include "tools/clay/ClayFigure.h"

namespace tools {

// A teacher without her face, standing with her arms straight down and her palms to the front.
struct Figure : ClayFigure {
  static constexpr int kFingers = 4;

  explicit Figure(const Json& look);

  static std::string Sided(float side, const std::string& name);  // "LeftHand" for 1 and "Hand"

 private:
  void Chest(const Json& look);
  void Arm(const Json& look, float side);
  void Hand(float side, Vec3 wrist, Vec3 skin);
  void Hair(const Json& look);
  void Lock(const Json& points, Vec3 origin, float side, Vec3 color);
  void Glasses(const Json& look);
};

}  // namespace tools
