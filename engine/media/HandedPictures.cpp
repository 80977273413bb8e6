#include "engine/media/HandedPictures.h"

#include <stdexcept>

#include "engine/core/Stage.h"
#include "engine/draw/Texture.h"
#include "engine/io/Format.h"

namespace engine {
namespace {

constexpr int kLongestSide = 4096;

Pixels Upright(std::span<const uint8_t> bytes, glm::ivec2 size, size_t rowBytes, int quarters) {
  Pixels picture(quarters % 2 == 0 ? size : glm::ivec2(size.y, size.x));
  const glm::ivec2 last = size - 1;
  for (int y = 0; y < size.y; ++y) {
    for (int x = 0; x < size.x; ++x) {
      const glm::ivec2 places[] = {
          {x, y}, {last.y - y, x}, {last.x - x, last.y - y}, {y, last.x - x}};
      const uint8_t* pixel = &bytes[y * rowBytes + x * sizeof(Rgba)];
      picture.At(places[quarters].x, places[quarters].y) = {pixel[0], pixel[1], pixel[2], 255};
    }
  }
  return picture;
}

}  // namespace

void HandedPictures::Show(std::span<const uint8_t> bytes, glm::ivec2 size, size_t rowBytes,
                          int degrees) {
  const size_t usedOfRow = size.x * sizeof(Rgba);
  if (size != glm::clamp(size, 1, kLongestSide) || rowBytes < usedOfRow ||
      bytes.size() < usedOfRow || (bytes.size() - usedOfRow) / rowBytes < size_t(size.y) - 1) {
    throw std::invalid_argument(Format("{0} bytes, a row every {1}, are no picture of {2} x {3}",
                                       bytes.size(), rowBytes, size.x, size.y));
  }
  if (degrees % 90 != 0) {
    throw std::invalid_argument(Format("A picture can't be turned by {0} degrees", degrees));
  }
  Pixels picture = Upright(bytes, size, rowBytes, (degrees / 90 % 4 + 4) % 4);
  const std::lock_guard lock(mutex_);
  latest_ = std::move(picture);
  ++count_;
}

std::unique_ptr<CameraFeed> HandedPictures::Open() {
  auto feed = std::make_unique<CameraFeed>();
  feed->picture = std::make_shared<Texture>();
  Stage::Current()
      .At(Phase::Motion)
      .Add(feed.get(),
           [this, picture = feed->picture.get(), shown = 0]() mutable { Hang(*picture, shown); });
  return feed;
}

void HandedPictures::Hang(Texture& picture, int& shown) {
  const std::lock_guard lock(mutex_);
  if (std::exchange(shown, count_) == count_) return;
  picture.SetSource(latest_.size, [pixels = latest_] { return pixels; });
}

}  // namespace engine
