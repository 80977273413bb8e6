/*
 * Builds a glTF file in two halves: gltf_ describes the content, and buffer_ holds the numbers.
 * Arrays pass through Accessor and View, which append their bytes and return the index by which
 * other items refer to them. AddBody has to come before AddFace, and before AddClip if the file is
 * to have a body, because it makes the nodes that both refer to. Bytes joins the halves at the
 * end. The figure is held by reference and must outlive this object.
 */
#include "tools/clay/GlbFile.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <glm/gtc/color_space.hpp>
#include <glm/gtc/matrix_transform.hpp>

namespace tools {
namespace {

constexpr int kByte = 5121, kShort = 5123, kFloat = 5126;  // glTF's kinds of numbers
constexpr float kNoShift = 1e-6f;

// In the fewest digits that name this float.
Json ToJson(float value) {
  // to_chars writes no terminator, so the zeros left over end the text. 0.1f is written as 0.1,
  // not as 0.10000000149011612.
  char text[32] = {};
  std::to_chars(text, std::end(text), value);
  return std::strtod(text, nullptr);
}
Json ToJson(Vec3 value) { return {ToJson(value.x), ToJson(value.y), ToJson(value.z)}; }

Json Bounds(const std::vector<Vec3>& places, Vec3 start) {
  Vec3 min = start, max = start;
  for (const Vec3 place : places) {
    min = glm::min(min, place);
    max = glm::max(max, place);
  }
  return {{"min", ToJson(min)}, {"max", ToJson(max)}};
}

// Four bytes, lowest first, as the binary format wants them.
std::string Word(size_t value) {
  return {char(value), char(value >> 8), char(value >> 16), char(value >> 24)};
}

template <class T>
std::string BytesOf(const std::vector<T>& items) {
  return {reinterpret_cast<const char*>(items.data()), items.size() * sizeof(T)};
}

// Fills up to a multiple of 4: 5 bytes become 8, and 8 stay 8.
void Pad(std::string& bytes, char with) { bytes.resize((bytes.size() + 3) / 4 * 4, with); }

}  // namespace

GlbFile::GlbFile(const ClayFigure& figure) : figure_(figure) {
  gltf_["asset"]["version"] = "2.0";
  gltf_["scene"] = Append("scenes", {{"nodes", Json::array()}});
}

// Must run while there are no nodes, so that each bone gets the node of its own number; parents
// must stand before their children. Only the first bone enters the scene, and the others hang
// below it.
void GlbFile::AddBones() {
  gltf_["scenes"][0]["nodes"].push_back(0);
  for (int node = 0; node < std::ssize(figure_.bones); ++node) {
    const auto& [name, parent, place, hidden] = figure_.bones[node];
    Append("nodes", {{"name", name}, {"translation", ToJson(figure_.FromParent(node))}});
    if (hidden) gltf_["nodes"][node]["scale"] = ToJson(Vec3(0));
    if (parent >= 0) gltf_["nodes"][parent]["children"].push_back(node);
  }
}

// A mesh in the file means that nodes and bones share their numbers. Otherwise a bone gets a node
// at its first use: if bones 7 and 3 come in that order, they become nodes 0 and 1.
int GlbFile::NodeOf(int bone) {
  if (gltf_.contains("meshes")) return bone;
  const auto [named, isNew] = named_.try_emplace(bone, static_cast<int>(named_.size()));
  if (isNew) {
    gltf_["scenes"][0]["nodes"].push_back(Append("nodes", {{"name", figure_.bones[bone].name}}));
  }
  return named->second;
}

int GlbFile::Append(const char* list, Json item) {
  gltf_[list].push_back(std::move(item));
  return static_cast<int>(gltf_[list].size()) - 1;
}

template <class T>
int GlbFile::View(const std::vector<T>& items) {
  // A multiple of 4, since the buffer is padded after each view. The length leaves the padding
  // out: three shorts count as 6 bytes but take 8.
  const size_t start = buffer_.size();
  const std::string bytes = BytesOf(items);
  Pad(buffer_ += bytes, 0);
  return Append("bufferViews",
                {{"buffer", 0}, {"byteOffset", start}, {"byteLength", bytes.size()}});
}

template <class T>
int GlbFile::Accessor(const std::vector<T>& items, const char* type, int component, Json more) {
  more.update(Json{{"bufferView", View(items)},
                   {"count", items.size()},
                   {"type", type},
                   {"componentType", component}});
  return Append("accessors", std::move(more));
}

Json GlbFile::Primitive(const Clay& clay) {
  // All primitives share this material. Without the 0, glTF would take it as fully metallic.
  if (!gltf_.contains("materials")) {
    Append("materials", {{"pbrMetallicRoughness", {{"metallicFactor", 0}}}});
  }
  std::vector<Vec3> places, normals, colors;
  for (const Clay::Point& point : clay.points) {
    places.push_back(point.position);
    normals.push_back(point.normal);
    // glTF expects linear vertex colours, while the clay's are sRGB.
    colors.push_back(glm::convertSRGBToLinear(glm::min(point.color, 1.0f)));
  }
  return {{"attributes",
           {{"POSITION", Accessor(places, "VEC3", kFloat, Bounds(places, places.front()))},
            {"NORMAL", Accessor(normals, "VEC3", kFloat)},
            {"COLOR_0", Accessor(colors, "VEC3", kFloat)}}},
          {"indices", Accessor(clay.corners, "SCALAR", kShort)},
          {"material", 0}};
}

void GlbFile::AddBody() {
  AddBones();
  Json primitive = Primitive(figure_.clay);
  if (figure_.bones.size() == 1 && figure_.bones[0].place == Vec3(0)) {
    gltf_["nodes"][0]["mesh"] = Append("meshes", {{"primitives", Json::array({primitive})}});
    return;
  }

  std::vector<glm::u8vec4> joints;
  std::vector<Vec4> weights;
  for (const Clay::Point& point : figure_.clay.points) {
    // Two of the four slots are used: a nextShare of 0.25 gives the weights 0.75 and 0.25. Joints
    // are bytes, so 256 bones are the limit.
    joints.emplace_back(point.joint, point.nextJoint, 0, 0);
    weights.emplace_back(1 - point.nextShare, point.nextShare, 0, 0);
  }
  primitive["attributes"]["JOINTS_0"] = Accessor(joints, "VEC4", kByte);
  primitive["attributes"]["WEIGHTS_0"] = Accessor(weights, "VEC4", kFloat);

  Json skin;
  std::vector<glm::mat4> binds;
  for (const ClayFigure::Bone& bone : figure_.bones) {
    skin["joints"].push_back(binds.size());
    // As no bone is turned, a shift back by its place undoes its rest position. The zero size of a
    // hidden bone stays out, for it has no inverse.
    binds.push_back(glm::translate(glm::mat4(1), -bone.place));
  }
  skin["inverseBindMatrices"] = Accessor(binds, "MAT4", kFloat);
  const int mesh = Append("meshes", {{"primitives", Json::array({primitive})}});
  const int node =
      Append("nodes", {{"name", "Body"}, {"mesh", mesh}, {"skin", Append("skins", skin)}});
  gltf_["scenes"][0]["nodes"].push_back(node);
}

// Only the points that move are written.
int GlbFile::Shifts(const Clay& from, const Clay& to) {
  std::vector<uint16_t> moved;
  std::vector<Vec3> shifts;
  for (size_t i = 0; i < from.points.size(); ++i) {
    const Vec3 shift = to.points[i].position - from.points[i].position;
    if (glm::length(shift) < kNoShift) continue;
    moved.push_back(static_cast<uint16_t>(i));
    shifts.push_back(shift);
  }
  // Points left out count as zero shifts, so the bounds must include zero.
  Json accessor = Bounds(shifts, Vec3(0));
  accessor.update(Json{{"count", from.points.size()}, {"type", "VEC3"}, {"componentType", kFloat}});
  // Without a view an accessor is all zeros, just right for a shape that moves nothing; glTF
  // allows no empty sparse list.
  if (!moved.empty()) {
    accessor["sparse"] = {{"count", moved.size()},
                          {"indices", {{"bufferView", View(moved)}, {"componentType", kShort}}},
                          {"values", {{"bufferView", View(shifts)}}}};
  }
  return Append("accessors", accessor);
}

// The joints of the face's points are not written: the whole face follows this one bone.
void GlbFile::AddFace(const Clay& face, std::span<const Shape> shapes, int bone) {
  Json primitive = Primitive(face), mesh;
  for (const Shape& shape : shapes) {
    primitive["targets"].push_back(Json{{"POSITION", Shifts(face, shape.clay)}});
    mesh["extras"]["targetNames"].push_back(shape.name);
  }
  mesh["primitives"].push_back(primitive);
  // The face's points count from the figure's origin, so the node takes the bone's place off
  // again.
  const int node = Append("nodes", {{"name", "Face"},
                                    {"mesh", Append("meshes", mesh)},
                                    {"translation", ToJson(-figure_.bones[bone].place)}});
  gltf_["nodes"][bone]["children"].push_back(node);
}

void GlbFile::AddClip(const std::string& name, const Motion& motion) {
  const auto keysAt = [&](const std::vector<float>& times) {
    return Accessor(times, "SCALAR", kFloat, {{"min", {times.front()}}, {"max", {times.back()}}});
  };
  const int times = keysAt(motion.times);
  const int ends = keysAt({motion.times.front(), motion.times.back()});
  Json clip = {{"name", name}};
  std::map<std::string, int> samplers;  // by the bytes of their values: fingers move alike
  const auto move = [&](int bone, const char* path, const char* type, auto values) {
    // A value that stands still needs just two keys, at the first and the last time.
    const bool stands = std::ranges::all_of(
        values, [&](const auto& value) { return glm::distance(value, values.front()) < kNoShift; });
    if (stands) values.resize(2);
    // The size is taken before the insertion, so it is the index that the new sampler gets in the
    // clip.
    const auto [sampler, isNew] = samplers.try_emplace(BytesOf(values), samplers.size());
    if (isNew) {
      clip["samplers"].push_back(
          {{"input", stands ? ends : times}, {"output", Accessor(values, type, kFloat)}});
    }
    clip["channels"].push_back(
        {{"sampler", sampler->second}, {"target", {{"node", NodeOf(bone)}, {"path", path}}}});
  };
  for (const auto& [bone, turns] : motion.turns) {
    std::vector<Vec4> values;
    // glTF puts w last, whereas glm's constructor takes it first.
    for (const Quat turn : turns) values.emplace_back(turn.x, turn.y, turn.z, turn.w);
    move(bone, "rotation", "VEC4", values);
  }
  for (const auto& [bone, places] : motion.places) move(bone, "translation", "VEC3", places);
  for (const auto& [bone, sizes] : motion.sizes) move(bone, "scale", "VEC3", sizes);
  Append("animations", clip);
}

std::string GlbFile::Bytes() const {
  // A copy, so that more can still be added and the length is set afresh with each call.
  Json gltf = gltf_;
  gltf["buffers"][0]["byteLength"] = buffer_.size();
  std::string text = gltf.dump();
  Pad(text, ' ');
  // Both lengths include the padding. The zero is added as a char, because a string literal would
  // lose it.
  const std::string chunks =
      Word(text.size()) + "JSON" + text + Word(buffer_.size()) + "BIN" + '\0' + buffer_;
  // The 12 bytes are the mark, the version and this length itself.
  return "glTF" + Word(2) + Word(12 + chunks.size()) + chunks;
}

}  // namespace tools
