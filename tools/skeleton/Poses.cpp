#include "tools/skeleton/Poses.h"

#include <algorithm>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace skeleton {
namespace {

namespace fs = std::filesystem;

const std::map<std::string, glm::dvec4> kEasings{
    {"linear", {0.33, 0.33, 0.67, 0.67}}, {"hold", {0, 0, 1, 1}},
    {"inSine", {0.12, 0, 0.39, 0}},       {"outSine", {0.61, 1, 0.88, 1}},
    {"inQuad", {0.11, 0, 0.5, 0}},        {"outQuad", {0.5, 1, 0.89, 1}},
    {"inBack", {0.36, 0, 0.66, -0.56}},   {"outBack", {0.34, 1.56, 0.64, 1}},
    {"inOutSine", {0.37, 0, 0.63, 1}},
};
const std::map<std::string, size_t> kValueCounts{
    {"move", 2}, {"rotate", 1}, {"scale", 2}, {"shear", 2}, {"alpha", 1}, {"color", 3}, {"show", 1},
};

std::vector<std::string> Split(const std::string& text, char separator) {
  std::vector<std::string> items;
  std::istringstream stream(text);
  for (std::string item; std::getline(stream >> std::ws, item, separator);) {
    items.push_back(item.erase(item.find_last_not_of(" \t\r") + 1));
  }
  return items;
}

double Number(const std::string& text) {
  std::istringstream stream(text);
  double number = 0;
  if (!(stream >> number) || !stream.eof())
    throw std::runtime_error('"' + text + "\" is no number");
  return number;
}

std::vector<double> ReadValues(const std::string& text, const std::string& property) {
  if (property == "show" && (text == "true" || text == "false")) return {double(text == "true")};
  if (property == "color" && text.size() == 6 &&
      text.find_first_not_of("0123456789abcdefABCDEF") == text.npos) {
    const unsigned long rgb = std::stoul(text, nullptr, 16);
    return {(rgb >> 16) / 255.0, (rgb >> 8 & 255) / 255.0, (rgb & 255) / 255.0};
  }
  std::vector<double> values;
  for (const std::string& item : Split(text, ',')) values.push_back(Number(item));
  if (property == "scale" && values.size() == 1) values.push_back(values[0]);
  if (values.size() != kValueCounts.at(property)) {
    throw std::runtime_error('"' + text + "\" is no value for " + property);
  }
  return values;
}

// A curve leads from 0 to 1 by way of the handles: its height where it is so far along.
double HeightOf(const glm::dvec4& handles, double along) {
  const auto curve = [](double first, double second, double at) {
    return at * (3 * (1 - at) * ((1 - at) * first + at * second) + at * at);
  };
  double low = 0, high = 1;
  for (int step = 0; step < 12; ++step) {
    const double middle = (low + high) / 2;
    (curve(handles.x, handles.z, middle) < along ? low : high) = middle;
  }
  return curve(handles.y, handles.w, low);
}

struct Reader {
  Poses poses;
  fs::path art;
  double artScale = 1;

  void ReadFile(const fs::path& file) {
    std::ifstream stream(file);
    if (!stream) throw std::runtime_error("can't read " + file.string());
    if (std::ranges::count(poses.sources, fs::canonical(file))) return;
    poses.sources.push_back(fs::canonical(file));
    int number = 1;
    for (std::string line; std::getline(stream, line); ++number) {
      try {
        line.erase(std::min(line.find('#'), line.size()));
        line.erase(line.find_last_not_of(" \t\r") + 1);
        ReadLine(line, file.parent_path());
      } catch (const std::exception& error) {
        throw std::runtime_error(file.string() + ":" + std::to_string(number) + ": " +
                                 error.what());
      }
    }
  }

