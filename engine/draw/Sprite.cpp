/*
 * Makes sprites from textures; `Load` builds on `Of` and then applies the numbers in the texture's
 * note.
 */
#include "engine/draw/Sprite.h"

#include <sstream>

namespace engine {

std::shared_ptr<Sprite> Sprite::Load(Assets& assets, const std::string& path) {
  std::shared_ptr<Sprite> sprite = Of(assets.Get<Texture>(path));
  if (!sprite) return nullptr;

  std::istringstream note(sprite->texture->note);
  float scale = 0;
  Vec4 border(0);
  // The note "2 4 4 4 4 6" gives scale 2, borders of 4 and overhang 6. Without five readable
  // numbers and a positive scale the defaults stay, which also keeps zero out of the division in
  // `Size`.
  if (note >> scale >> border.x >> border.y >> border.z >> border.w && scale > 0) {
    sprite->pixelsPerUnit = scale;
    sprite->border = border;
    note >> sprite->overhang;
  }
  return sprite;
}

std::shared_ptr<Sprite> Sprite::Of(std::shared_ptr<Texture> texture) {
  return texture ? std::make_shared<Sprite>(Sprite{std::move(texture)}) : nullptr;
}

Vec2 Sprite::Size() const {
  return texture ? Vec2(texture->Size()) * glm::abs(region.Size()) / pixelsPerUnit : Vec2(0);
}

}  // namespace engine
