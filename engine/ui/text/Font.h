#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

// One font file of the resources, opened when it is first asked something. A font whose file is
// missing has no characters. Measures are in ems, so they hold for every size.
class Font {
 public:
  static constexpr uint32_t kMissing = 0;  // the glyph of what it lacks
  struct Glyph {
    uint32_t id = 0;
    int character = 0;  // the first of those that it stands for
    float advance = 0;
    Vec2 offset{0};
  };
  // How much of each pixel a glyph covers, row by row from the top.
  struct Picture {
    glm::ivec2 size{0};
    glm::ivec2 topLeft{0};  // from the pen, y up
    std::vector<uint8_t> coverage;
  };

  explicit Font(std::string path);
  ~Font();

  bool Has(char32_t character);
  // With kerning and accents, but no ligatures: a first reader sees each letter by itself.
  std::vector<Glyph> Shape(std::u32string_view characters);
  // `size` pixels to the em, grown by `rim` pixels all round.
  Picture Rasterize(uint32_t glyph, int size, float rim);

 private:
  struct Shaper;
  struct Rasterizer;

  Shaper& OpenShaper();

  std::string path_;
  std::unique_ptr<Shaper> shaper_;
  std::unique_ptr<Rasterizer> rasterizer_;
};

// The fonts that the system ships. A service of the stage.
class Fonts {
 public:
  Font& For(char32_t character, bool bold);
  // Logs the first of the characters that the font lacks, which is left out, once in all texts.
  void TellWhatIsMissing(std::u32string_view characters, Font& font);

 private:
  std::set<char32_t> missing_;
  Font regular_{"Fonts/Andika-Regular.ttf"};
  Font bold_{"Fonts/Andika-Bold.ttf"};
  Font chinese_{"Fonts/wqy-microhei.ttc"};
};

}  // namespace engine
