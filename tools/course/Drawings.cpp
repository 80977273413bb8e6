/*
 * Loads a folder of SVG drawings and tells for each name which shapes to draw and which square of
 * them to show. The constructor reads the drawings, works out their squares and then parses
 * Life.txt into habits. Shapes and ViewOf answer by name, where an ending "-face" means a close-up
 * of the drawing without that ending, and Life writes out the habits for the parts that a drawing
 * has. Names of other files are kept so that a request for one can be answered with a helpful
 * message.
 */
#include "tools/course/Drawings.h"

#include <algorithm>
#include <cstring>
#include <sstream>

#include "tools/course/Names.h"
#include "tools/course/Outline.h"
#include "tools/course/Photo.h"
#include "tools/svg/Plain.h"
#include "tools/svg/Raster.h"

namespace course {
namespace {

namespace fs = std::filesystem;

constexpr double kSize = 512;  // of our drawings
constexpr double kFeet = 480;  // where they stand in it, and how far they reach
constexpr double kMostHeight = 448, kMostWidth = 464;
constexpr double kCloseUp = 372;  // what of it a close-up shows, around the eyes
constexpr double kEyesInCloseUp = 0.47;
constexpr std::string_view kFace = "-face";

// A star at the end stands for any rest, even none: "leg*" fits "leg" and "legs-near", and "*"
// alone fits everything.
bool Fits(const std::string& pattern, const std::string& name) {
  return pattern.ends_with('*') ? name.starts_with(pattern.substr(0, pattern.size() - 1))
                                : name == pattern;
}

pugi::xml_node PartNamed(pugi::xml_node drawing, const char* name) {
  return drawing.find_node(
      [&](pugi::xml_node node) { return std::string_view(node.attribute("id").value()) == name; });
}

// What others drew stands where our drawings stand, whatever page it lies on.
Drawings::View SquareOf(pugi::xml_node drawing, const fs::path& file) {
  const auto [left, top, width, height] = Drawings::BoxOf(drawing);
  // A drawing on a page of our own size is taken as it stands, whatever margins it has, and needs
  // no rendering.
  if (left == 0 && top == 0 && width == kSize && height == kSize) return {0, 0, kSize};

  pugi::xml_document page;
  pugi::xml_node copy = page.append_copy(drawing);
  // The longer side is rendered at 512 pixels, on a copy so that the drawing keeps its own width
  // and height. Dividing by the scale later turns pixels back into units of the drawing.
  const double scale = kSize / std::max(width, height);
  for (const auto& [name, side] : {std::pair("width", width), std::pair("height", height)}) {
    copy.remove_attribute(name);
    copy.append_attribute(name) = side * scale;
  }
  std::ostringstream text;
  copy.print(text, "", pugi::format_raw);
  const svg::Raster::Area ink = svg::Raster::OfText(text.str(), 1).Ink();
  if (ink.right <= ink.left) throw std::runtime_error(file.string() + ": nothing lies on its page");
  // The tighter of the two limits decides. On a page of 1024 x 1024, scale 0.5, ink 232 pixels
  // wide and 224 high gives 0.5 for both, and so a unit of 1.
  const double unit =
      std::max((ink.right - ink.left) / kMostWidth, (ink.bottom - ink.top) / kMostHeight) / scale;
  // Centres the ink and puts its lower edge at the feet. If that ink reaches from 100 to 332
  // across and down to 324, the square begins at 432 - 256 = 176 and 648 - 480 = 168.
  return {left + (ink.left + ink.right) / 2.0 / scale - unit * kSize / 2,
          top + ink.bottom / scale - unit * kFeet, unit * kSize, unit};
}

// Programs also write "image/jpg", or call a PNG a JPEG, and what is misnamed isn't shown.
void NameKind(pugi::xml_attribute picture) {
  constexpr std::string_view kBegin = ";base64,";
  const std::string address = picture.value();
  const size_t data = address.find(kBegin);
  if (data == address.npos) return;
  // The first characters of the encoded data tell the true kind, whatever the name says. Only the
  // part before ";base64," is replaced; data of another kind keeps its name.
  for (const auto& [start, kind] : {std::pair("/9j/", "jpeg"), {"iVBORw0KGgo", "png"}})
    if (address.compare(data + kBegin.size(), std::strlen(start), start) == 0)
      picture = ("data:image/" + (kind + address.substr(data))).c_str();
}

// Whether a picture inside a drawing can be shown: others leave no trace.
bool IsSeen(pugi::xml_node image) {
  pugi::xml_document page;
  // The picture is rendered alone on an empty page, so any ink there must come from it.
  pugi::xml_node top = page.append_child("svg");
  for (const auto& [name, value] :
       {std::pair("xmlns", "http://www.w3.org/2000/svg"), {"width", "64"}, {"height", "64"}})
    top.append_attribute(name) = value;
  pugi::xml_node alone = top.append_child("image");
  for (const auto& [name, value] :
       {std::pair("href", image.attribute("href").value()), {"width", "64"}, {"height", "64"}})
    alone.append_attribute(name) = value;
  std::ostringstream text;
  page.print(text, "", pugi::format_raw);
  const svg::Raster::Area ink = svg::Raster::OfText(text.str(), 1).Ink();
  return ink.left < ink.right;
}

}  // namespace

Drawings::Box Drawings::BoxOf(pugi::xml_node drawing) {
  std::istringstream numbers(drawing.attribute("viewBox").value());
  // Starting from zeros, a drawing without a viewBox gives an empty box, which SquareOf doesn't
  // take for one of our own pages.
  Box box{};
  numbers >> box.left >> box.top >> box.width >> box.height;
  return box;
}

bool Drawings::IsDrawing(const fs::path& file) { return Lower(file.extension()) == ".svg"; }

void Drawings::Refuse(const fs::path& file, const Outline& asker) {
  asker.Fail(file.filename().string() + " can't be used here, only SVG files: save it from a " +
             "drawing program as " + fs::path(file).replace_extension(".svg").string());
}

pugi::xml_document Drawings::Read(const fs::path& file) {
  try {
    pugi::xml_document drawing = svg::Plain(ReadText(file), file.stem());
    // The search serves as a walk: its function always returns false, so it visits every node. The
    // order inside matters, because the kind has to be put right before the test whether the photo
    // shows.
    drawing.find_node([](pugi::xml_node node) {
      if (node.name() != std::string_view("image")) return false;
      FitPhoto(node);
      NameKind(node.attribute("href"));
      if (!IsSeen(node))
        throw std::runtime_error("the photo in it can't be read; save that as PNG or JPEG first");
      return false;
    });
    return drawing;
  } catch (const std::exception& error) {
    // Puts the file's path before the message, for faults in the SVG and in its photos alike.
    throw std::runtime_error(file.string() + ": " + error.what());
  }
}

Drawings::Drawings(const fs::path& folder, std::vector<fs::path>& sources) : folder_(folder) {
  for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
    const fs::path& file = entry.path();
    if (IsDrawing(file)) {
      pugi::xml_document document = Read(sources.emplace_back(file));
      // The square has to be found first, as the next line moves the document away.
      const View square = SquareOf(document.document_element(), file);
      drawings_[file.stem()] = {std::move(document), square};
    } else if (file.extension() != ".txt" && file.extension() != ".md") {
      others_[file.stem()] = file.filename();
    }
  }

