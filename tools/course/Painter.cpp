/*
 * Reads the one-line description of a figure and writes the SVG text that sets a drawing, or one
 * or two letters, into a sheet. Place turns the figure's percentages into units, and Frame maps a
 * drawing's square view so that its feet land on that place; plain, colouring-book and skeleton
 * figures all go through it. Most results are layers, which Picture wraps into a whole image,
 * later ones on top. For a skeleton, DrawParts and Poses must get the same suffix, or the poses
 * would name parts that don't exist.
 */
#include "tools/course/Painter.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <pugixml.hpp>
#include <regex>
#include <span>
#include <sstream>

#include "tools/course/ColouringPage.h"
#include "tools/course/Outline.h"
#include "tools/svg/Raster.h"
#include "tools/voice/Recordings.h"

namespace course {
namespace {

constexpr double kFeet = 0.9375;      // so far down its square a drawing stands
constexpr double kTitleWidth = 0.94;  // of its sheet, at most
constexpr Drawings::View kLetteringView{0, 0, 32};

std::string Join(const auto&... pieces) {
  std::ostringstream text;
  (text << ... << pieces);
  return text.str();
}

struct Place {
  Place(const Sheet& sheet, const Figure& figure)
      : x(sheet.width * figure.x / 100),
        y(sheet.height * figure.y / 100),
        size(sheet.height * figure.size / 100) {}

  double x, y, size;
};

bool IsLettering(const std::string& picture) {
  return std::regex_match(picture, std::regex("'[A-Za-z]{1,2}'"));
}

std::string Shadow(const Sheet& sheet, const Figure& figure) {
  if (figure.flying || IsLettering(figure.picture)) return {};
  const Place place(sheet, figure);
  return Join("<ellipse cx='", place.x, "' cy='", place.y, "' rx='", place.size * 0.4, "' ry='",
              place.size * 0.05, "' fill='#1d3442' opacity='0.14'/>");
}

// One or two letters in quotes, in a square of 32 units; white ones are to be coloured in.
std::string Lettering(const std::string& name, bool white = false) {
  // Chosen by the first letter, whatever its case: "a" and "F" both take the first colour, as 0
  // and 5 leave the same rest.
  constexpr const char* kColors[] = {"#ff6b7d", "#0accce", "#9c7ce0", "#ff9f43", "#35c46a"};
  const std::string letters = name.substr(1, name.size() - 2);
  const char* color = kColors[(Lower(letters).front() - 'a') % std::size(kColors)];
  const bool isWide = letters.find_first_of("MW") != letters.npos;
  const int size = letters.size() == 1 ? 30 : isWide ? 17 : 23;
  // Ends inside the font-size attribute; both uses below close its quote. The letters are written
  // twice, so that the filled ones cover the inner half of the outline's stroke.
  const std::string text = Join("<text x='16' y='25.5' text-anchor='middle' font-family='Andika'",
                                " font-weight='bold' font-size='", size);
  return Join(text, "' stroke='", white ? "#9c7ce0" : "#fff",
              "' stroke-width='2.4' stroke-linejoin='round'>", letters, "</text>", text, "' fill='",
              white ? "#fff" : color, "'>", letters, "</text>");
}

// The child nodes of a drawing as text.
std::string Content(pugi::xml_node drawing) {
  std::ostringstream text;
  for (const pugi::xml_node shape : drawing.children()) shape.print(text, "", pugi::format_raw);
  return text.str();
}

// Puts such a part of a drawing where the figure stands.
struct Frame {
  // The point in the middle of the view and kFeet down it falls on the figure's place: in a view
  // of 32 units from 0, that is (16, 30). A figure of 20 percent on a sheet 1200 high gets 240 /
  // 32 = 7.5 for a unit. A negative scaleX mirrors it about that middle, so the feet stay where
  // they are. scaleX is computed from scaleY, which must therefore be declared first.
  Frame(const Sheet& sheet, const Figure& figure, const Drawings::View& view)
      : place(sheet, figure),
        view(view),
        scaleY(place.size / view.size),
        scaleX(figure.flipped ? -scaleY : scaleY) {}

  double X(double x) const { return place.x + (x - view.left - view.size / 2) * scaleX; }
  double Y(double y) const { return place.y + (y - view.top - view.size * kFeet) * scaleY; }

  std::string Around(const std::string& shapes) const {
    return Join("<g transform='matrix(", scaleX, " 0 0 ", scaleY, ' ', X(0), ' ', Y(0), ")'>",
                shapes, "</g>");
  }

