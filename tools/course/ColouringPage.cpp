/*
 * Redraws an SVG drawing as text, with pencil lines around its parts and pale colours inside.
 * Page::Add walks down the tree to the named parts and gathers neighbouring shapes that belong
 * together, and Page::Draw sends each such run through DrawShape twice, first for the lines and
 * then for the insides. Style carries the inherited paint, stroke width and scale down the tree,
 * so that each shape can be written with its final values. Paints are brought into the form
 * "#rrggbb" on the way, and the comparisons with fixed colours depend on that.
 */
#include "tools/course/ColouringPage.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <iterator>
#include <regex>
#include <set>
#include <sstream>
#include <string_view>
#include <vector>

#include "tools/svg/Raster.h"

namespace course {
namespace {

constexpr char kPencil[] = "#7555c4";
constexpr std::string_view kInk = "#3a2f55";  // pupils and mouths: the pencil fills them
// This and the other line widths are in units of a 512 x 512 drawing; Style::unit converts them
// for each shape.
constexpr double kLine = 10;
constexpr double kEyeLine = 3;    // a thick one looks like goggles
constexpr double kMouthLine = 5;  // and there like a beard
constexpr double kDetail = 6;
constexpr double kThinnest = 20;  // thinner strokes are details, not limbs
constexpr double kTint = 0.24;    // of the darkest colour twice as much
constexpr int kMostLinks = 8;     // from one gradient to the next

// What other elements use.
const std::set<std::string_view> kUnseen{"defs",     "linearGradient", "radialGradient",
                                         "clipPath", "mask",           "pattern",
                                         "filter",   "symbol",         "marker"};

struct Color {
  // "#fa0", "#ffaa00", or whatever else an SVG file may say, such as "orange".
  static Color Read(const std::string& text) {
    static const std::regex kHex("#([0-9a-fA-F]{3}){1,2}");
    Color color;
    if (std::regex_match(text, kHex)) {
      // A third of the length, rounded down, is 1 for "#fa0" and 2 for "#ffaa00". A single digit
      // stands for itself twice, and 17 times does that: a is 10, which gives 170, or aa.
      const size_t digits = text.size() / 3;
      for (int i = 0; i < 3; ++i) {
        const int value = std::stoi(text.substr(1 + i * digits, digits), nullptr, 16);
        color.rgb[i] = digits == 1 ? 17 * value : value;
      }
    } else {
      // The renderer is asked for other notations: it paints a single pixel with the text as its
      // fill, and the bytes of that pixel are the colour.
      const std::string point =
          "<svg xmlns='http://www.w3.org/2000/svg' width='1' height='1'><path "
          "d='M0 0h1v1H0' fill='" +
          text + "'/></svg>";
      const uint32_t pixel = svg::Raster::OfText(point, 1).At(0, 0);
      for (int i = 0; i < 3; ++i) color.rgb[i] = pixel >> (16 - 8 * i) & 255;
    }
    return color;
  }

  // What a gradient's colours are together.
  static Color Between(pugi::xml_node gradient) {
    // A plain average that ignores where the stops lie: "#ff0000" and "#0000ff" give "#7f007f". A
    // stop without a colour is black, as in SVG. Without any stop the count is taken as 1, to
    // avoid dividing by zero.
    Color sum;
    int count = 0;
    for (const pugi::xml_node stop : gradient.children("stop")) {
      const Color color = Read(stop.attribute("stop-color").as_string("#000"));
      for (int i = 0; i < 3; ++i) sum.rgb[i] += color.rgb[i];
      ++count;
    }
    for (int& part : sum.rgb) part /= std::max(count, 1);
    return sum;
  }

  std::string Text() const {
    // Just enough for "#", six digits and the closing zero, so each part has to stay within 0 and
    // 255.
    char text[8];
    std::snprintf(text, sizeof text, "#%02x%02x%02x", rgb[0], rgb[1], rgb[2]);
    return text;
  }

