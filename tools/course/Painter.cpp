#include "tools/course/Painter.h"

#include <nlohmann/json.hpp>
#include <pugixml.hpp>
#include <regex>
#include <sstream>

#include "tools/course/Outline.h"

namespace course {
namespace {

// An emoji is drawn in a square of 32 units and leaves two of them free on every side.
constexpr double kEmojiSize = 32;
constexpr double kEmojiFeet = 30;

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

std::string Shadow(const Sheet& sheet, const Figure& figure) {
  if (figure.flying) return {};
  const Place place(sheet, figure);
  return Join("<ellipse cx='", place.x, "' cy='", place.y, "' rx='", place.size * 0.4, "' ry='",
              place.size * 0.05, "' fill='#1d3442' opacity='0.14'/>");
}

// One or two letters in quotes, drawn like an emoji; nothing for any other name.
std::string Lettering(const std::string& name) {
  if (!std::regex_match(name, std::regex("'[A-Za-z]{1,2}'"))) return {};
  constexpr const char* kColors[] = {"#ff6b7d", "#0accce", "#9c7ce0", "#ff9f43", "#35c46a"};
  const std::string letters = name.substr(1, name.size() - 2);
  const char* color = kColors[(Lower(letters).front() - 'a') % std::size(kColors)];
  const std::string text = Join("<text x='16' y='26' text-anchor='middle' font-family='Andika'",
                                " font-weight='bold' font-size='", letters.size() == 1 ? 32 : 26);
  return Join(text, "' stroke='#fff' stroke-width='2.4' stroke-linejoin='round'>", letters,
              "</text>", text, "' fill='", color, "'>", letters, "</text>");
}

}  // namespace

Figure Figure::Read(const std::string& text, const Outline& asker) {
  Figure figure;
  const size_t equals = std::min(text.find('='), text.size());
  const std::vector<std::string> name = Pieces(text.substr(equals), "=|");
  if (!name.empty()) figure.word = name[0];
  if (name.size() > 1) figure.caption = name[1];

  std::istringstream words(text.substr(0, equals));
  if (!(words >> figure.emoji >> figure.x >> figure.y >> figure.size)) {
    asker.Fail("a figure is \"EMOJI X Y SIZE\"");
  }
  for (std::string word; words >> word;) {
    if (word != "flipped" && word != "flying") asker.Fail("a figure can't be " + word);
    (word == "flipped" ? figure.flipped : figure.flying) = true;
  }
  return figure;
}

Painter::Painter(const std::filesystem::path& emojiSet) {
  const auto set = nlohmann::json::parse(ReadText(emojiSet));
  for (const auto& icon : set.at("icons").items()) emoji_[icon.key()] = icon.value().at("body");
}

std::string Painter::Picture(const Sheet& sheet, const std::string& layers) {
  return Join("<svg xmlns='http://www.w3.org/2000/svg' width='", sheet.width, "' height='",
              sheet.height, "' data-scale='", sheet.scale, "'>", layers, "</svg>");
}

std::string Painter::Backdrop(const Sheet& sheet, const std::string& svg, const Outline& asker) {
  pugi::xml_document document;
  document.load_string(svg.c_str());
  pugi::xml_node top = document.child("svg");
  if (!top.attribute("viewBox")) asker.Fail("a backdrop is an SVG file with a viewBox");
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

std::string Painter::Body(const Sheet& sheet, const Figure& figure, const Outline& asker) const {
  const auto emoji = emoji_.find(figure.emoji);
  const std::string drawing = emoji != emoji_.end() ? emoji->second : Lettering(figure.emoji);
  if (drawing.empty()) asker.Fail("no emoji is named " + figure.emoji);
  const Place place(sheet, figure);
  const double scale = place.size / kEmojiSize;
  return Join("<g transform='translate(", place.x, ' ', place.y, ") scale(",
              figure.flipped ? -scale : scale, ' ', scale, ") translate(", -kEmojiSize / 2, ' ',
              -kEmojiFeet, ")'>", drawing, "</g>");
}

std::string Painter::Draw(const Sheet& sheet, const Figure& figure, const Outline& asker) const {
  return Shadow(sheet, figure) + Body(sheet, figure, asker);
}

std::string Painter::DrawLines(const Sheet& sheet, const Figure& figure,
                               const Outline& asker) const {
  return Join("<style>.lines * {fill: #fff; stroke: #545f6c; stroke-width: 0.3;",
              " stroke-linejoin: round}</style><g class='lines'>", Body(sheet, figure, asker),
              "</g>");
}

std::string Painter::DrawParts(const Sheet& sheet, const Figure& figure,
                               const Outline& asker) const {
  const Place place(sheet, figure);
  return Join("<g id='shadow'>", Shadow(sheet, figure), "</g><g id='figure' data-pivot='", place.x,
              ',', place.y, "'>", Body(sheet, figure, asker), "</g>");
}

}  // namespace course
