#include "tools/course/MovingPages.h"

#include <algorithm>

namespace course {
namespace {

constexpr double kFigureScale = 0.55;
constexpr Sheet kBookmark{420, 480, 0.4};

const Outline& MoveOf(const Author& author, const Outline& owner) {
  const Outline& name = owner.Get("move");
  return author.source.Get("move", name.value, name);
}

Outline WithoutMovers(Outline page) {
  std::erase_if(page.children, [](const Outline& row) { return row.Find("move"); });
  return page;
}

}  // namespace

Json BookAnimation(Author& author, const Sheet& sheet, const std::vector<const Outline*>& pages) {
  std::string parts, poses;
  int figures = 0;
  for (size_t number = 1; const Outline* page : pages) {
    std::string keys;
    double seconds = 0.1;
    for (const Outline& row : page->children) {
      if (!row.Find("move")) continue;
      const Outline& move = MoveOf(author, row);
      const std::string suffix = "-" + std::to_string(++figures);
      const Figure figure = author.FigureOf(row);
      parts += "<g id='mover" + suffix + "' data-hidden='true'>" +
               author.painter.DrawParts(sheet, figure, suffix, row) + "</g>";
      keys +=
          "  mover" + suffix + " show 0: true\n" + author.painter.Poses(move, figure, suffix, row);
      seconds = std::max(seconds, std::stod(move.Get("seconds").value));
    }
    poses += "animation " + std::to_string(number++) + " " + std::to_string(seconds) + "\n" + keys;
  }
  if (figures == 0) return {};

  const std::string skeleton = author.workshop.Skeleton(
      "book", Painter::Picture({sheet.width, sheet.height, kFigureScale}, parts), poses, *pages[0]);
  Json spine{{"texture", skeleton + ".png"},
             {"rigging", skeleton + ".atlas"},
             {"animation", skeleton + ".json"}};
  for (const Outline* page : pages) {
    const std::string scene = author.Scene(sheet, WithoutMovers(*page));
    spine["backgrounds"].push_back(author.Picture("background", sheet, scene, *page));
  }
  return spine;
}

Json Bookmark(Author& author, const Outline& entry, size_t pages) {
  const Outline& move = MoveOf(author, entry);
  const Figure figure{entry.value, 55, 92, 70, true};
  std::string poses = "animation p1 " + move.Get("seconds").value + "\n" +
                      author.painter.Poses(move, figure, "", entry);
  for (size_t page = 2; page < pages; ++page)
    poses += "animation p" + std::to_string(page) + " like p1\n";

  // Modules put its origin on the picture's lower left corner.
  std::string svg =
      Painter::Picture(kBookmark, author.painter.DrawParts(kBookmark, figure, "", entry));
  svg.insert(svg.find(' '), " data-pivot='0," + std::to_string(kBookmark.height) + "'");
  const std::string skeleton = author.workshop.Skeleton("bookmark", svg, poses, entry);
  return {{"json", skeleton + ".json"}, {"atlas", skeleton + ".atlas"}, {"png", skeleton + ".png"}};
}

}  // namespace course