  // Dark colours are brightened first: they would all become grey.
  std::string Tint() const {
    // Dividing by the brightest part lifts that part to 255 and keeps the hue, and the result is
    // then mixed with white. "#ff0000" takes 0.24 of its colour and becomes "#ffc1c1"; black takes
    // nearly 0.48 and becomes "#848484". The lower limit of 1 keeps black from dividing by zero.
    const double brightest = std::max(std::ranges::max(rgb), 1) / 255.0;
    Color tint;
    std::ranges::transform(rgb, tint.rgb.begin(), [&](int value) {
      return static_cast<int>(std::lerp(255, value / brightest, kTint * (2 - brightest)));
    });
    return tint.Text();
  }

  std::array<int, 3> rgb{};
};

// Every colour in one form.
std::string Paint(const std::string& paint, pugi::xml_node node) {
  if (paint == "none" || paint == "transparent") return "none";
  if (!paint.starts_with("url(#")) return Color::Read(paint).Text();
  std::string id = paint.substr(5, paint.find(')') - 5);
  // A gradient without stops borrows those of the one that its href names. The limit ends the
  // search where such links run in a circle, and the paint is then white.
  for (int links = 0; links < kMostLinks; ++links) {
    const pugi::xml_node gradient = node.root().find_node(
        [&](pugi::xml_node other) { return id == other.attribute("id").value(); });
    if (gradient.child("stop")) return Color::Between(gradient).Text();
    id = std::string(gradient.attribute("href").value()).erase(0, 1);
  }
  return "#ffffff";
}

// How many times larger a shape becomes.
double ScaleOf(const std::string& transform) {
  static const std::regex kStep(R"((scale|matrix)\(([^)]*)\))");
  double scale = 1;
  for (std::sregex_iterator step(transform.begin(), transform.end(), kStep), end; step != end;
       ++step) {
    std::string text = step->str(2);
    std::ranges::replace(text, ',', ' ');
    std::istringstream numbers(text);
    const std::vector<double> all(std::istream_iterator<double>(numbers), {});
    // The area of a unit square after the step; its root is the mean scale, so "scale(2,8)" and
    // "matrix(2 0 0 8 0 0)" both give 4. A lone number counts for both directions. Other kinds of
    // step aren't matched and change nothing.
    const double area = all.size() > 3   ? all[0] * all[3] - all[1] * all[2]
                        : all.size() > 1 ? all[0] * all[1]
                        : all.empty()    ? 1
                                         : all[0] * all[0];
    // An area of zero is passed over because Style::Within divides by the result.
    if (area != 0) scale *= std::sqrt(std::abs(area));
  }
  return scale;
}

// What a shape inherits from the groups around it, beginning with SVG's own defaults: black fill,
// no stroke, width 1.
struct Style {
  std::string fill = "#000000", stroke = "none";
  double width = 1;
  double unit = 1;  // of the drawings of our box, in the shape's own units

