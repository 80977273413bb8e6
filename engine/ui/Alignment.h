#pragma once

#include <string_view>

#include "engine/core/Math.h"

namespace engine {

struct FieldContext;

// Where something smaller lies in a rectangle, as shares of the free room from the lower left.
// A screen's file writes it like an anchor: "center", "left", "top-left".
struct Alignment {
  Vec2 share{0.5f};

  Rect Place(Vec2 size, const Rect& room) const {
    const Vec2 corner = room.min + (room.Size() - size) * share;
    return {corner, corner + size};
  }
  bool operator==(const Alignment&) const = default;
};
void ReadField(Alignment& value, std::string_view text, const FieldContext&);

inline constexpr Alignment kTopLeft{Vec2(0, 1)};
inline constexpr Alignment kLeft{Vec2(0, 0.5f)};
inline constexpr Alignment kCenter{Vec2(0.5f)};
inline constexpr Alignment kRight{Vec2(1, 0.5f)};

}  // namespace engine
