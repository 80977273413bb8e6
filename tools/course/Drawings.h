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
  // A part of a square drawing, in its units; a figure is as large as this square.
  struct View {
    double left, top, size;
  };

  // Reads all drawings of the folder, and how their parts live, and appends them to `sources`.
  Drawings(const std::filesystem::path& folder, std::vector<std::filesystem::path>& sources);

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

  std::map<std::string, pugi::xml_document> drawings_;
  std::vector<Habit> habits_;
};

}  // namespace course
