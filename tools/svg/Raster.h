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

  uint32_t& At(int x, int y) { return pixels[size_t(y) * width + x]; }
  std::string Png() const;

  int width, height;
  std::vector<uint32_t> pixels;  // alpha, then red, green and blue multiplied by it
};

}  // namespace svg
