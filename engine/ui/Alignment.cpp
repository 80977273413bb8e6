/*
 * Reads an alignment from words joined by dashes: a side sets one axis and leaves the other alone,
 * so "top-left" gives (0, 1) and "left" gives (0, 0.5).
 */
#include "engine/ui/Alignment.h"

#include <stdexcept>

#include "engine/core/Fields.h"

namespace engine {

void ReadField(Alignment& value, std::string_view text, const FieldContext&) {
  Vec2 share(0.5f);
  for (std::string_view side : SplitList(text, '-')) {
    if (side == "left" || side == "right") {
      share.x = side == "right";
    } else if (side == "bottom" || side == "top") {
      share.y = side == "top";
    } else if (side != "center") {
      throw std::runtime_error("wants center, a side or a corner such as top-left");
    }
  }
  // Written last, so a bad word leaves the old value.
  value.share = share;
}

}  // namespace engine
