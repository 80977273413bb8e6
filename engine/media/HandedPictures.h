#pragma once

#include <memory>
#include <mutex>
#include <span>
#include <vector>

#include "engine/draw/Pixels.h"
#include "engine/media/CameraDevice.h"

namespace engine {

// What the front camera sees, where only the host of the system may open it. A service of the
// stage.
class HandedPictures {
 public:
  // Four bytes a pixel, the last of them unread, and a row every `rowBytes`, from the top. Upright
  // once it is turned clockwise by `degrees`. Throws if the bytes don't reach or the turn isn't a
  // quarter's. For any thread: it only copies.
  void Show(std::span<const uint8_t> bytes, glm::ivec2 size, size_t rowBytes, int degrees);

  std::unique_ptr<CameraFeed> Open();  // empty until a picture comes

 private:
  void Hang(Texture& picture, int& shown);

  std::mutex mutex_;
  Pixels latest_;
  int count_ = 0;
};

}  // namespace engine
