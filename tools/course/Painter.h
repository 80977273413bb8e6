#pragma once

#include <filesystem>
#include <map>
#include <string>

namespace course {

struct Outline;

struct Sheet {
  double width, height;  // in units
  double scale;          // pixels for a unit
};

// An emoji that stands in a picture.
struct Figure {
  // From "NAME X Y SIZE", and "flipped" or "flying" after it. "= WORD" or "= WORD | CAPTION" at
  // the end names it.
  static Figure Read(const std::string& text, const Outline& asker);

  std::string emoji;
  double x, y;  // of its feet, in percent of the sheet from the top left
  double size;  // in percent of the sheet's height
  bool flipped = false;
  bool flying = false;  // it casts no shadow
  std::string word, caption;
};

// Writes SVG: the layers of a picture, and the picture from its layers.
class Painter {
 public:
  // `emojiSet` is the icons.json of an Iconify package.
  explicit Painter(const std::filesystem::path& emojiSet);

  static std::string Picture(const Sheet& sheet, const std::string& layers);

  // An SVG document, which is cut to fill the sheet.
  static std::string Backdrop(const Sheet& sheet, const std::string& svg, const Outline& asker);
  static std::string Paper(const std::string& color);
  std::string Draw(const Sheet& sheet, const Figure& figure, const Outline& asker) const;
  // As in a colouring book.
  std::string DrawLines(const Sheet& sheet, const Figure& figure, const Outline& asker) const;
  // As the parts "shadow" and "figure" of a skeleton.
  std::string DrawParts(const Sheet& sheet, const Figure& figure, const Outline& asker) const;

 private:
  std::string Body(const Sheet& sheet, const Figure& figure, const Outline& asker) const;

  std::map<std::string, std::string> emoji_;
};

}  // namespace course
