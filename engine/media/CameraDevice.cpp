#include "engine/media/CameraDevice.h"

#include "engine/core/Stage.h"
#include "engine/draw/Texture.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/media/HandedPictures.h"
#include "engine/media/camera/LinuxCamera.h"
#include "engine/media/video/VideoPictures.h"

namespace engine {
namespace {

std::unique_ptr<CameraFeed> Still(std::shared_ptr<Texture> picture) {
  if (!picture) return nullptr;
  auto feed = std::make_unique<CameraFeed>();
  feed->picture = std::move(picture);
  return feed;
}

std::unique_ptr<CameraFeed> Looped(std::shared_ptr<VideoPictures> video) {
  if (!video) return nullptr;
  auto feed = Still(std::make_shared<Texture>(video->size));
  const auto show = [video, picture = feed->picture.get(), start = Now().realTime] {
    video->Show(video->FrameAt(std::fmod(Now().realTime - start, video->Length())), *picture);
  };
  show();
  Stage::Current().At(Phase::Motion).Add(feed.get(), show);
  return feed;
}

bool IsPicture(const std::string& file) {
  const std::string name = ToLower(file);
  return name.ends_with(".png") || name.ends_with(".jpg") || name.ends_with(".jpeg");
}

}  // namespace

std::unique_ptr<CameraFeed> CameraDevice::Open(glm::ivec2 size, int framesPerSecond) const {
  if (source == kNone) return nullptr;
  if (source == kHanded) return Service<HandedPictures>().Open();
  if (source == kDrawnChild) return Still(Texture::Load(BuiltIn(), "Camera/Child"));
  if (IsPicture(source)) return Still(Texture::Decode(ReadFile(source).value_or(""), source));

  std::unique_ptr<CameraFeed> feed = source.starts_with("/dev/")
                                         ? LinuxCamera::Open(source, size, framesPerSecond)
                                         : Looped(VideoPictures::Open(source));
  if (!feed) LogWarning("Can't open the camera " + source);
  return feed;
}

}  // namespace engine
