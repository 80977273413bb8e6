#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

// One pixel. Its colour is not multiplied by its alpha.
struct Rgba {
  uint8_t r = 0, g = 0, b = 0, a = 0;

  static Rgba From(Color color);
  Color ToColor() const { return Color::FromBytes(r, g, b, a); }
  bool operator==(const Rgba&) const = default;
};

// A picture in memory, row by row from the top.
struct Pixels {
  Pixels() = default;
  explicit Pixels(glm::ivec2 size, Rgba fill = {})
      : size(size), data(static_cast<size_t>(size.x) * size.y, fill) {}

  Rgba& At(int x, int y) { return data[static_cast<size_t>(y) * size.x + x]; }
  Rgba At(int x, int y) const { return data[static_cast<size_t>(y) * size.x + x]; }

  glm::ivec2 size{0};
  std::vector<Rgba> data;
};

// A picture that passes by in strips of whole rows is never in memory as a whole. Who takes a strip
// may change its pixels.
using TakeStrip = std::function<void(std::span<Rgba> strip, int firstRow)>;

struct Strips {
  glm::ivec2 size{0};
  std::function<void(const TakeStrip&)> pass;  // all rows, from the top
};
// As `pass`, but for any thread. False: the strips that came are worth nothing.
using DecodeStrips = std::function<bool(const TakeStrip&)>;
Pixels Gathered(const Strips& picture);

// Gives the rows from `rows[0]` up to `rows[1]` to `take`, each as `fill` has made it.
void PassStrips(int width, glm::ivec2 rows,
                const std::function<void(std::span<Rgba> row, int y)>& fill, const TakeStrip& take);
void PassRows(const Pixels& pixels, glm::ivec2 rows, const TakeStrip& take);
void PassPlain(glm::ivec2 size, Rgba color, const TakeStrip& take);
TakeStrip CopyInto(Pixels& pixels);
// Passes on a picture of that width at half its size, rounded up. Strips must begin on even rows.
TakeStrip Halving(int width, TakeStrip take);

// Smoothly stretched or shrunk.
Pixels Resized(const Pixels& pixels, glm::ivec2 size);

// For pixels whose colours came multiplied by their alpha.
void DivideByAlpha(std::span<Rgba> pixels);

}  // namespace engine
