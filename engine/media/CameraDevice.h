#pragma once

#include <memory>
#include <string>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

namespace engine {

class Texture;

enum class ScreenOrientation { LandscapeLeft, LandscapeRight };

// The pictures of an open camera. It is closed when this is destroyed.
class CameraFeed : public Object {
 public:
  std::shared_ptr<Texture> picture;  // always the latest; its size may change
  int rotation = 0;                  // the degrees by which it must be turned to stand upright
};

// The device's front camera. A service of the stage, set up by whoever runs it.
struct CameraDevice {
  static constexpr char kDrawnChild[] = "drawn";
  static constexpr char kNone[] = "none";
  static constexpr char kHanded[] = "handed";  // those of `HandedPictures`

  // One of the three above, a video device such as "/dev/video0", a picture file, or a video file,
  // which plays in a loop.
  std::string source = kDrawnChild;
  ScreenOrientation orientation = ScreenOrientation::LandscapeLeft;  // how the device is held

  // Size and rate are wishes. Null without a camera, with a line in the log if one was named.
  std::unique_ptr<CameraFeed> Open(glm::ivec2 size, int framesPerSecond) const;
};

}  // namespace engine
