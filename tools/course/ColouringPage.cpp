#include "tools/course/ColouringPage.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <sstream>
#include <string_view>

namespace course {
namespace {

constexpr char kPencil[] = "#7555c4";
constexpr std::string_view kInk = "#3a2f55";  // pupils and mouths: the pencil fills them
constexpr double kLine = 10;
constexpr double kEyeLine = 3;    // a thick one looks like goggles
constexpr double kMouthLine = 5;  // and there like a beard
constexpr double kDetail = 6;
constexpr double kThinnest = 20;  // thinner strokes are details, not limbs
constexpr double kTint = 0.24;    // of the darkest colour twice as much

struct Style {
  std::string fill = "#000", stroke = "none";
  double width = 1;

  Style Within(pugi::xml_node node) const {
    return {node.attribute("fill").as_string(fill.c_str()),
            node.attribute("stroke").as_string(stroke.c_str()),
            node.attribute("stroke-width").as_double(width)};
  }
};

struct Color {
  explicit Color(std::string_view text) {
    if (text.size() == 4) {
      for (int i = 0; i < 3; ++i) rgb[i] = 17 * std::stoi(std::string(1, text[i + 1]), nullptr, 16);
    } else if (text.size() == 7) {
      for (int i = 0; i < 3; ++i)
        rgb[i] = std::stoi(std::string(text.substr(2 * i + 1, 2)), nullptr, 16);
    }
  }

  // Dark colours are brightened first: they would all become grey.
  std::string Tint() const {
    char text[8];
    const double brightest = std::max(std::ranges::max(rgb), 1) / 255.0;
    const auto faded = [&](int value) {
      return static_cast<int>(std::lerp(255, value / brightest, kTint * (2 - brightest)));
    };
    std::snprintf(text, sizeof text, "#%02x%02x%02x", faded(rgb[0]), faded(rgb[1]), faded(rgb[2]));
    return text;
  }

  std::array<int, 3> rgb{};
};

std::string Colored(const std::string& color) {
  if (color == "none") return color;
  return color == kInk ? kPencil : Color(color).Tint();
}

// The stripe of light on a round shape, which a colouring book leaves out.
bool IsLight(const std::string& color) {
  if (color == "#8d78a3" || color == "#a8703f") return true;  // on dark fur
  const auto [red, green, blue] = Color(color).rgb;
  return 0.3 * red + 0.59 * green + 0.11 * blue > 188;
}

class Page {
 public:
  // Shapes that follow each other in one part are drawn twice: wider with the pencil, then tinted.
  void Add(pugi::xml_node part, const Style& outer) {
    const std::string_view name = part.attribute("id").value();
    if (name == "cheeks" || name == "eyes-closed") return;
    const Style style = outer.Within(part);
    if (part.name() != std::string_view("g") && part.name() != std::string_view("svg")) {
      return Draw(part, part.next_sibling(), outer, LineOf(name));
    }
    text_ << "<g";
    Copy(part, "transform");
    text_ << '>';
    for (pugi::xml_node node = part.first_child(); node;) {
      if (const pugi::xml_node legs = LegsOf(node)) {  // in one piece with the body
        Draw(node, legs.next_sibling(), style, kLine);
        node = legs.next_sibling();
        continue;
      }
      if (HasParts(node)) {
        Add(node, style);
        node = node.next_sibling();
        continue;
      }
      pugi::xml_node end = node;
      while (end && !HasParts(end)) end = end.next_sibling();
      Draw(node, end, style, LineOf(name));
      node = end;
    }
    text_ << "</g>";
  }

  std::string Text() const { return text_.str(); }

 private:
  static bool HasParts(pugi::xml_node node) {
    return node.attribute("id") ||
           node.find_node([](pugi::xml_node n) -> bool { return n.attribute("id"); });
  }

  static pugi::xml_node LegsOf(pugi::xml_node body) {
    const pugi::xml_node next = body.next_sibling();
    const auto is = [](pugi::xml_node node, std::string_view name) {
      return node.attribute("id").value() == name;
    };
    return is(body, "body") && is(next, "legs-near") ? next : pugi::xml_node();
  }

  void Copy(pugi::xml_node node, const char* attribute) {
    if (const auto found = node.attribute(attribute))
      text_ << ' ' << attribute << "=\"" << found.value() << '"';
  }

  static double LineOf(std::string_view part) {
    if (part == "pupils") return 0;
    return part == "eyes" ? kEyeLine : part == "mouth" ? kMouthLine : kLine;
  }

  void Draw(pugi::xml_node from, pugi::xml_node end, const Style& style, double line) {
    const auto draw = [&](double width) {
      for (pugi::xml_node node = from; node != end; node = node.next_sibling())
        DrawShape(node, style, width);
    };
    if (line > 0) draw(line);
    draw(0);
  }

  // With a line, what lies behind the shape and looks out all around; without, its inside.
  void DrawShape(pugi::xml_node node, const Style& outer, double line) {
    const Style style = outer.Within(node);
    if (node.name() == std::string_view("g")) {
      text_ << "<g";
      Copy(node, "transform");
      text_ << '>';
      for (pugi::xml_node child : node.children()) DrawShape(child, style, line);
      text_ << "</g>";
      return;
    }

    const bool isStroke = style.fill == "none";
    const bool isDetail = isStroke && style.width < kThinnest;
    if (line ? isDetail || style.fill == kInk : isDetail && IsLight(style.stroke)) return;
    text_ << '<' << node.name();
    for (const pugi::xml_attribute attribute : node.attributes()) {
      const std::string_view key = attribute.name();
      if (key == "id" || key == "fill" || key == "opacity" || key.starts_with("stroke") ||
          key.starts_with("data-"))
        continue;
      text_ << ' ' << key << "=\"" << attribute.value() << '"';
    }
    const double width = style.stroke == "none" ? 0 : style.width;
    if (line) {
      text_ << " fill=\"" << (isStroke ? "none" : kPencil) << "\" stroke=\"" << kPencil
            << "\" stroke-width=\"" << width + 2 * line;
    } else {
      text_ << " fill=\"" << Colored(style.fill) << "\" stroke=\""
            << (isDetail ? kPencil : Colored(style.stroke)) << "\" stroke-width=\""
            << (isDetail ? kDetail : width);
    }
    text_ << "\" stroke-linecap=\"round\" stroke-linejoin=\"round\"/>";
  }

  std::ostringstream text_;
};

}  // namespace

std::string ColouringPage(pugi::xml_node drawing) {
  Page page;
  page.Add(drawing, {});
  return page.Text();
}

}  // namespace course
