#pragma once

#include "engine/core/Component.h"
#include "engine/draw/Camera.h"

namespace engine {

class Gpu;

struct SolidPass {
  const Camera& camera;
  Mat4 worldToEye;
  Mat4 worldToClip;  // use this one for gl_Position: targets are drawn top row first
  Gpu& gpu;          // gl/Gpu.h
};

// Something with depth that draws itself with GL calls, for each camera that takes its layer.
class Solid : public Component {
 public:
  // Target and viewport are set; the depth test is on, blending and culling are off; what looks
  // counter-clockwise on the screen is a front face. Write colours multiplied by their alpha. Any
  // state but the framebuffer, the viewport and the front face may be left changed.
  virtual void Draw(const SolidPass& pass) = 0;
};

}  // namespace engine
