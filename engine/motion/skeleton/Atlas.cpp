/*
 * Reads the text that lists the parts of a skeleton's picture, and converts points of a part to
 * texture coordinates. Read goes line by line, first through the page's own entries, then through
 * regions, whose entries ReadEntry fills in. Uv undoes the trimming and turning done for packing.
 */
#include "engine/motion/skeleton/Atlas.h"

#include "engine/core/Fields.h"
#include "engine/io/Format.h"

namespace engine {
namespace {

// Missing numbers stay 0 and further ones are ignored.
Vec4 ReadUpToFour(std::string_view text) {
  const std::vector<float> numbers = ReadNumbers(text);
  Vec4 four{0};
  for (size_t i = 0; i < std::min<size_t>(numbers.size(), 4); ++i) four[i] = numbers[i];
  return four;
}

void ReadEntry(Atlas::Region& region, std::string_view key, std::string_view value) {
  if (key == "rotate") {
    const float degrees = value == "true" ? 90 : value == "false" ? 0 : ReadUpToFour(value).x;
    // Brings the angle into 0 to 359: -90 becomes 270.
    region.degrees = (RoundToInt(std::fmod(degrees, 360)) + 360) % 360;
  } else if (key == "bounds" || key == "offsets") {
    // One line sets two fields: bounds 2, 4, 60, 30 mean corner (2, 4) and size (60, 30).
    const Vec4 four = ReadUpToFour(value);
    (key == "bounds" ? region.corner : region.trimmed) = {four.x, four.y};
    (key == "bounds" ? region.size : region.original) = {four.z, four.w};
  } else if (key == "xy" || key == "size") {
    (key == "xy" ? region.corner : region.size) = ReadUpToFour(value);
  } else if (key == "orig" || key == "offset") {
    (key == "orig" ? region.original : region.trimmed) = ReadUpToFour(value);
  }
}

}  // namespace

Atlas Atlas::Read(std::string_view text, Vec2 pictureSize) {
  // At least 1, since Uv divides by it.
  Atlas atlas{glm::max(pictureSize, 1.0f)};
  bool inPage = false;
  Region* region = nullptr;
  for (std::string_view line : SplitList(WithoutByteOrderMark(text), '\n')) {
    if (line.empty() && region) {
      LogWarning("A skeleton's atlas has further pages, which are left out");
      break;
    }
    if (line.empty()) continue;
    const std::vector<std::string_view> entry = SplitList(line, ':');
    if (entry.size() != 2) {
      // The first such line names the page, later ones each a region. Pointers into a map survive
      // further insertions.
      if (std::exchange(inPage, true)) region = &atlas.regions[std::string(line)];
    } else if (region) {
      ReadEntry(*region, entry[0], entry[1]);
    } else if (entry[0] == "size") {
      if (const Vec2 size = ReadUpToFour(entry[1]); size.x > 0 && size.y > 0) atlas.pageSize = size;
    } else if (entry[0] == "pma") {
      atlas.premultiplied = entry[1] == "true";
    }
  }
  for (auto& [name, each] : atlas.regions) {
    // Kept divides by the original size, so it mustn't be 0.
    if (each.original.x <= 0 || each.original.y <= 0) each.original = glm::max(each.size, 1.0f);
  }
  return atlas;
}

Rect Atlas::Region::Kept() const { return {trimmed / original, (trimmed + size) / original}; }

Vec2 Atlas::Uv(const Region& region, Vec2 share) const {
  const Vec2 size = region.size;
  // Trimming counts from the bottom but shares from the top: 50 high, 10 off below and 30 kept
  // leave 10 above.
  const float trimmedTop = region.original.y - region.trimmed.y - size.y;
  Vec2 at = share * region.original - Vec2(region.trimmed.x, trimmedTop);
  if (region.degrees == 90) at = {at.y, size.x - at.x};
  if (region.degrees == 180) at = size - at;
  if (region.degrees == 270) at = {size.y - at.y, at.x};
  return (region.corner + at) / pageSize;
}

}  // namespace engine
