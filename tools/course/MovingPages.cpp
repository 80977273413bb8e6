#include "tools/course/MovingPages.h"

#include <algorithm>
#include <cmath>
#include <sstream>

namespace course {
namespace {

constexpr double kFigureScale = 0.55;
constexpr Sheet kBookmark{420, 480, 0.4};

// While a page is read, its figures act one after the other.
constexpr double kFirstTurn = 0.6;
constexpr double kTurnEvery = 1.6;
constexpr double kLifeSeconds = 2.4;  // about so long, what their parts do begins anew

const Outline& MoveOf(const Author& author, const Outline& owner) {
  const Outline& name = owner.Get("move");
  return author.source.Get("move", name.value, name);
}

Outline WithoutMovers(Outline page) {
  std::erase_if(page.children, [](const Outline& row) { return row.Find("move"); });
  return page;
}

struct Mover {
  std::string suffix;
  std::string name;        // of its move
  std::string move, life;  // the key poses of the one, and of what its parts do by themselves
  double seconds;
};

// Keys such as "0; 4; 0" or "0: 0; 1.5: 4; 2: 0", so often from `start` on. They fill `seconds`
// each time.
std::string KeysAt(const std::string& keys, double start, double seconds, int times) {
  const std::vector<std::string> items = Pieces(keys, ";");
  std::ostringstream text;
  std::string last;
  for (int turn = 0; turn < times; ++turn) {
    for (size_t i = 0; i < items.size(); ++i) {
      const size_t colon = items[i].find(':');
      const bool isTimed = colon != std::string::npos;
      const double at =
          isTimed ? std::stod(items[i]) : seconds * i / std::max(items.size() - 1.0, 1.0);
      const std::string value = Pieces(isTimed ? items[i].substr(colon + 1) : items[i], "").at(0);
      if (turn == 0 && i == 0 && start > 0) text << "0: " << value << "; ";
      // What has turned round is back at its first key at once.
      if (turn > 0 && i == 0 && value != last)
        text << start + turn * seconds << ": " << value << " hold; ";
      if (turn == 0 || i > 0) text << start + turn * seconds + at << ": " << value << "; ";
      last = value;
    }
  }
  return text.str();
}

std::string PosesAt(const std::string& poses, double start, double seconds, int times) {
  std::istringstream lines(poses);
  std::ostringstream text;
  for (std::string part, property, keys; lines >> part >> property;) {
    std::getline(lines, keys);
    text << "  " << part << ' ' << property << ' ' << KeysAt(keys, start, seconds, times) << '\n';
  }
  return text.str();
}

// The loop that a page plays while its line is read: each figure makes its move in its turn, or
// together with the one before it if they share the move, and its parts are never still.
std::string LivingPage(const std::string& name, const std::vector<Mover>& movers) {
  std::vector<double> turns;
  double length = 0;
  for (size_t i = 0; i < movers.size(); ++i) {
    const bool together = i > 0 && movers[i].name == movers[i - 1].name;
    turns.push_back(i == 0 ? kFirstTurn : turns.back() + (together ? 0 : kTurnEvery));
    length = std::max(length, turns.back() + movers[i].seconds);
  }
  const int lives = std::max(1L, std::lround(length / kLifeSeconds));

  std::string poses = "animation " + name + " " + std::to_string(length) + "\n";
  for (size_t i = 0; const Mover& mover : movers) {
    poses += "  mover" + mover.suffix + " show 0: true\n" +
             PosesAt(mover.life, 0, length / lives, lives) +
             PosesAt(mover.move, turns[i++], mover.seconds, 1);
  }
  return poses;
}

}  // namespace

Json BookAnimation(Author& author, const Sheet& sheet, const std::vector<const Outline*>& pages) {
  std::string parts, poses;
  int figures = 0;
  for (size_t number = 0; const Outline* page : pages) {
    std::vector<Mover> movers;
    std::string keys;
    double seconds = 0.1;
    for (const Outline& row : page->children) {
      if (!row.Find("move")) continue;
      const Outline& move = MoveOf(author, row);
      const std::string suffix = "-" + std::to_string(++figures);
      const Figure figure = author.FigureOf(row);
      parts += "<g id='mover" + suffix + "' data-hidden='true'>" +
               author.painter.DrawParts(sheet, figure, suffix, row) + "</g>";
      const std::string life = author.painter.Poses({}, figure, suffix, row);
      const std::string both = author.painter.Poses(move, figure, suffix, row);
      movers.push_back({suffix, move.value, both.substr(0, both.size() - life.size()), life,
                        std::stod(move.Get("seconds").value)});
      keys += "  mover" + suffix + " show 0: true\n" + both;
      seconds = std::max(seconds, movers.back().seconds);
    }
    const std::string name = std::to_string(number++);
    poses += "animation " + name + " " + std::to_string(seconds) + "\n" + keys;
    if (!movers.empty()) poses += LivingPage(name + "-alive", movers);
  }
  if (figures == 0) return {};

  const std::string skeleton = author.workshop.Skeleton(
      "book", Painter::Picture({sheet.width, sheet.height, kFigureScale}, parts), poses, *pages[0]);
  Json spine{{"texture", skeleton + ".png"},
             {"rigging", skeleton + ".atlas"},
             {"animation", skeleton + ".json"}};
  const bool coverLives = std::ranges::any_of(
      pages[0]->children, [](const Outline& row) { return row.Find("move") != nullptr; });
  std::vector<const Outline*> backgrounds(pages.begin() + 1, pages.end());
  if (coverLives) backgrounds.push_back(pages[0]);
  for (const Outline* page : backgrounds) {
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
