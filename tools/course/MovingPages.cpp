#include "tools/course/MovingPages.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <sstream>

#include "tools/skeleton/Poses.h"

namespace course {
namespace {

constexpr double kFigureScale = 0.4, kLeastScale = 0.28;  // less is blurred on a pad
constexpr double kMostPixels = 1.1e6;  // of all the book's figures, for the memory of a phone
constexpr int kAround = 600;  // beyond the page, where a figure may stand in part, and come from
constexpr Sheet kBookmark{420, 480, 0.4};
// How the bones begin of what they stand behind, by which the app's `GalleryFrame` knows them. No
// part of a drawing is called so.
constexpr char kFront[] = "in-front-of-figures";

// While a page is read, its figures act one after the other.
constexpr double kFirstTurn = 0.6;
constexpr double kTurnEvery = 1.6;
constexpr double kLifeSeconds = 2.4;  // about so long, what their parts do begins anew

const Outline& MoveOf(const Author& author, const Outline& owner) {
  const Outline& name = owner.Get("move");
  return author.source.Get("move", name.value, name);
}

bool IsBackdrop(const Outline& row) { return row.key == "backdrop"; }
bool Lives(const Outline& row) { return row.Find("move"); }

// As a still photo does. What stands below it may lie in front.
bool FillsPage(const Outline& row) {
  return row.key.empty() && !Lives(row) && Figure::Read(row.value, row).size >= 200;
}

// The figures that live, and each backdrop below one: grass, or water, that they stand behind.
std::vector<const Outline*> Players(const Outline& page) {
  std::vector<const Outline*> rows;
  for (const Outline& row : page.children)
    if (Lives(row) || (IsBackdrop(row) && !rows.empty())) rows.push_back(&row);
  return rows;
}

Outline WithoutPlayers(const Outline& page) {
  Outline rest = page;
  rest.children.clear();
  const std::vector<const Outline*> players = Players(page);
  for (const Outline& row : page.children)
    if (!std::ranges::count(players, &row)) rest.children.push_back(row);
  return rest;
}

// A backdrop is as large as the page, and is known by its file.
Figure FigureOf(const Author& author, const Outline& row) {
  return IsBackdrop(row) ? Figure{row.File(), 50, 100, 100} : author.FigureOf(row);
}

// One drawing, which may appear on several pages: the book's texture holds it once.
struct Actor {
  Figure figure;  // as on its first page, but as large as it ever gets
  const Outline* row;
};

struct Part {
  size_t actor;
  Figure figure;
  const Outline* row;
};

struct Cast {
  std::vector<Actor> actors;  // from the back to the front
  std::vector<std::vector<Part>> pages;

  void Engage(const Author& author, const Outline& page) {
    std::vector<Part>& parts = pages.emplace_back();
    size_t next = 0;  // whoever stands further in front than the one before
    for (const Outline* row : Players(page)) {
      const Figure figure = FigureOf(author, *row);
      while (next < actors.size() && !IsSame(actors[next].figure, figure)) ++next;
      if (next == actors.size()) actors.push_back({figure, row});
      actors[next].figure.size = std::max(actors[next].figure.size, figure.size);
      parts.push_back({next++, figure, row});
    }
  }

  static bool IsSame(const Figure& one, const Figure& other) {
    return one.picture == other.picture && one.flying == other.flying;
  }
};

// A book with many large figures holds them smaller.
double ScaleFor(const Sheet& sheet, const std::vector<Actor>& actors) {
  double area = 0;
  for (const Actor& actor : actors)
    if (!IsBackdrop(*actor.row)) area += std::pow(sheet.height * actor.figure.size / 100, 2);
  return std::clamp(std::sqrt(kMostPixels / area), kLeastScale, kFigureScale);
}

struct Place {
  Place(const Sheet& sheet, const Figure& figure)
      : x(sheet.width * figure.x / 100), y(sheet.height * figure.y / 100) {}
  std::string Text() const { return std::to_string(x) + "," + std::to_string(y); }

