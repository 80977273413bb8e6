#include "tools/model/Sculpture.h"

#include <nlohmann/json.hpp>

#include "tools/model/Notation.h"

namespace tools {
namespace {

// What is left in the end was misspelt.
std::string Take(std::map<std::string, std::string>& options, const std::string& name,
                 const std::string& otherwise) {
  const auto option = options.extract(name);
  return option ? option.mapped() : otherwise;
}

void Mirror(Clay& shape) {
  for (Clay::Point& point : shape.points) {
    point.position.x *= -1;
    point.normal.x *= -1;
  }
  std::ranges::reverse(shape.corners);
}

}  // namespace

void Sculpture::Read(std::vector<std::string> words) {
  Options options;
  std::erase_if(words, [&](const std::string& word) {
    const size_t sign = word.find('=');
    if (sign == std::string::npos && word != "both" && word != "hidden") return false;
    options[word.substr(0, sign)] = word.substr(sign + 1);
    return true;
  });
  if (words.size() < 2) throw std::runtime_error("the line is too short");

  if (words[0] == "unit") {
    unit = Numbers(words[1]).x;
  } else if (words[0] == "on") {
    figure.clay.joint = figure.Index(words[1]);
  } else if (words[0] == "color") {
    colors_[words[1]] = ColorOf(words.at(2));
  } else if (words[0] == "bone") {
    figure.AddBone(words[1], figure.Index(words.at(2)), Vec3(Numbers(words.at(3))) * unit);
    figure.bones.back().hidden = options.erase("hidden");
  } else {
    const bool hasCenter = words[0] == "ball" || words[0] == "box" || words[0] == "lathe";
    Place(Form(words, options), hasCenter ? Numbers(words.at(2)) : Vec4(0), options);
  }
  if (!options.empty()) throw std::runtime_error("there is no option " + options.begin()->first);
}

Vec3 Sculpture::ColorOf(const std::string& name) const {
  if (name.starts_with('#')) return ToColor(name);
  if (!colors_.contains(name)) throw std::runtime_error("there is no color " + name);
  return colors_.at(name);
}

Clay Sculpture::Form(const std::vector<std::string>& words, Options& options) {
  const std::string& kind = words[0];
  const Vec3 color = ColorOf(words[1]);
  const int detail = std::max(static_cast<int>(Numbers(Take(options, "detail", "16")).x), 3);
  std::vector<Vec4> values;
  for (size_t i = 2; i < words.size(); ++i) values.push_back(Numbers(words[i]));
  if (values.size() < 2) throw std::runtime_error("the line is too short");

  Clay shape;
  shape.joint = figure.clay.joint;
  if (kind == "ball") {
    shape.Ball(Vec3(0), Size(words[3]), color, detail);
  } else if (kind == "box") {
    shape.Box(Size(words[3]), Numbers(Take(options, "round", "0")).x, color);
  } else if (kind == "lathe") {
    shape.Lathe({values.begin() + 1, values.end()}, color, detail);
  } else if (kind == "tube") {
    shape.Tube(values, color, detail * 3 / 4, values.size() > 2 ? 3 : 1);
  } else if (kind == "egg") {
    egg_ = {values[0], values[1], values.at(2).x, values.at(2).y};
    shape.Shell(*egg_, detail, Plain(color));
  } else if (kind == "paint" && egg_) {
    const Vec2 center = Vec2(values[0]) - Vec2(egg_->center);
    const Vec3 reach = values[1];
    const auto arch = [=](float height) {
      return [=](float along) { return center + Vec2(reach.x * along, height * Arch(along)); };
    };
    shape.Patch(*egg_, values[0].z, arch(reach.y), arch(reach.z), Plain(color), detail, detail / 3);
  } else {
    throw std::runtime_error("can't form a " + kind);
  }
  return shape;
}

void Sculpture::Place(Clay shape, Vec3 at, Options& options) {
  const Quat turn(glm::radians(Angles(Take(options, "turn", "0"))));
  const Vec3 stretch = Size(Take(options, "stretch", "1"));
  const Vec3 step = Numbers(Take(options, "step", "0"));
  const Quat spin(glm::radians(Angles(Take(options, "spin", "0"))));
  const bool both = options.erase("both");
  for (Clay::Point& point : shape.points) {
    point.position = (at + turn * (point.position * stretch)) * unit;
    point.normal = turn * glm::normalize(point.normal / stretch);
  }
  for (int left = static_cast<int>(Numbers(Take(options, "times", "1")).x); left > 0; --left) {
    for (int side = 0; side < (both ? 2 : 1); ++side) {
      figure.clay.Append(shape);
      if (both) Mirror(shape);
    }
    for (Clay::Point& point : shape.points) {
      point.position = spin * point.position + step * unit;
      point.normal = spin * point.normal;
    }
  }
}

}  // namespace tools
