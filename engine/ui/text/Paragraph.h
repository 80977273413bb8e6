#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

class Font;

// A text as one long row of glyphs, which can be cut into lines of any width. Measures are in ems.
class Paragraph {
 public:
  struct Glyph {
    Font* font;
    uint32_t id;
    int character;
    Vec2 position;  // on the long row's base line
    std::optional<Color> color;
  };
  struct Line {
    int begin, end;  // characters; the blanks or the line feed at which it was cut lie after `end`
    float width;
  };

  Paragraph(std::string_view text, bool richText, bool bold);

  int CharacterCount() const { return static_cast<int>(characters_.size()); }
  float StartOf(int character) const { return starts_[character]; }  // also of one past the last
  const std::vector<Glyph>& Glyphs() const { return glyphs_; }       // in the text's order

  // At least one line. A word that is wider than `width` stays whole and has a line to itself.
  std::vector<Line> Break(float width) const;
  // As few lines, but of like length, so that no word stands alone below the others. Two
  // sentences part where the first one ends.
  std::vector<Line> BreakEvenly(float width) const;

 private:
  void ReadTags(std::u32string_view text, bool richText);
  void Shape(Font& font, int begin, int end);
  int NextBreak(int from) const;
  int WithoutBlanks(int begin, int end) const;
  std::vector<Line> BreakAfterSentence(float width) const;

  std::u32string characters_;
  std::vector<std::optional<Color>> colors_;
  std::vector<float> starts_{0};
  std::vector<Glyph> glyphs_;
};

}  // namespace engine
