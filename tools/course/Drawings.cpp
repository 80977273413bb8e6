#include "tools/course/Drawings.h"

#include <sstream>

#include "tools/course/Names.h"
#include "tools/course/Outline.h"

namespace course {
namespace {

namespace fs = std::filesystem;

constexpr double kSize = 512;     // of every drawing
constexpr double kCloseUp = 372;  // what of it a close-up shows, around the eyes
constexpr double kEyesInCloseUp = 0.47;
constexpr std::string_view kFace = "-face";

bool Fits(const std::string& pattern, const std::string& name) {
  return pattern.ends_with('*') ? name.starts_with(pattern.substr(0, pattern.size() - 1))
                                : name == pattern;
}

pugi::xml_node PartNamed(pugi::xml_node drawing, const char* name) {
  return drawing.find_node(
      [&](pugi::xml_node node) { return std::string_view(node.attribute("id").value()) == name; });
}

}  // namespace

Drawings::Drawings(const fs::path& folder, std::vector<fs::path>& sources) {
  for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
    const fs::path& file = entry.path();
    if (file.extension() != ".svg") continue;
    if (!drawings_[file.stem()].load_file(file.c_str()))
      throw std::runtime_error(file.string() + " is no drawing");
    sources.push_back(file);
  }

  // "PART PROPERTY KEYS", or "DRAWING/PART PROPERTY KEYS".
  const fs::path& life = sources.emplace_back(folder / "Life.txt");
  std::istringstream lines(ReadText(life));
  for (std::string line; std::getline(lines, line);) {
    std::istringstream words(line.substr(0, line.find('#')));
    Habit habit{.drawing = "*"};
    if (!(words >> habit.part)) continue;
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
    return found->second.document_element();
  if (name.ends_with(kFace)) return Shapes(name.substr(0, name.size() - kFace.size()), asker);

  if (name.find('.') != name.npos)
    asker.Fail(name + " is no drawing's name: pictures can't hold photos or other files");
  asker.Fail("no drawing is named " + name + Nearest(name, drawings_));
}

Drawings::View Drawings::ViewOf(const std::string& name, const Outline& asker) const {
  const pugi::xml_node shapes = Shapes(name, asker);
  if (drawings_.contains(name)) return {0, 0, kSize};

  double x = 0, y = 0, count = 0;
  for (const pugi::xml_node eye : PartNamed(shapes, "eyes").children("circle")) {
    x += eye.attribute("cx").as_double();
    y += eye.attribute("cy").as_double();
    ++count;
  }
  if (count == 0) asker.Fail(name + " has no eyes");
  return {x / count - kCloseUp / 2, y / count - kCloseUp * kEyesInCloseUp, kCloseUp};
}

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
