#include "tools/skeleton/Files.h"

#include <algorithm>
#include <cstdio>
#include <nlohmann/json.hpp>
#include <sstream>
#include <tuple>

#define STB_RECT_PACK_IMPLEMENTATION
#include <stb/stb_rect_pack.h>

namespace skeleton {
namespace {

using Json = nlohmann::ordered_json;

constexpr int kGap = 4;  // so that a shrunken picture does not pick up its neighbours

double Rounded(double number) { return std::round(number * 1e4) / 1e4; }

Json Number(double number) {
  const double rounded = Rounded(number);
  return rounded == std::trunc(rounded) ? Json(static_cast<int64_t>(rounded)) : Json(rounded);
}

// Leaves out what readers take for granted.
void Put(Json& node, const char* key, double number, double usual = 0) {
  if (Rounded(number) != usual) node[key] = Number(number);
}

// Into the space of a bone, which has y up.
glm::dvec2 From(const Drawing::Part& part, glm::dvec2 point) {
  return {Rounded(point.x - part.pivot.x), Rounded(part.pivot.y - point.y)};
}

void AddBones(const Drawing& drawing, int parent, Json& bones) {
  for (int i = 0; const Drawing::Part& part : drawing.parts) {
    if (part.parent == parent) {
      Json& bone = bones.emplace_back(Json{{"name", part.name}});
      if (parent >= 0) {
        const glm::dvec2 at = From(drawing.parts[parent], part.pivot);
        bone["parent"] = drawing.parts[parent].name;
        Put(bone, "x", at.x);
        Put(bone, "y", at.y);
      }
      AddBones(drawing, i, bones);
    }
    ++i;
  }
}

// Null for an even way.
Json WayBetween(const Animation::Key& from, const Animation::Key& to, double length) {
  const glm::dvec4 handles = to.handles;
  if (from.values == to.values) return {};
  if (to.holds) return "stepped";
  if (handles.x == handles.y && handles.z == handles.w) return {};
  Json numbers;
  for (size_t i = 0; i < from.values.size(); ++i) {
    for (int handle : {0, 2}) {
      numbers.push_back(Number(length * glm::mix(from.share, to.share, handles[handle])));
      numbers.push_back(Number(glm::mix(from.values[i], to.values[i], handles[handle + 1])));
    }
  }
  return numbers;
}

Json WriteKeys(const Animation::Line& line, double length, const std::string& picture = {}) {
  Json list;
  for (const Animation::Key& key : line.keys) {
    Json& node = list.emplace_back(Json::object());
    Put(node, "time", key.share * length);
    const std::vector<double>& values = key.values;
    if (line.property == "show") {
      node["name"] = values[0] ? Json(picture) : Json();
      continue;
    }
    if (values.size() == 1) Put(node, "value", values[0]);
    if (values.size() == 2) {
      const double rest = line.property == "scale";
      Put(node, "x", values[0], rest);
      Put(node, "y", values[1], rest);
    }
    if (values.size() == 3) {
      char hex[8];
      const glm::ivec3 rgb = glm::round(glm::dvec3(values[0], values[1], values[2]) * 255.0);
      std::snprintf(hex, sizeof hex, "%02x%02x%02x", rgb.r, rgb.g, rgb.b);
      node["color"] = hex;
    }
    if (&key == &line.keys.back()) continue;
    if (Json way = WayBetween(key, (&key)[1], length); !way.is_null()) node["curve"] = way;
  }
  return list;
}

Json WriteAnimation(const Animation& animation, const Drawing& drawing) {
  static const std::map<std::string, std::string> slotKinds{
      {"alpha", "alpha"}, {"color", "rgb"}, {"show", "attachment"}};

  // An animation is as long as its last key: this one, of a kind that no line uses, moves nothing.
  Json node;
  node["bones"]["root"]["shearx"].push_back({{"time", animation.length}});
  for (const Animation::Line& line : animation.lines) {
    if (!slotKinds.contains(line.property)) {
      node["bones"][drawing.parts[line.part].name]
          [line.property == "move" ? "translate" : line.property] =
              WriteKeys(line, animation.length);
      continue;
    }
    for (const Drawing::Layer& layer : drawing.layers) {
      // Showing a part does not show those within it that are hidden on their own account.
      const bool apart =
          line.property == "show" && drawing.HiddenBy(layer.part) != drawing.HiddenBy(line.part);
      if (!drawing.Holds(line.part, layer.part) || apart) continue;
      node["slots"][layer.name][slotKinds.at(line.property)] =
          WriteKeys(line, animation.length, layer.name);
    }
  }
  for (const auto& [share, event] : animation.events) {
    Json& entry = node["events"].emplace_back(
        Json{{"time", Rounded(share * animation.length)}, {"name", event.name}});
    if (!event.text.empty()) entry["string"] = event.text;
  }
  return node;
}

// All but the animations.
void AddFigure(const Drawing& drawing, Json& file) {
  const glm::dvec2 corner = From(drawing.parts[0], {0, drawing.size.y});
  file["skeleton"].update(
      {{"x", corner.x}, {"y", corner.y}, {"width", drawing.size.x}, {"height", drawing.size.y}});
  AddBones(drawing, -1, file["bones"]);
  if (file["bones"].size() != drawing.parts.size())
    throw std::runtime_error("parts carry each other");

  Json skin;
  for (const Drawing::Layer& layer : drawing.layers) {
    const Drawing::Part& part = drawing.parts[layer.part];
    Json& slot = file["slots"].emplace_back(Json{{"name", layer.name}, {"bone", part.name}});
    if (drawing.HiddenBy(layer.part) < 0) slot["attachment"] = layer.name;
    const glm::dvec2 middle = From(part, layer.corner + layer.size / 2.0);
    Json& picture = skin[layer.name][layer.name];
    Put(picture, "x", middle.x);
    Put(picture, "y", middle.y);
    Put(picture, "width", layer.size.x);
    Put(picture, "height", layer.size.y);
  }
  file["skins"].push_back({{"name", "default"}, {"attachments", skin}});
}

// Places them on the smallest of some pages, and returns its size.
glm::ivec2 Arrange(std::vector<stbrp_rect>& places) {
  constexpr int kTallest = 1 << 14;
  int widest = 0;
  double area = 0;
  for (const stbrp_rect& place : places) {
    widest = std::max(widest, place.w);
    area += place.w * place.h;
  }
  glm::ivec2 best(kTallest);
  for (double share = 0.8; share < 1.6; share += 0.02) {
    const int width = std::max<int>(widest, std::sqrt(area) * share);
    std::vector<stbrp_node> nodes(width);
    stbrp_context context;
    stbrp_init_target(&context, width, kTallest, nodes.data(), width);
    std::vector<stbrp_rect> tried = places;
    stbrp_pack_rects(&context, tried.data(), tried.size());
    glm::ivec2 size(0);
    for (const stbrp_rect& place : tried) {
      size = glm::max(size, glm::ivec2(place.x + place.w, place.y + place.h));
    }
    if (size.x * size.y >= best.x * best.y) continue;
    best = size;
    places = tried;
  }
  return best;
}

}  // namespace

Page PackPage(const Drawing& drawing, const std::string& pictureName) {
  std::vector<stbrp_rect> places;
  // What looks the same lies there once, such as one window frame before many figures.
  std::map<std::pair<int, std::vector<uint32_t>>, size_t> numbers;
  for (const Drawing::Layer& layer : drawing.layers) {
    const svg::Raster& picture = layer.picture;
    if (numbers.try_emplace({picture.width, picture.pixels}, places.size()).second)
      places.push_back({.w = picture.width + kGap, .h = picture.height + kGap});
  }
  const glm::ivec2 size = Arrange(places) - kGap;

  svg::Raster page(size.x, size.y);
  std::ostringstream regions;
  for (const Drawing::Layer& layer : drawing.layers) {
    const auto& [name, picture] = std::tie(layer.name, layer.picture);
    const stbrp_rect& place = places[numbers.at({picture.width, picture.pixels})];
    const glm::ivec2 at(place.x, place.y);
    for (int y = 0; y < picture.height; ++y) {
      std::copy_n(&picture.pixels[y * picture.width], picture.width, &page.At(at.x, at.y + y));
    }
    regions << name << "\nbounds: " << at.x << ',' << at.y << ',' << picture.width << ','
            << picture.height << '\n';
  }
  return {pictureName + "\nsize: " + std::to_string(size.x) + ',' + std::to_string(size.y) +
              "\npma: false\n" + regions.str(),
          page.Png()};
}

std::string WriteJson(const Poses& poses) {
  const Drawing& drawing = *poses.drawing;
  Json file;
  file["skeleton"]["spine"] = "4.0";
  if (poses.like.empty()) {
    AddFigure(drawing, file);
  } else {
    file["skeleton"]["like"] = poses.like;
  }
  for (const Animation& animation : poses.animations) {
    for (const auto& [share, event] : animation.events) file["events"][event.name] = Json::object();
    file["animations"][animation.name] = WriteAnimation(animation, drawing);
  }
  return file.dump();
}

}  // namespace skeleton