  void ReadLine(const std::string& line, const fs::path& folder) {
    std::istringstream words(line);
    std::string first, second, rest;
    if (!(words >> first >> second) && first.empty()) return;
    std::getline(words, rest);
    if (first == "art") {
      art = folder / second;
      if (!rest.empty()) artScale = Number(rest);
    } else if (first == "like") {
      poses.like = second;
      art = folder / (second + ".svg");
      ReadFile(folder / (second + ".poses"));
      for (Animation& animation : poses.animations) animation.isModel = true;
    } else if (first == "include") {
      ReadFile(folder / second);
    } else if (first == "animation") {
      BeginAnimation(second, Split(rest, ' '));
    } else if (poses.animations.empty()) {
      throw std::runtime_error("keys belong to an animation");
    } else if (Animation& animation = poses.animations.back(); first == "event") {
      const size_t equals = std::min(rest.find(" = "), rest.size());
      const std::string text = rest.substr(std::min(equals + 3, rest.size()));
      for (const std::string& time : Split(rest.substr(0, equals), ';'))
        animation.events.emplace(Number(time) / animation.length, Animation::Event{second, text});
    } else {
      animation.AddKeys(TheDrawing(), first, second, rest);
    }
  }

  void BeginAnimation(const std::string& name, std::vector<std::string> words) {
    Animation animation;
    if (words.size() >= 2 && words.end()[-2] == "like") {
      const auto model = std::ranges::find(poses.animations, words.back(), &Animation::name);
      if (model == poses.animations.end())
        throw std::runtime_error("no animation is " + words.back());
      animation = *model;
      animation.isModel = false;
      words.resize(words.size() - 2);
    }
    animation.name = name;
    if (words.size() == 1) animation.length = Number(words[0]);
    if (words.size() > 1 || animation.length <= 0) {
      throw std::runtime_error("write: animation NAME [SECONDS] [like OTHER]");
    }
    std::erase_if(poses.animations, [&](const Animation& old) { return old.name == name; });
    poses.animations.push_back(std::move(animation));
  }

  const Drawing& TheDrawing() {
    if (!poses.drawing) poses.drawing = Drawing::Read(poses.sources.emplace_back(art), artScale);
    return *poses.drawing;
  }
};

}  // namespace

std::vector<double> Animation::Line::At(double share) const {
  const auto next = std::ranges::upper_bound(keys, share, {}, &Key::share);
  if (next == keys.begin()) return next->values;
  const Key& last = next[-1];
  if (next == keys.end() || next->holds || property == "show") return last.values;
  const double way = HeightOf(next->handles, (share - last.share) / (next->share - last.share));
  std::vector<double> values = last.values;
  for (size_t i = 0; i < values.size(); ++i) values[i] += (next->values[i] - values[i]) * way;
  return values;
}

std::vector<Animation::Key> Animation::ReadKeys(const std::string& text,
                                                const std::string& property, double length) {
  if (!kValueCounts.contains(property))
    throw std::runtime_error('"' + property + "\" is no property");
  std::vector<Key> keys;
  const std::vector<std::string> items = Split(text, ';');
  for (const std::string& item : items) {
    const std::vector<std::string> halves = Split(item, ':');
    if (halves.empty()) throw std::runtime_error("a key is empty");
    const double share = halves.size() > 1 ? Number(halves[0]) / length
                                           : keys.size() / std::max(items.size() - 1.0, 1.0);
    if (share > 1 + 1e-9 || (!keys.empty() && share < keys.back().share)) {
      throw std::runtime_error("the key \"" + item + "\" is out of order or beyond the end");
    }
    std::string value = halves.back(), easing = "inOutSine";
    if (const size_t space = value.rfind(' '); kEasings.contains(value.substr(space + 1))) {
      easing = value.substr(space + 1);
      value = value.substr(0, space);
    }
    keys.push_back({share, ReadValues(value, property), kEasings.at(easing), easing == "hold"});
  }
  if (keys.empty()) throw std::runtime_error("there are no keys");
  return keys;
}

void Animation::AddKeys(const Drawing& drawing, const std::string& parts,
                        const std::string& property, const std::string& keys) {
  for (const std::string& part : Split(parts, ','))
    lines.push_back({drawing.PartNamed(part), property, ReadKeys(keys, property, length)});
}

Poses Poses::Read(const fs::path& file) {
  Reader reader{.art = fs::path(file).replace_extension(".svg")};
  reader.ReadFile(file);
  reader.TheDrawing();
  std::erase_if(reader.poses.animations, &Animation::isModel);
  return std::move(reader.poses);
}

}  // namespace skeleton
