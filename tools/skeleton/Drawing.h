#pragma once

#include <filesystem>
#include <glm/glm.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "tools/svg/Raster.h"

namespace skeleton {

// An SVG file taken apart. Places are in its units, from its top left.
struct Drawing {
  struct Part {
    std::string name;
    int around = -1;  // the part that it is drawn inside
    int parent = -1;  // the part that carries it
    glm::dvec2 pivot{0};
    bool hidden = false;
  };
  // What one part draws between two others, trimmed.
  struct Layer {
    std::string name;
    int part;
    glm::dvec2 corner, size;
    svg::Raster picture;
  };

  // With so many pixels for a unit as it says, times `scale`.
  static Drawing Read(const std::filesystem::path& file, double scale = 1);  // throws
  static Drawing OfText(const std::string& text, double scale = 1);          // throws

  int PartNamed(std::string_view name) const;  // throws
  // Whether `inner` is `outer` or is drawn inside it.
  bool Holds(int outer, int inner) const;
  // The nearest hidden part that holds this one, or -1.
  int HiddenBy(int part) const;

  glm::dvec2 size{0};
  std::vector<Part> parts;    // the root first
  std::vector<Layer> layers;  // from back to front
};

}  // namespace skeleton
