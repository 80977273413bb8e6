#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/draw/Pixels.h"
#include "engine/media/CameraDevice.h"

namespace engine {

// A camera of the kernel's video interface, in the uncompressed form that all webcams offer.
class LinuxCamera final : public CameraFeed {
 public:
  static std::unique_ptr<LinuxCamera> Open(const std::string& device, glm::ivec2 size,
                                           int framesPerSecond);  // or null
  ~LinuxCamera() override;

  // Two pixels are four bytes: brightness, blueness, brightness, redness.
  static Pixels FromYuyv(std::span<const uint8_t> bytes, glm::ivec2 size, size_t rowBytes);

 private:
  bool Configure(glm::ivec2 size, int framesPerSecond);
  bool StartStream();
  void Fetch();

  int descriptor_ = -1;
  glm::ivec2 size_{0};
  size_t rowBytes_ = 0;
  std::vector<std::span<uint8_t>> buffers_;
};

}  // namespace engine
