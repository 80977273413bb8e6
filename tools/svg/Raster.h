#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace svg {

// A picture in memory, row by row from the top. What can't be drawn or encoded throws.
struct Raster {
  // `scale` is the pixels for a unit.
  static Raster OfFile(const std::string& file, double scale);
  static Raster OfText(const std::string& text, double scale);

  Raster(int width, int height) : width(width), height(height), pixels(size_t(width) * height) {}

  // The least that holds all that isn't empty. `right` and `bottom` lie behind the last pixels.
  struct Area {
    int left, top, right, bottom;
  };
  Area Ink() const;

  uint32_t& At(int x, int y) { return pixels[size_t(y) * width + x]; }
  std::string Png() const;

  int width, height;
  std::vector<uint32_t> pixels;  // alpha, then red, green and blue multiplied by it
};

}  // namespace svg
