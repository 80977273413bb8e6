#include "engine/media/CameraDevice.h"

#include "engine/core/Log.h"
#include "engine/draw/Texture.h"
#include "engine/io/Files.h"

namespace engine {

std::unique_ptr<CameraFeed> CameraDevice::Open(glm::ivec2, int) const {
  if (source == kNone) return nullptr;
  auto feed = std::make_unique<CameraFeed>();
  feed->picture = source == kDrawnChild ? Texture::Load(BuiltIn(), "Camera/Child")
                                        : Texture::Decode(ReadFile(source).value_or(""), source);
  return feed->picture ? std::move(feed) : nullptr;
}

}  // namespace engine