  // With its own names for the parts, and for what they refer to. A skeleton counts pivots in the
  // sheet's units.
  std::string AroundParts(pugi::xml_node shapes, const std::string& suffix) const {
    // The suffix goes right behind "$1" in the replacement, so it must not begin with a digit,
    // which would be read as part of the group's number.
    static const std::regex kReference(R"((url\(#[^)]*)\))");
    pugi::xml_document parts;
    // Renaming happens in a copy, so that the same drawing can be used again with another suffix.
    parts.append_copy(shapes);
    parts.find_node([&](pugi::xml_node node) {
      for (const char* name : {"id", "data-parent"}) {
        if (auto attribute = node.attribute(name)) attribute = (attribute.value() + suffix).c_str();
      }
      for (pugi::xml_attribute attribute : node.attributes()) {
        const std::string value = attribute.value();
        if (attribute.name() == std::string_view("href") && value.starts_with('#')) {
          attribute = (value + suffix).c_str();
        } else if (value.find("url(#") != value.npos) {
          attribute = std::regex_replace(value, kReference, "$1" + suffix + ")").c_str();
        }
      }
      double x = 0, y = 0;
      auto pivot = node.attribute("data-pivot");
      // The matrix around the shapes doesn't reach this attribute, so the point is mapped here:
      // "16,30" in a view of 32 becomes the figure's own place. A node without a pivot yields no
      // two numbers and stays as it is.
      if (std::sscanf(pivot.value(), "%lf,%lf", &x, &y) == 2) pivot = Join(X(x), ',', Y(y)).c_str();
      // True would end the walk at this node.
      return false;
    });
    return Around(Content(parts.document_element()));
  }

