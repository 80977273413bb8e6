#pragma once

#include <filesystem>
#include <string>

#include "tools/course/Drawings.h"

namespace course {

struct Outline;

struct Sheet {
  double width, height;  // in units
  double scale;          // pixels for a unit
};

// A drawing that stands in a picture.
struct Figure {
  // From "NAME X Y SIZE", and "flipped", "flying" or "joined" after it. "= WORD" or "= WORD |
  // CAPTION" at the end names it.
  static Figure Read(const std::string& text, const Outline& asker);

  std::string picture;  // a drawing's name, or one or two letters in quotes
  double x, y;          // of its feet, in percent of the sheet from the top left
  double size;          // in percent of the sheet's height
  bool flipped = false;
  bool flying = false;  // it casts no shadow
  bool joined = false;  // to the figure before it
  std::string word, caption;
};

// Writes SVG: the layers of a picture, and the picture from its layers.
class Painter {
 public:
  explicit Painter(const Drawings& drawings) : drawings_(drawings) {}

  static std::string Picture(const Sheet& sheet, const std::string& layers);

  // The drawing is cut to fill the sheet.
  static std::string Backdrop(const Sheet& sheet, pugi::xml_node drawing);
  static std::string Paper(const std::string& color);
  // Letters in the middle, as large as `size` if they fit; `y` is their line. Both count in units.
  static std::string Title(const Sheet& sheet, const std::string& words, double y, double size);
  std::string Draw(const Sheet& sheet, const Figure& figure, const Outline& asker) const;
  // As in a colouring book.
  std::string DrawLines(const Sheet& sheet, const Figure& figure, const Outline& asker) const;

  // As the parts "shadow" and "figure" of a skeleton, with those of the drawing inside. Several
  // figures can share a skeleton: each has its own `suffix` behind its parts' names.
  std::string DrawParts(const Sheet& sheet, const Figure& figure, const std::string& suffix,
                        const Outline& asker) const;
  // The key poses of such a figure: what its parts do by themselves, and the rows of a "move:",
  // which hold over that.
  std::string Poses(const Outline& move, const Figure& figure, const std::string& suffix,
                    const Outline& asker) const;
  // Another drawing in the place of that figure's: the parts, and what they do.
  struct Puppet {
    std::string parts, poses;
  };
  Puppet DrawPuppet(const Sheet& sheet, const Figure& figure, pugi::xml_node shapes) const;

 private:
  const Drawings& drawings_;
};

}  // namespace course