  // "PART PROPERTY KEYS", or "DRAWING/PART PROPERTY KEYS".
  const fs::path& life = sources.emplace_back(folder / "Life.txt");
  std::istringstream lines(ReadText(life));
  for (std::string line; std::getline(lines, line);) {
    // Everything from "#" on is dropped, and a line with nothing before it is skipped.
    std::istringstream words(line.substr(0, line.find('#')));
    Habit habit{.drawing = "*"};
    if (!(words >> habit.part)) continue;
    // The rest of the line keeps its leading space, which Life relies on to part the name from the
    // keys. "cat/tail turn 5" gives the drawing "cat", the part "tail" and the keys " turn 5".
    std::getline(words, habit.keys);
    if (const size_t slash = habit.part.find('/'); slash != std::string::npos) {
      habit.drawing = habit.part.substr(0, slash);
      habit.part.erase(0, slash + 1);
    }
    habits_.push_back(std::move(habit));
  }
}

pugi::xml_node Drawings::Shapes(const std::string& name, const Outline& asker) const {
  if (const auto found = drawings_.find(name); found != drawings_.end())
    return found->second.document.document_element();
  // Tried only after the exact name, so a file cat-face.svg goes before the close-up of cat.
  if (name.ends_with(kFace)) return Shapes(name.substr(0, name.size() - kFace.size()), asker);

  // From here on the name is unknown, and the rest picks the most useful message: drop the ending
  // ".svg", save another kind of file as SVG, or try a name that is close.
  const auto other = others_.find(name);
  const std::string file = other == others_.end() ? name : other->second;
  if (IsDrawing(file))
    asker.Fail("write " + fs::path(file).stem().string() + ", without the ending of " + file);
  if (file.find('.') != file.npos) Refuse(folder_ / file, asker);
  asker.Fail("no drawing is named " + name + Nearest(name, drawings_));
}

Drawings::View Drawings::ViewOf(const std::string& name, const Outline& asker) const {
  // Comes first so that an unknown name fails here. A name that passes but has no drawing of its
  // own must end in "-face", which the shortening below depends on.
  const pugi::xml_node shapes = Shapes(name, asker);
  if (const auto found = drawings_.find(name); found != drawings_.end())
    return found->second.square;

  double x = 0, y = 0, count = 0;
  for (const pugi::xml_node eye : PartNamed(shapes, "eyes").children("circle")) {
    x += eye.attribute("cx").as_double();
    y += eye.attribute("cy").as_double();
    ++count;
  }
  if (count == 0)
    asker.Fail("there is no " + name + ": its drawing has no group \"eyes\" with circles in it");
  // The close-up keeps the unit of the whole drawing and only shows less of it. With eyes at 220
  // and 292 across, both 150 down, and a unit of 1, the square is 372 wide and begins at 256 - 186
  // = 70 and 150 - 174.84 = -24.84.
  const double unit = ViewOf(name.substr(0, name.size() - kFace.size()), asker).unit;
  const double size = kCloseUp * unit;
  return {x / count - size / 2, y / count - size * kEyesInCloseUp, size, unit};
}

// Lines follow the order of the habits, and within one habit the order of the parts in the
// drawing. A part that fits several habits gets a line from each. The suffix goes straight after
// the part's name.
std::string Drawings::Life(pugi::xml_node shapes, const std::string& name,
                           const std::string& suffix) const {
  std::string lines;
  for (const Habit& habit : habits_) {
    if (!Fits(habit.drawing, name)) continue;
    shapes.find_node([&](pugi::xml_node node) {
      const std::string part = node.attribute("id").value();
      if (!part.empty() && Fits(habit.part, part))
        lines += "  " + part + suffix + habit.keys + "\n";
      return false;
    });
  }
  return lines;
}

}  // namespace course