  Place place;
  Drawings::View view;
  double scaleY, scaleX;
};

}  // namespace

Figure Figure::Read(const std::string& text, const Outline& asker) {
  Figure figure;
  const size_t equals = std::min(text.find('='), text.size());
  const std::vector<std::string> name = Pieces(text.substr(equals), "=|");
  if (!name.empty()) figure.word = name[0];
  if (name.size() > 1) figure.caption = name[1];

  const std::vector<std::string> words = Pieces(text.substr(0, equals), " ");
  // Finds "soccer ball 66 36 19", where words with a letter in front stand between the first word
  // and a number. Tested before the numbers are read, as the message would otherwise complain of
  // "ball" as a number.
  static const std::regex kSpacedName(R"((\S+(?: +[A-Za-z]\S*)+) +-?\d.*)");
  if (std::smatch spaced; std::regex_match(text, spaced, kSpacedName))
    asker.Fail("a figure is \"DRAWING X Y SIZE\", and no drawing's name has spaces, as \"" +
               spaced.str(1) + "\" does");
  if (words.size() < 4) asker.Fail("a figure is \"DRAWING X Y SIZE\"");
  figure.picture = tools::Typed(words[0]);
  figure.x = asker.NumberIn(words[1]);
  figure.y = asker.NumberIn(words[2]);
  figure.size = asker.NumberIn(words[3]);
  for (const std::string& word : std::span(words).subspan(4)) {
    if (word == "flipped") {
      figure.flipped = true;
    } else if (word == "flying") {
      figure.flying = true;
    } else if (word == "joined") {
      figure.joined = true;
    } else {
      asker.Fail("a figure can't be " + word);
    }
  }
  return figure;
}

std::string Painter::Picture(const Sheet& sheet, const std::string& layers) {
  return Join("<svg xmlns='http://www.w3.org/2000/svg' width='", sheet.width, "' height='",
              sheet.height, "' data-scale='", sheet.scale, "'>", layers, "</svg>");
}

std::string Painter::Backdrop(const Sheet& sheet, pugi::xml_node drawing) {
  pugi::xml_document document;
  pugi::xml_node top = document.append_copy(drawing);
  // Removed first, since appending to a node that has them would give it each attribute twice.
  // "slice" enlarges the drawing until it covers both sides: a square one on a sheet of 1880 by
  // 1200 loses 340 units at the top and at the bottom.
  for (const char* name : {"width", "height", "preserveAspectRatio"}) top.remove_attribute(name);
  top.append_attribute("width") = sheet.width;
  top.append_attribute("height") = sheet.height;
  top.append_attribute("preserveAspectRatio") = "xMidYMid slice";
  std::ostringstream text;
  top.print(text);
  return text.str();
}

std::string Painter::Paper(const std::string& color) {
  return Join("<rect width='100%' height='100%' fill='", color, "'/>");
}

std::string Painter::Title(const Sheet& sheet, const std::string& words, double y, double size) {
  // "&" has to come first, or the "&" of each "&lt;" would be escaped again.
  const std::string plain = std::regex_replace(words, std::regex("&"), "&amp;");
  const std::string letters = std::regex_replace(plain, std::regex("<"), "&lt;") + "</text>";
  const auto written = [&](double size) {
    const std::string text = Join(
        "<text x='50%' y='", y, "' text-anchor='middle' font-family='Andika' font-weight='bold'",
        " font-size='", size, "' stroke-linejoin='round' stroke-width='", size / 5, "' ");
    return text + "stroke='#fff'>" + letters + text + "fill='#7455c4'>" + letters;
  };
  // No letter is much wider than high, so all of them lie on this.
  const Sheet strip{(words.size() + 1) * size, y + size, 0.2};
  const svg::Raster::Area ink =
      svg::Raster::OfText(Picture(strip, written(size)), strip.scale).Ink();
  // Both widths are in the strip's pixels. On a sheet 1880 wide 353 are allowed; ink of 500 gives
  // a share of 0.707, and a size of 100 becomes 70. The 1 prevents a division by zero when nothing
  // was drawn.
  const double share = kTitleWidth * sheet.width * strip.scale / std::max(ink.right - ink.left, 1);
  return written(share < 1 ? std::floor(share * size) : size);
}

std::string Painter::Draw(const Sheet& sheet, const Figure& figure, const Outline& asker) const {
  const std::string& name = figure.picture;
  const std::string body = IsLettering(name)
                               ? Frame(sheet, figure, kLetteringView).Around(Lettering(name))
                               : Frame(sheet, figure, drawings_.ViewOf(name, asker))
                                     .Around(Content(drawings_.Shapes(name, asker)));
  return Shadow(sheet, figure) + body;
}

std::string Painter::DrawLines(const Sheet& sheet, const Figure& figure,
                               const Outline& asker) const {
  const std::string& name = figure.picture;
  if (IsLettering(name)) return Frame(sheet, figure, kLetteringView).Around(Lettering(name, true));
  const Drawings::View view = drawings_.ViewOf(name, asker);
  return Frame(sheet, figure, view).Around(ColouringPage(drawings_.Shapes(name, asker), view.unit));
}

std::string Painter::DrawParts(const Sheet& sheet, const Figure& figure, const std::string& suffix,
                               const Outline& asker) const {
  const Place place(sheet, figure);
  std::string body;
  if (IsLettering(figure.picture)) {
    Figure flying = figure;
    flying.flying = true;
    body = Draw(sheet, flying, asker);
  } else {
    body = Frame(sheet, figure, drawings_.ViewOf(figure.picture, asker))
               .AroundParts(drawings_.Shapes(figure.picture, asker), suffix);
  }
  // The shadow lies beside the figure's group, not in it, so moving that group leaves it on the
  // ground. A figure without a shadow still gets the group, though an empty one.
  return Join("<g id='shadow", suffix, "'>", Shadow(sheet, figure), "</g><g id='figure", suffix,
              "' data-pivot='", place.x, ',', place.y, "'>", body, "</g>");
}

std::string Painter::Poses(const Outline& move, const Figure& figure, const std::string& suffix,
                           const Outline& asker) const {
  std::string lines;
  if (!IsLettering(figure.picture))
    lines = drawings_.Life(drawings_.Shapes(figure.picture, asker), figure.picture, suffix);
  for (const Outline& row : move.children) {
    if (!row.key.empty()) continue;
    // The names before the first space share the rest of the row: with the suffix "-b", "arm,leg 0
    // 10" becomes "arm-b 0 10" and "leg-b 0 10". A space behind the comma would end the names
    // there.
    const size_t end = std::min(row.value.find(' '), row.value.size());
    for (const std::string& part : Pieces(row.value.substr(0, end), ","))
      lines += "  " + part + suffix + row.value.substr(end) + "\n";
  }
  return lines;
}

Painter::Puppet Painter::DrawPuppet(const Sheet& sheet, const Figure& figure,
                                    pugi::xml_node shapes) const {
  // A box needn't be square, but Frame wants a square view, so the shorter side is widened equally
  // at both ends: 40 by 60 at (10, 20) becomes 60 by 60 at (0, 20).
  const auto [left, top, width, height] = Drawings::BoxOf(shapes);
  const double size = std::max(width, height);
  const Frame frame(sheet, figure, {left - (size - width) / 2, top - (size - height) / 2, size});
  return {frame.AroundParts(shapes, ""), drawings_.Life(shapes, figure.picture, "")};
}

}  // namespace course
