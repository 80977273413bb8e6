#pragma once

#include <memory>
#include <string>

#include "engine/draw/Texture.h"

namespace engine {

// A region of a texture, as an image shows it.
struct Sprite {
  // The picture `path`, with the scale and the slice borders that its SVG states.
  static std::shared_ptr<Sprite> Load(Assets& assets, const std::string& path);
  // All of a texture, one pixel a unit; null for null.
  static std::shared_ptr<Sprite> Of(std::shared_ptr<Texture> texture);

  Vec2 Size() const;  // in canvas units

  std::shared_ptr<Texture> texture;
  Rect region{Vec2(0), Vec2(1)};  // in texture coordinates
  Vec4 border{0};                 // left, bottom, right, top in units: what does not stretch
  float overhang = 0;  // how far the borders reach beyond an image's rectangle: room for a shadow
  float pixelsPerUnit = 1;
};

}  // namespace engine
