// The pictures of the words, by name: "cat" is the drawing cat.svg.
#pragma once

#include <filesystem>
#include <map>
#include <pugixml.hpp>
#include <string>
#include <vector>

namespace course {

struct Outline;

class Drawings {
 public:
  // A square around a drawing or a part of it, in its units; a figure is as large as this square.
  struct View {
    double left, top, size;
    double unit = 1;  // as long as one of a drawing of 512 x 512
  };

  // Reads all drawings of the folder, and how their parts live, and appends them to `sources`.
  Drawings(const std::filesystem::path& folder, std::vector<std::filesystem::path>& sources);

  static bool IsDrawing(const std::filesystem::path& file);
  // Any SVG file; what can't be read throws, with file and line.
  static pugi::xml_document Read(const std::filesystem::path& file);
  // To an `asker` who names a file of another kind.
  [[noreturn]] static void Refuse(const std::filesystem::path& file, const Outline& asker);

  // What its viewBox says.
  struct Box {
    double left, top, width, height;
  };
  static Box BoxOf(pugi::xml_node drawing);

  // The shapes of "cat", and of "cat-face". An unknown name is a mistake of `asker`.
  pugi::xml_node Shapes(const std::string& name, const Outline& asker) const;
  // The whole "cat", or its face: "cat-face" is the same creature close up.
  View ViewOf(const std::string& name, const Outline& asker) const;
  // Key poses for the parts of those shapes, a line for each, with `suffix` behind the parts'
  // names.
  std::string Life(pugi::xml_node shapes, const std::string& name, const std::string& suffix) const;

 private:
  struct Habit {
    std::string drawing, part, keys;  // the first two may end in "*"
  };

  struct Drawing {
    pugi::xml_document document;
    View square;
  };

  std::filesystem::path folder_;
  std::map<std::string, Drawing> drawings_;
  std::map<std::string, std::string> others_;  // files that are no drawings
  std::vector<Habit> habits_;
};

}  // namespace course
