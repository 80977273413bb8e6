#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Math.h"

namespace engine {

// Where the parts of a skeleton lie in its picture.
struct Atlas {
  // In the pixels of the page, however the picture was resized since.
  struct Region {
    Vec2 corner{0};    // the top left in the page
    Vec2 size{0};      // not turned
    int degrees = 0;   // how it was turned for packing, counter-clockwise
    Vec2 original{0};  // before its empty edges were trimmed
    Vec2 trimmed{0};   // from the left and the bottom

    // What was kept of the original, in shares of it from the bottom left.
    Rect Kept() const;
  };

  // There is one picture, so only the first page counts.
  static Atlas Read(std::string_view text, Vec2 pictureSize);

  // The texture coordinates of a point of the untrimmed part, given in shares from its top left.
  Vec2 Uv(const Region& region, Vec2 share) const;

  Vec2 pageSize{1};
  std::optional<bool> premultiplied;  // older files do not say
  std::map<std::string, Region, std::less<>> regions;
};

}  // namespace engine
