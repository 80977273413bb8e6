/*
 * Draws a figure from the front, without perspective, into a small PNG with a clear background.
 * WritePortrait scales the points to a grid of samples, Fill draws each triangle there and keeps
 * the nearest colour, and PixelAt averages blocks of samples into pixels, which smooths the edges.
 * Larger z is nearer.
 */
#include "tools/clay/Portrait.h"

#include <png.h>

#include <limits>
#include <stdexcept>

namespace tools {
namespace {

constexpr int kSide = 200;
constexpr int kFine = 3;  // samples along a pixel
constexpr int kSamples = kSide * kFine;
// Below any real depth, so the first triangle always wins; it also marks samples that nothing has
// covered.
constexpr float kFar = std::numeric_limits<float>::lowest();

struct Fleck {
  Vec3 color{0};
  float depth = kFar;
};

Vec3 Lit(const Clay::Point& point) {
  // Brightness runs from 0.66 on the side turned away to 1.06 facing the light, hence the cap at
  // 1.
  const float facing = glm::dot(point.normal, glm::normalize(Vec3(-0.3f, 0.45f, 1)));
  return glm::min(point.color * (0.66f + 0.4f * std::max(facing * 0.75f + 0.25f, 0.0f)), 1.0f);
}

// Twice the signed area, positive if a, b, c run counter-clockwise with y upwards.
float Area(Vec2 a, Vec2 b, Vec2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

// The corners' positions count in samples.
void Fill(std::vector<Fleck>& flecks, const Clay::Point& a, const Clay::Point& b,
          const Clay::Point& c) {
  const float area = Area(a.position, b.position, c.position);
  // Leaves out triangles seen from behind, and flat ones that would divide by zero below.
  if (area <= 0) return;
  const glm::ivec2 from = glm::max(glm::min(glm::min(a.position, b.position), c.position), 0.0f);
  const glm::ivec2 to =
      glm::min(glm::max(glm::max(a.position, b.position), c.position), kSamples - 1.0f);
  const glm::mat3 colors(Lit(a), Lit(b), Lit(c));
  for (int y = from.y; y <= to.y; ++y) {
    for (int x = from.x; x <= to.x; ++x) {
      const Vec2 spot(x, y);
      // Each corner's share in this spot; they add up to 1, and a negative one means outside.
      const Vec3 shares =
          Vec3(Area(spot, b.position, c.position), Area(a.position, spot, c.position),
               Area(a.position, b.position, spot)) /
          area;
      if (std::min({shares.x, shares.y, shares.z}) < 0) continue;
      const float depth = glm::dot(shares, Vec3(a.position.z, b.position.z, c.position.z));
      Fleck& fleck = flecks[y * kSamples + x];
      if (depth > fleck.depth) fleck = {colors * shares, depth};
    }
  }
}

glm::u8vec4 PixelAt(const std::vector<Fleck>& flecks, int x, int y) {
  Vec4 sum(0);
  for (int i = 0; i < kFine * kFine; ++i) {
    const Fleck& fleck = flecks[(y * kFine + i / kFine) * kSamples + x * kFine + i % kFine];
    if (fleck.depth > kFar) sum += Vec4(fleck.color, 1);
  }
  // Colour is averaged over covered samples only, so edges don't darken. With 4 of 9 covered,
  // alpha is 113. The max avoids dividing by zero on empty pixels.
  return Vec4(Vec3(sum) / std::max(sum.a, 1.0f), sum.a / (kFine * kFine)) * 255.0f;
}

}  // namespace

void WritePortrait(const std::filesystem::path& file, const ClayFigure& figure, float floor,
                   float side) {
  std::vector<Clay::Point> points = figure.clay.points;
  // `side` is a minimum that grows until the figure fits; hidden parts count too. With side 2 and
  // floor 0, x = -1 lands on sample 0 and x = 0 on 300.
  for (const Clay::Point& point : points)
    side = std::max({side, point.position.y - floor, 2 * std::abs(point.position.x)});
  for (Clay::Point& point : points)
    point.position = (point.position + Vec3(side / 2, -floor, 0)) * (kSamples / side);

  std::vector<Fleck> flecks(kSamples * kSamples);
  const std::vector<uint16_t>& corners = figure.clay.corners;
  for (size_t i = 0; i < corners.size(); i += 3) {
    if (figure.bones[points[corners[i]].joint].hidden) continue;
    Fill(flecks, points[corners[i]], points[corners[i + 1]], points[corners[i + 2]]);
  }

  std::vector<glm::u8vec4> pixels;
  // PNG rows start at the top, while y grows upwards.
  for (int y = kSide - 1; y >= 0; --y)
    for (int x = 0; x < kSide; ++x) pixels.push_back(PixelAt(flecks, x, y));
  png_image image{
      .version = PNG_IMAGE_VERSION, .width = kSide, .height = kSide, .format = PNG_FORMAT_RGBA};
  if (!png_image_write_to_file(&image, file.c_str(), false, pixels.data(), 0, nullptr))
    throw std::runtime_error("can't write " + file.string());
}

}  // namespace tools
