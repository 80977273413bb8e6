#include "tools/skeleton/Drawing.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <pugixml.hpp>
#include <set>
#include <sstream>
#include <stdexcept>

#include "tools/svg/Plain.h"

namespace skeleton {
namespace {

constexpr int kMargin = 1;  // of empty pixels, so that the edge of a turned picture stays soft

bool IsShape(std::string_view name) {
  static const std::set<std::string_view> shapes{"path",    "rect",     "circle", "ellipse", "line",
                                                 "polygon", "polyline", "text",   "image",   "use"};
  return shapes.contains(name);
}

// What can be a part, or hold parts.
bool IsDrawn(std::string_view kind) { return kind == "svg" || kind == "g" || IsShape(kind); }

// A drawing that was put into this one may repeat names, such as the "Layer_1" of a second icon.
// Those make no part: the drawing's own come first, wherever they stand.
void ForgetRepeatedNames(pugi::xml_node top) {
  const auto isInner = [&](pugi::xml_node node) {
    while (node != top && node.name() != std::string_view("svg")) node = node.parent();
    return node != top;
  };
  std::set<std::string> names;
  for (const bool inner : {false, true}) {
    top.find_node([&](pugi::xml_node node) {
      const pugi::xml_attribute id = node.attribute("id");
      if (!id || !IsDrawn(node.name()) || isInner(node) != inner) return false;
      if (!names.insert(id.value()).second && inner) node.remove_attribute(id);
      return false;
    });
  }
}

// The shapes of one layer.
struct Run {
  int part;
  std::vector<pugi::xml_node> shapes;
};

struct Dissector {
  Drawing drawing;
  glm::dvec2 origin{0};               // of its units, from its top left
  std::vector<pugi::xml_node> nodes;  // of the parts
  std::vector<Run> runs;

  void Visit(pugi::xml_node node, int part) {
    const std::string_view kind = node.name();
    if (!IsDrawn(kind)) return;
    const bool isWhole = part >= 0 && nodes[part].attribute("data-whole").as_bool();
    if (part < 0 || (node.attribute("id") && !isWhole)) {
      drawing.parts.push_back({part < 0 ? "root" : node.attribute("id").value(),
                               part,
                               part,
                               {},
                               node.attribute("data-hidden").as_bool()});
      nodes.push_back(node);
      part = static_cast<int>(nodes.size()) - 1;
    }
    if (IsShape(kind)) {
      if (runs.empty() || runs.back().part != part) runs.push_back({part});
      runs.back().shapes.push_back(node);
    }
    for (pugi::xml_node child : node.children()) Visit(child, part);
  }

  svg::Raster DrawAlone(const Run& alone, double scale) {
    std::vector<std::pair<pugi::xml_node, pugi::xml_attribute>> marks;
    for (const Run& run : runs) {
      for (pugi::xml_node shape : run.shapes) {
        if (&run == &alone || shape.attribute("display")) continue;
        marks.emplace_back(shape, shape.append_attribute("display") = "none");
      }
    }
    std::ostringstream text;
    nodes.front().print(text, "", pugi::format_raw);
    for (auto& [shape, mark] : marks) shape.remove_attribute(mark);
    return svg::Raster::OfText(text.str(), scale);
  }

  void AddLayer(const Run& run, double scale) {
    svg::Raster whole = DrawAlone(run, scale);
    const auto [left, top, right, bottom] = whole.Ink();
    if (right <= left) return;

    const glm::ivec2 corner = glm::ivec2(left, top) - kMargin;
    const glm::ivec2 size = glm::ivec2(right, bottom) + kMargin - corner;
    svg::Raster trimmed(size.x, size.y);
    for (int y = top; y < bottom; ++y) {
      std::copy_n(&whole.At(left, y), right - left, &trimmed.At(kMargin, y - corner.y));
    }
    const auto before = std::ranges::count(drawing.layers, run.part, &Drawing::Layer::part);
    drawing.layers.push_back(
        {drawing.parts[run.part].name + (before ? "#" + std::to_string(before + 1) : ""), run.part,
         glm::dvec2(corner) / scale, glm::dvec2(size) / scale, std::move(trimmed)});
  }

  glm::dvec2 MiddleOf(int part) const {
    glm::dvec2 low = drawing.size, high(0);
    for (const Drawing::Layer& layer : drawing.layers) {
      if (!drawing.Holds(part, layer.part)) continue;
      low = glm::min(low, layer.corner);
      high = glm::max(high, layer.corner + layer.size);
    }
    return (part == 0 ? drawing.size : low + high) / 2.0;
  }

  void Joint(int index) {
    Drawing::Part& part = drawing.parts[index];
    if (drawing.PartNamed(part.name) != index)
      throw std::runtime_error("two parts are " + part.name);
    if (const auto parent = nodes[index].attribute("data-parent")) {
      part.parent = drawing.PartNamed(parent.value());
    }
    part.pivot = MiddleOf(index);
    const auto pivot = nodes[index].attribute("data-pivot");
    if (pivot && std::sscanf(pivot.value(), "%lf ,%lf", &part.pivot.x, &part.pivot.y) != 2) {
      throw std::runtime_error("the pivot of " + part.name + " is not x,y");
    }
    if (pivot) part.pivot -= origin;
  }
};

}  // namespace

Drawing Drawing::Read(const std::filesystem::path& file, double scale) try {
  std::ostringstream text;
  text << std::ifstream(file).rdbuf();
  return OfText(text.str(), scale);
} catch (const std::exception& error) {
  throw std::runtime_error(file.string() + ": " + error.what());
}

Drawing Drawing::OfText(const std::string& text, double scale) {
  const pugi::xml_document document = svg::Plain(text, "shared");
  pugi::xml_node top = document.document_element();
  Dissector dissector;
  glm::dvec2 &origin = dissector.origin, &size = dissector.drawing.size;
  std::sscanf(top.attribute("viewBox").value(), "%lf %lf %lf %lf", &origin.x, &origin.y, &size.x,
              &size.y);
  for (const auto& [name, side] : {std::pair("width", size.x), std::pair("height", size.y)}) {
    top.remove_attribute(name);
    top.append_attribute(name) = side;
  }
  ForgetRepeatedNames(top);
  dissector.Visit(top, -1);
  for (const Run& run : dissector.runs) {
    dissector.AddLayer(run, scale * top.attribute("data-scale").as_double(1));
  }
  if (dissector.drawing.layers.empty()) throw std::runtime_error("it shows nothing");
  for (int part = 0; part < std::ssize(dissector.nodes); ++part) dissector.Joint(part);
  return std::move(dissector.drawing);
}

int Drawing::PartNamed(std::string_view name) const {
  const auto part = std::ranges::find(parts, name, &Part::name);
  if (part == parts.end()) throw std::runtime_error("no part is named " + std::string(name));
  return static_cast<int>(part - parts.begin());
}

bool Drawing::Holds(int outer, int inner) const {
  return inner >= 0 && (inner == outer || Holds(outer, parts[inner].around));
}

int Drawing::HiddenBy(int part) const {
  return part < 0 || parts[part].hidden ? part : HiddenBy(parts[part].around);
}

}  // namespace skeleton