  double x, y;
};

// The keys that bring an actor on, and to his place on that page.
std::string EntranceOf(const Sheet& sheet, const std::string& suffix, const Figure& drawn,
                       const Figure& figure) {
  const Place from(sheet, drawn), to(sheet, figure);
  const double scale = figure.size / drawn.size;
  const double mirrored = figure.flipped == drawn.flipped ? scale : -scale;
  std::ostringstream text;
  text << "  mover" << suffix << " show 0: true\n  mover" << suffix << " move 0: " << to.x - from.x
       << ',' << from.y - to.y << "\n  mover" << suffix << " scale 0: " << mirrored << ',' << scale
       << '\n';
  return text.str();
}

struct Mover {
  std::string entrance;
  std::string name;        // of its move
  std::string partner;     // the move that it begins with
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

// "bear-riding" answers to "bear" and "riding", and to whatever else the course calls it.
std::string NamesOf(const Part& part) {
  std::vector<std::string> names = Pieces(part.figure.picture, "-'");
  for (const std::string& word : Pieces(part.figure.word, " ")) names.push_back(word);
  if (const Outline* called = part.row->Find("called"))
    for (const std::string& name : Pieces(called->value, ", ")) names.push_back(name);
  std::string text;
  for (const std::string& name : names)
    if (!std::isdigit(name.front())) text += (text.empty() ? "" : ",") + Lower(name);
  return text;
}

// Who hops as one on that page, and at which words: the app's `LivelyPage` reads it.
std::string CastOf(const std::vector<Part>& page) {
  std::vector<std::pair<std::string, std::string>> cast;
  for (const Part& part : page) {
    if (IsBackdrop(*part.row)) continue;
    const std::string bone = "figure-" + std::to_string(part.actor + 1);
    if (part.figure.joined && !cast.empty()) {
      cast.back().first += "," + bone;
      cast.back().second += "," + NamesOf(part);
    } else {
      cast.emplace_back(bone, NamesOf(part));
    }
  }
  std::string events;
  for (const auto& [bones, names] : cast)
    events += "  event cast 0 = " + bones + ":" + names + "\n";
  return events;
}

// The loop that a page plays while its line is read: each figure makes its move in its turn, or
// together with the one before it if they share the move or belong together, and its parts are
// never still.
std::string LivingPage(const std::string& name, const std::vector<Mover>& movers) {
  std::vector<double> turns;
  double length = 0;
  for (size_t i = 0; i < movers.size(); ++i) {
    const bool together = i > 0 && movers[i].partner == movers[i - 1].name;
    turns.push_back(i == 0 ? kFirstTurn : turns.back() + (together ? 0 : kTurnEvery));
    length = std::max(length, turns.back() + movers[i].seconds);
  }
  const int lives = std::max(1L, std::lround(length / kLifeSeconds));

  std::string poses = "animation " + name + " " + std::to_string(length) + "\n";
  for (size_t i = 0; const Mover& mover : movers) {
    poses += mover.entrance + PosesAt(mover.life, 0, length / lives, lives) +
             PosesAt(mover.move, turns[i++], mover.seconds, 1);
  }
  return poses;
}

}  // namespace

void PutSceneryBehind(Outline& course) {
  for (Outline& entry : course.children) {
    if (entry.key != "cover" && entry.key != "page" && entry.key != "book") continue;
    std::vector<Outline>& rows = entry.children;
    auto scenery = std::ranges::find(rows, "in", &Outline::key);
    if (scenery == rows.end()) scenery = std::ranges::find_if(rows, IsBackdrop);
    if (scenery != rows.end() && std::any_of(rows.begin(), scenery, Lives) &&
        (scenery->key == "in" || std::none_of(rows.begin(), scenery, FillsPage)))
      std::rotate(rows.begin(), scenery, scenery + 1);
  }
}

void CheckMove(const Author& author, const Outline& move) {
  const Outline& length = move.Get("seconds");
  const double seconds = length.NumberIn(length.value);
  if (seconds <= 0) length.Fail("a move takes some time");
  for (const Outline& row : move.children) {
    row.HasNothingBelow();
    if (row.key == "with") author.source.Get("move", row.value, row);
    if (row.key == "with" || row.key == "seconds") continue;
    if (!row.key.empty()) row.Fail("a move has no \"" + row.key + ":\"");
    std::istringstream words(row.value);
    std::string parts, property, keys;
    std::getline(words >> parts >> property, keys);
    try {
      skeleton::Animation::ReadKeys(keys, property, seconds);
    } catch (const std::exception& error) {
      row.Fail(error.what());
    }
  }
}

Json BookAnimation(Author& author, const Sheet& sheet, const std::vector<const Outline*>& pages) {
  Cast cast;
  for (const Outline* page : pages) cast.Engage(author, *page);
  if (cast.actors.empty()) return {};

  std::string parts, poses;
  for (size_t i = 0; const Actor& actor : cast.actors) {
    const std::string suffix = "-" + std::to_string(++i);
    if (IsBackdrop(*actor.row)) {
      parts += "<g id='" + (kFront + suffix) + "' data-hidden='true' data-whole='true'>" +
               Painter::Backdrop(sheet, author.DrawingOf(*actor.row).document_element()) + "</g>";
      continue;
    }
    const Place feet(sheet, actor.figure);
    parts += "<g id='mover" + suffix + "' data-hidden='true' data-pivot='" + feet.Text() + "'>" +
             author.painter.DrawParts(sheet, actor.figure, suffix, *actor.row) + "</g>";
  }
  for (size_t number = 0; const std::vector<Part>& page : cast.pages) {
    std::vector<Mover> movers;
    std::string keys, fronts;
    double seconds = 0.1;
    for (const Part& part : page) {
      const std::string suffix = "-" + std::to_string(part.actor + 1);
      if (IsBackdrop(*part.row)) {
        fronts += "  " + (kFront + suffix) + " show 0: true\n";
        continue;
      }
      const Outline& move = MoveOf(author, *part.row);
      const Figure& drawn = cast.actors[part.actor].figure;
      const std::string entrance = EntranceOf(sheet, suffix, drawn, part.figure);
      const std::string life = author.painter.Poses({}, drawn, suffix, *part.row);
      const std::string both = author.painter.Poses(move, drawn, suffix, *part.row);
      const Outline* partner = move.Find("with");
      movers.push_back({entrance, move.value, partner ? partner->value : move.value,
                        both.substr(life.size()), life, std::stod(move.Get("seconds").value)});
      keys += entrance + both;
      seconds = std::max(seconds, movers.back().seconds);
    }
    const std::string name = std::to_string(number++);
    const std::string casting = CastOf(page);
    poses += "animation " + name + " " + std::to_string(seconds) + "\n" + keys + fronts + casting;
    if (!movers.empty()) poses += LivingPage(name + "-alive", movers) + fronts + casting;
  }

  std::ostringstream box;
  box << " viewBox='" << -kAround << ' ' << -kAround << ' ' << sheet.width + 2 * kAround << ' '
      << sheet.height + 2 * kAround << '\'';
  std::string svg =
      Painter::Picture({sheet.width, sheet.height, ScaleFor(sheet, cast.actors)}, parts);
  svg.insert(svg.find(' '), box.str());
  const std::string skeleton = author.workshop.Skeleton("book", svg, poses, *pages[0]);
  Json spine{{"texture", skeleton + ".png"},
             {"rigging", skeleton + ".atlas"},
             {"animation", skeleton + ".json"}};
  std::vector<const Outline*> backgrounds(pages.begin() + 1, pages.end());
  if (!cast.pages[0].empty()) backgrounds.push_back(pages[0]);
  for (const Outline* page : backgrounds) {
    const std::string scene = author.Scene(sheet, WithoutPlayers(*page));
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