  Style Within(pugi::xml_node node) const {
    const auto fill = node.attribute("fill"), stroke = node.attribute("stroke");
    // An attribute that is missing keeps the outer value. The unit shrinks as the shape grows:
    // inside "scale(2)" a line needs half as many local units to look equally thick.
    return {fill ? Paint(fill.value(), node) : this->fill,
            stroke ? Paint(stroke.value(), node) : this->stroke,
            node.attribute("stroke-width").as_double(width),
            unit / ScaleOf(node.attribute("transform").value())};
  }
};

std::string Colored(const std::string& color) {
  if (color == "none") return color;
  return color == kInk ? kPencil : Color::Read(color).Tint();
}

// The stripe of light on a round shape, which a colouring book leaves out.
bool IsLight(const std::string& color) {
  if (color == "#8d78a3" || color == "#a8703f") return true;  // on dark fur
  // A weighted brightness, as green looks lighter than red or blue: "#ffcc00" comes to about 197
  // and counts as light, "#ff0000" to 76.5 and doesn't.
  const auto [red, green, blue] = Color::Read(color).rgb;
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
      // The outer style is passed on, not the part's own, since DrawShape applies the attributes
      // of each shape itself. Passing `style` would count its transform twice.
      return Draw(part, part.next_sibling(), outer, LineOf(name));
    }
    OpenGroup(part);
    for (pugi::xml_node node = part.first_child(); node;) {
      // Body and near legs share one run, so no line is drawn where they meet.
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
  // A part has an id or contains something that has one. Definitions need ids merely to be
  // referred to, so they don't count.
  static bool HasParts(pugi::xml_node node) {
    if (kUnseen.contains(node.name())) return false;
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

  // Writes only what places or cuts the group. Its paint is left out because each shape below is
  // written with its own.
  void OpenGroup(pugi::xml_node group) {
    text_ << "<g";
    for (const char* name : {"transform", "clip-path"})
      if (const auto found = group.attribute(name))
        text_ << ' ' << name << "=\"" << found.value() << '"';
    text_ << '>';
  }

  static double LineOf(std::string_view part) {
    if (part == "pupils") return 0;
    return part == "eyes" ? kEyeLine : part == "mouth" ? kMouthLine : kLine;
  }

  void Draw(pugi::xml_node from, pugi::xml_node end, const Style& style, double line) {
    // All lines of the run are drawn before any inside. The insides then cover the pencil wherever
    // shapes touch or overlap, and a line remains only around the whole.
    const auto draw = [&](double width) {
      for (pugi::xml_node node = from; node != end; node = node.next_sibling())
        DrawShape(node, style, width);
    };
    if (line > 0) draw(line);
    draw(0);
  }

  // With a line, what lies behind the shape and looks out all around; without, its inside.
  void DrawShape(pugi::xml_node node, const Style& outer, double line) {
    if (kUnseen.contains(node.name())) {
      // Definitions are written in the second pass alone. Draw always makes that pass, so they
      // appear exactly once and keep the ids that clip paths refer to.
      if (!line) node.print(text_, "", pugi::format_raw);
      return;
    }
    const Style style = outer.Within(node);
    if (node.name() == std::string_view("g")) {
      OpenGroup(node);
      for (pugi::xml_node child : node.children()) DrawShape(child, style, line);
      text_ << "</g>";
      return;
    }

    if (node.name() == std::string_view("image")) {
      if (line) return;
      text_ << "<g opacity=\"" << kTint << "\">";
      node.print(text_, "", pugi::format_raw);
      text_ << "</g>";
      return;
    }
    const bool isStroke = style.fill == "none";
    if (isStroke && style.stroke == "none") return;  // the frame around many an icon
    // Measured in units of a 512 drawing: a bare stroke 30 wide is a limb, with an outline and a
    // tint, while one 6 wide is a detail and gets one pencil stroke of fixed width.
    const bool isDetail = isStroke && style.width < kThinnest * style.unit;
    // The first pass leaves out details and ink, which the second draws in pencil anyway; the
    // second leaves out light details.
    if (line ? isDetail || style.fill == kInk : isDetail && IsLight(style.stroke)) return;
    text_ << '<' << node.name();
    for (const pugi::xml_attribute attribute : node.attributes()) {
      const std::string_view key = attribute.name();
      // Paint and strokes are written anew below, and a second attribute of the same name would
      // make the XML invalid.
      if (key == "id" || key == "fill" || key == "opacity" || key.starts_with("stroke") ||
          key.starts_with("data-"))
        continue;
      std::string value = attribute.value();
      std::ranges::replace(value, '"', '\'');  // around a font's name
      text_ << ' ' << key << "=\"" << value << '"';
    }
    const double width = style.stroke == "none" ? 0 : style.width;
    if (line) {
      // Half of a stroke lies on each side of its path, hence twice the line. A limb 30 wide with
      // a line of 10 is drawn 50 wide, and the tinted 30 on top leaves 10 showing on each side.
      text_ << " fill=\"" << (isStroke ? "none" : kPencil) << "\" stroke=\"" << kPencil
            << "\" stroke-width=\"" << width + 2 * line * style.unit;
    } else {
      text_ << " fill=\"" << Colored(style.fill) << "\" stroke=\""
            << (isDetail ? kPencil : Colored(style.stroke)) << "\" stroke-width=\""
            << (isDetail ? kDetail * style.unit : width);
    }
    text_ << "\" stroke-linecap=\"round\" stroke-linejoin=\"round\">";
    for (const pugi::xml_node letters : node.children()) letters.print(text_, "", pugi::format_raw);
    text_ << "</" << node.name() << '>';
  }

  std::ostringstream text_;
};

}  // namespace

std::string ColouringPage(pugi::xml_node drawing, double unit) {
  Page page;
  page.Add(drawing, {.unit = unit});
  return page.Text();
}

}  // namespace course
