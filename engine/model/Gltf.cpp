/*
 * Turns a glTF file into a Model. Reader walks the tree of the scene first and notes in places_
 * which node of the file became which of the model; meshes and clips come after, since skins look
 * up their joints there and clips their targets. Positions, normals, turns and matrices are
 * mirrored in z on the way. What the file claims about indices, lengths and order is checked
 * before it is used, and a mismatch throws, so that the caller gets no half-read model.
 */
#include "engine/model/Gltf.h"

#include <glm/gtc/color_space.hpp>
#include <glm/gtc/type_ptr.hpp>
#include <map>
#include <numeric>
#include <set>

#include "engine/draw/Texture.h"
#include "engine/model/GltfData.h"
#include "engine/motion/Playhead.h"

namespace engine {
namespace {

using Property = ModelClip::Property;
using Attributes = std::map<std::string, int>;

// ReadNode calls itself for each child, so this also bounds the stack it takes.
constexpr int kDeepestNode = 100;
constexpr size_t kMostNodes = 5'000;
constexpr size_t kMostChannels = 20'000;  // of a clip: each is searched for a target and posed

// In glTF z comes towards the viewer.
constexpr Vec3 kMirror{1, 1, -1};
// Mirroring z reverses turns about x and y but not about z: a quarter turn about x, (0.7, 0, 0,
// 0.7), becomes (-0.7, 0, 0, 0.7).
constexpr Vec4 kMirrorTurn{-1, -1, 1, 1};

// The right-hand mirror takes a point back to the file's space, the left-hand one takes the result
// out again. A shift of (1, 2, 3) becomes (1, 2, -3), while a plain scale stays as it was.
Mat4 Mirrored(const Mat4& matrix) {
  Mat4 mirror(1);
  mirror[2][2] = -1;
  return mirror * matrix * mirror;
}

// An empty list gives `otherwise` unchanged, a short one keeps its last components, and numbers
// after the fourth are ignored.
Vec4 ToVec4(const std::vector<double>& numbers, Vec4 otherwise) {
  for (size_t i = 0; i < std::min<size_t>(numbers.size(), 4); ++i) otherwise[i] = numbers[i];
  return otherwise;
}

// A node has its place either as one matrix, which is taken apart here, or as separate shift, turn
// and scale, with defaults for those left out.
void ReadPlace(const tinygltf::Node& from, Model::Node& node) {
  if (from.matrix.size() == 16) {
    const Mat4 matrix = Mirrored(Mat4(glm::make_mat4(from.matrix.data())));
    glm::mat3 axes(matrix);
    for (int i = 0; i < 3; ++i) node.scale[i] = glm::length(axes[i]);
    // Lengths have no sign and a quaternion can't mirror, so a mirroring matrix must show in the
    // scale. One axis is enough: for a flip of z, x becomes -1 and the rest is a half turn about
    // y.
    if (glm::determinant(axes) < 0) node.scale.x *= -1;
    // An axis of length zero stays zero; dividing by its length would give NaN.
    for (int i = 0; i < 3; ++i) axes[i] /= node.scale[i] == 0 ? 1 : node.scale[i];
    node.position = matrix[3];
    node.rotation = glm::normalize(glm::quat_cast(axes));
    return;
  }
  const Vec4 turn = ToVec4(from.rotation, {0, 0, 0, 1}) * kMirrorTurn;
  node.position = Vec3(ToVec4(from.translation, Vec4(0))) * kMirror;
  // The file puts w last, but the constructor takes it first.
  node.rotation = glm::normalize(Quat(turn.w, turn.x, turn.y, turn.z));
  node.scale = ToVec4(from.scale, Vec4(1));
}

// Adds to each point the normals of the triangles around it, so the points must come in with zero
// normals. The cross product is as long as twice the triangle's area, so large triangles count for
// more, and the sums are left at whatever length they reach.
void GuessNormals(MeshPart& part) {
  for (size_t i = 0; i < part.triangles.size(); i += 3) {
    MeshPart::Point* corner[3];
    for (int k = 0; k < 3; ++k) corner[k] = &part.points[part.triangles[i + k]];
    // Corner 2 comes before corner 1 because mirroring turned the winding round. For (0,0,0),
    // (1,0,0), (0,1,0) this gives -z, the mirror image of the file's +z.
    const Vec3 normal = glm::cross(corner[2]->position - corner[0]->position,
                                   corner[1]->position - corner[0]->position);
    for (MeshPart::Point* point : corner) point->normal += normal;
  }
}

// Three corners for each triangle, also of a strip or a fan.
std::vector<uint32_t> Listed(std::vector<uint32_t> corners, int mode) {
  if (mode == TINYGLTF_MODE_TRIANGLES) {
    // Corners left over at the end are dropped, 7 become 6, as GuessNormals takes them in threes
    // without looking.
    corners.resize(corners.size() / 3 * 3);
    return corners;
  }
  std::vector<uint32_t> listed;
  for (size_t i = 0; i + 2 < corners.size(); ++i) {
    const bool fan = mode == TINYGLTF_MODE_TRIANGLE_FAN;
    // Every second triangle of a strip winds the other way, so its last two corners are swapped: 0
    // 1 2 3 gives 0 1 2 and 1 3 2. A fan of the same corners gives 0 1 2 and 0 2 3.
    const size_t flip = fan ? 0 : i % 2;
    listed.insert(listed.end(),
                  {corners[fan ? 0 : i], corners[i + 1 + flip], corners[i + 2 - flip]});
  }
  return listed;
}

MeshMaterial::Wrap WrapOf(int mode) {
  if (mode == TINYGLTF_TEXTURE_WRAP_CLAMP_TO_EDGE) return MeshMaterial::Wrap::Clamp;
  return mode == TINYGLTF_TEXTURE_WRAP_MIRRORED_REPEAT ? MeshMaterial::Wrap::Mirror
                                                       : MeshMaterial::Wrap::Repeat;
}

// Which coordinates a texture is laid on with, and how they are moved first.
struct UvMapping {
  explicit UvMapping(const tinygltf::TextureInfo& texture) : set(texture.texCoord) {
    const auto found = texture.extensions.find("KHR_texture_transform");
    if (found == texture.extensions.end()) return;
    // Reads a plain number as well as an entry of a list: a number has no length as an array, so
    // it is taken itself. For a list that is too short the list itself is tried, is no number, and
    // gives `otherwise`.
    const auto number = [&](const char* key, size_t index, float otherwise) -> float {
      if (!found->second.Has(key)) return otherwise;
      const tinygltf::Value& entry = found->second.Get(key);
      const tinygltf::Value& value = index < entry.ArrayLen() ? entry.Get(index) : entry;
      return value.IsNumber() ? value.GetNumberAsDouble() : otherwise;
    };
    // The extension may name another set of coordinates than the texture does, and then it wins.
    set = RoundToInt(number("texCoord", 0, set));
    const float angle = number("rotation", 0, 0);
    // These are columns, applied to (u, v, 1): scale first, then rotation, then offset. With scale
    // 2, no rotation and offset 0.5, a u of 0.25 becomes 1.
    place = {Vec2(std::cos(angle), -std::sin(angle)) * number("scale", 0, 1),
             Vec2(std::sin(angle), std::cos(angle)) * number("scale", 1, 1),
             Vec2(number("offset", 0, 0), number("offset", 1, 0))};
  }

  int set;
  glm::mat3x2 place{1};
};

class Reader : GltfData {
 public:
  using GltfData::GltfData;

  // To be called once, as it moves the model out.
  Model Read() {
    if (gltf.nodes.size() > kMostNodes) throw std::runtime_error("it has too many nodes");
    if (!gltf.scenes.empty()) {
      // The default scene is negative when the file names none; then the first is taken.
      for (const int node : Item(gltf.scenes, std::max(gltf.defaultScene, 0)).nodes) {
        ReadNode(node, Model::kNoParent, 0);
      }
    }
    // Only now is the tree complete: a joint may come later in it than the mesh it moves. Nodes
    // are no longer added either, so references to them hold.
    for (const auto& [index, place] : places_) ReadMesh(gltf.nodes[index], model_.nodes[place]);
    for (const tinygltf::Animation& animation : gltf.animations) ReadClip(animation);
    return std::move(model_);
  }

 private:
  void ReadNode(int index, int parent, int depth) {
    const tinygltf::Node& from = Item(gltf.nodes, index);
    const int place = static_cast<int>(model_.nodes.size());
    // A second visit means a loop or a node with two parents; either would break the rule that a
    // node has one parent.
    if (depth > kDeepestNode || !places_.emplace(index, place).second) {
      throw std::runtime_error("its nodes are no tree");
    }
    Model::Node node{from.name, parent};
    // Clips find their nodes by name, so each name must be there only once. A second "Arm" at
    // index 7 becomes "Arm#7", and a nameless node 3 becomes "#3".
    while (node.name.empty() || !names_.insert(node.name).second) {
      node.name += "#" + std::to_string(index);
    }
    ReadPlace(from, node);
    // The node goes in before its children, so a parent stands before them in the list, at the
    // index they are given.
    model_.nodes.push_back(std::move(node));
    for (const int child : from.children) ReadNode(child, place, depth + 1);
  }

  void ReadMesh(const tinygltf::Node& from, Model::Node& node) {
    if (from.mesh < 0) return;
    const tinygltf::Mesh& source = Item(gltf.meshes, from.mesh);
    // Made for each node, even when two share a mesh in the file, as the joints and weights come
    // from the node. It must be there before ReadSkin, which writes into it.
    ModelMesh& mesh = *(node.mesh = std::make_shared<ModelMesh>());
    if (from.skin >= 0) ReadSkin(Item(gltf.skins, from.skin), node);

    size_t shapes = 0;
    for (const tinygltf::Primitive& primitive : source.primitives) {
      if (primitive.mode < TINYGLTF_MODE_TRIANGLES) continue;  // points and lines
      mesh.parts.push_back(std::make_shared<MeshPart>(ReadMeshPart(primitive, node.joints.size())));
      // Parts may differ in how many shapes they have; the names and weights cover the longest
      // list.
      shapes = std::max(shapes, primitive.targets.size());
    }
    const tinygltf::Value none;
    const tinygltf::Value& names =
        source.extras.Has("targetNames") ? source.extras.Get("targetNames") : none;
    const std::vector<double>& weights = from.weights.empty() ? source.weights : from.weights;
    for (size_t i = 0; i < shapes; ++i) {
      mesh.shapeNames.push_back(i < names.ArrayLen() ? names.Get(i).Get<std::string>() : "");
      // Weights are in percent here: 0.25 in the file becomes 25. ReadValues does the same for
      // clips.
      mesh.restWeights.push_back(i < weights.size() ? 100 * weights[i] : 0);
    }
  }

  void ReadSkin(const tinygltf::Skin& skin, Model::Node& node) {
    std::vector<float> binds;
    if (skin.inverseBindMatrices >= 0) binds = Numbers(skin.inverseBindMatrices, 16);
    Spend(16 * skin.joints.size());
    for (size_t i = 0; i < skin.joints.size(); ++i) {
      const auto place = places_.find(skin.joints[i]);
      if (place == places_.end()) throw std::runtime_error("a joint is not in the scene");
      // The order of the file is kept, because points name their joints by position in this list.
      node.joints.push_back(place->second);
      node.mesh->inverseBinds.push_back(
          16 * i < binds.size() ? Mirrored(glm::make_mat4(&binds[16 * i])) : Mat4(1));
    }
  }

  // One value for each of `count` points; `otherwise` fills what the file does not have.
  std::vector<Vec4> Attribute(const Attributes& attributes, const std::string& name, size_t count,
                              Vec4 otherwise = Vec4(0)) {
    // Comes before the vectors are made, since the count is the file's claim. Four calls can't
    // wrap round to a small number as 4 * count could.
    for (int i = 0; i < 4; ++i) Spend(count);
    const auto found = attributes.find(name);
    if (found == attributes.end()) return std::vector<Vec4>(count, otherwise);

    // No more than four, or the loop below would write past the end of a Vec4.
    const int width = std::clamp(Width(found->second), 1, 4);
    const std::vector<float> numbers = Numbers(found->second, width);
    if (numbers.size() != count * width) throw std::runtime_error(name + " has another length");
    // What a narrower attribute lacks stays at `otherwise`: a color of three numbers gets its
    // alpha of 1 that way.
    std::vector<Vec4> values(count, otherwise);
    for (size_t i = 0; i < count; ++i)
      for (int k = 0; k < width; ++k) values[i][k] = numbers[i * width + k];
    return values;
  }

  std::vector<MeshPart::Point> Points(const Attributes& attributes, size_t count) {
    const std::vector<Vec4> positions = Attribute(attributes, "POSITION", count);
    const std::vector<Vec4> normals = Attribute(attributes, "NORMAL", count);
    std::vector<MeshPart::Point> points(count);
    for (size_t i = 0; i < count; ++i) {
      points[i] = {Vec3(positions[i]) * kMirror, Vec3(normals[i]) * kMirror};
    }
    return points;
  }

  // The number of positions is the measure for every other attribute. Points and triangles come
  // first, as GuessNormals and ReadPaint build on them.
  MeshPart ReadMeshPart(const tinygltf::Primitive& from, size_t joints) {
    if (!from.attributes.contains("POSITION")) throw std::runtime_error("a mesh has no points");
    const size_t count = Item(gltf.accessors, from.attributes.at("POSITION")).count;
    MeshPart part;
    part.points = Points(from.attributes, count);
    part.triangles = Listed(Corners(from.indices, count), from.mode);
    if (!from.attributes.contains("NORMAL")) GuessNormals(part);
    ReadPaint(from, part);
    if (joints > 0) part.influences = Influences(from.attributes, count, joints);
    for (const Attributes& target : from.targets) part.shapes.push_back(Shifts(target, count));
    return part;
  }

  std::vector<MeshPart::Shift> Shifts(const Attributes& target, size_t count) {
    const std::vector<Vec4> places = Attribute(target, "POSITION", count);
    const std::vector<Vec4> normals = Attribute(target, "NORMAL", count);
    std::vector<MeshPart::Shift> shifts;
    for (uint32_t i = 0; i < count; ++i) {
      // A shape often moves only a few points, so those that stay are left out and each shift
      // carries the index of its point.
      if (places[i] == Vec4(0) && normals[i] == Vec4(0)) continue;
      shifts.push_back({i, {Vec3(places[i]) * kMirror, Vec3(normals[i]) * kMirror}});
    }
    return shifts;
  }

  std::vector<uint32_t> Corners(int accessor, size_t points) {
    // Without an index list the points are taken in order: 0, 1, 2 and so on.
    std::vector<uint32_t> corners(accessor < 0 ? points : 0);
    std::iota(corners.begin(), corners.end(), 0);
    if (accessor >= 0) {
      for (const double corner : Numbers(accessor, 1)) {
        // Checked before the cast, and for the sake of GuessNormals, which looks points up
        // unchecked.
        if (corner < 0 || corner >= points) throw std::runtime_error("a corner names no point");
        corners.push_back(static_cast<uint32_t>(corner));
      }
    }
    return corners;
  }

  std::vector<MeshPart::Influence> Influences(const Attributes& from, size_t count, size_t joints) {
    const std::vector<Vec4> indices = Attribute(from, "JOINTS_0", count);
    const std::vector<Vec4> weights = Attribute(from, "WEIGHTS_0", count);
    std::vector<MeshPart::Influence> influences(count);
    for (size_t i = 0; i < count; ++i) {
      const float sum = glm::dot(weights[i], Vec4(1));
      // Weights are made to add up to 1: (2, 1, 1, 0) becomes (0.5, 0.25, 0.25, 0). A point
      // without any hangs wholly on its first joint.
      influences[i].weights = sum > 0 ? weights[i] / sum : Vec4(1, 0, 0, 0);
      for (int k = 0; k < 4; ++k) {
        // All four must name a joint, even those of weight zero, and fit into 16 bits.
        if (indices[i][k] < 0 || indices[i][k] >= std::min<size_t>(joints, UINT16_MAX)) {
          throw std::runtime_error("a point names no joint");
        }
        influences[i].joints[k] = static_cast<uint16_t>(indices[i][k]);
      }
    }
    return influences;
  }

  void ReadPaint(const tinygltf::Primitive& from, MeshPart& part) {
    Vec4 tint(1);
    tinygltf::TextureInfo texture;
    if (from.material >= 0) {
      const tinygltf::Material& material = Item(gltf.materials, from.material);
      tint = ToVec4(material.pbrMetallicRoughness.baseColorFactor, tint);
      texture = material.pbrMetallicRoughness.baseColorTexture;
      part.material = {TextureOf(texture.index),
                       material.alphaMode == "BLEND"  ? MeshMaterial::Alpha::Blend
                       : material.alphaMode == "MASK" ? MeshMaterial::Alpha::Mask
                                                      : MeshMaterial::Alpha::Opaque,
                       static_cast<float>(material.alphaCutoff), material.doubleSided,
                       material.extensions.contains("KHR_materials_unlit")};
    }
    // The index needs no check here, because TextureOf has looked it up through Item.
    if (const int sampler = texture.index < 0 ? -1 : gltf.textures[texture.index].sampler;
        sampler >= 0) {
      part.material.wrapU = WrapOf(Item(gltf.samplers, sampler).wrapS);
      part.material.wrapV = WrapOf(Item(gltf.samplers, sampler).wrapT);
    }
    const UvMapping mapping(texture);
    const size_t count = part.points.size();
    const std::vector<Vec4> colors = Attribute(from.attributes, "COLOR_0", count, Vec4(1));
    const std::vector<Vec4> uvs =
        Attribute(from.attributes, "TEXCOORD_" + std::to_string(mapping.set), count);
    for (size_t i = 0; i < count; ++i) {
      // Tint and color are linear in the file, so they are multiplied before the conversion to
      // sRGB; the other way round the product would differ. Alpha is not converted.
      part.paints.push_back(
          {glm::convertLinearToSRGB(colors[i] * tint), mapping.place * Vec3(Vec2(uvs[i]), 1)});
    }
  }

  std::shared_ptr<Texture> TextureOf(int index) {
    if (index < 0) return nullptr;
    const tinygltf::Texture& from = Item(gltf.textures, index);
    // Parts that share a texture also share the decoded picture; only the first request gets past
    // the next line.
    const auto [kept, isNew] = textures_.try_emplace(index);
    if (!isNew) return kept->second;
    const std::string_view file = Picture(from.source);
    Spend(file.size() / sizeof(float));
    return kept->second = Texture::Decode(std::string(file), "a model's picture");
  }

  void ReadClip(const tinygltf::Animation& from) {
    ModelClip& clip = *model_.clips.emplace_back(std::make_shared<ModelClip>());
    clip.name = from.name;
    for (const tinygltf::AnimationChannel& source : from.channels) {
      const auto place = places_.find(source.target_node);
      // A channel whose target is not in the scene is dropped, and the rest of the clip still
      // plays.
      if (place == places_.end()) continue;
      const tinygltf::AnimationSampler& sampler = Item(from.samplers, source.sampler);
      using enum ModelClip::Channel::Between;
      ModelClip::Channel channel{.node = model_.nodes[place->second].name,
                                 .between = sampler.interpolation == "STEP"          ? Step
                                            : sampler.interpolation == "CUBICSPLINE" ? Cubic
                                                                                     : Linear,
                                 .times = Numbers(sampler.input, 1)};
      // Besides the order this ensures a last key for the length, and a count above zero for the
      // division in ReadValues.
      if (channel.times.empty() || !std::ranges::is_sorted(channel.times)) {
        throw std::runtime_error("the keys of a clip are out of order");
      }
      clip.length = std::max(clip.length, channel.times.back());
      if (clip.length > kLongestAnimation) throw std::runtime_error("a clip is far too long");
      ReadValues(source.target_path, sampler.output, channel, clip);
    }
  }

  // The weights of a mesh become one channel a shape.
  void ReadValues(const std::string& path, int accessor, ModelClip::Channel channel,
                  ModelClip& clip) {
    struct Kind {
      Property property;
      int width;
      Vec4 factor;
    };
    static const std::map<std::string, Kind> kKinds = {
        {"translation", {Property::Position, 3, Vec4(kMirror, 0)}},
        {"rotation", {Property::Rotation, 4, kMirrorTurn}},
        {"scale", {Property::Scale, 3, Vec4(1)}},
        {"weights", {Property::Shape, 1, Vec4(100)}}};
    // Paths other than these four are skipped without an error.
    if (!kKinds.contains(path)) return;
    const auto [property, width, factor] = kKinds.at(path);
    const std::vector<float> numbers = Numbers(accessor, width);
    // A cubic key has three values: the tangent coming in, the value itself and the tangent going
    // out.
    const size_t count =
        channel.times.size() * (channel.between == ModelClip::Channel::Between::Cubic ? 3 : 1);
    // Two keys and 6 numbers make 3 shapes. With 7 numbers the division still gives 3, and the
    // comparison below finds that one is left over.
    const size_t shapes = property == Property::Shape ? numbers.size() / count : 1;
    if (numbers.size() != count * shapes * width) throw std::runtime_error("a key has no value");
    if (clip.channels.size() + shapes > kMostChannels) {
      throw std::runtime_error("a clip has too many channels");
    }

    channel.property = property;
    channel.values.resize(count, Vec4(0));
    for (size_t shape = 0; shape < shapes; ++shape) {
      Spend(sizeof channel + channel.node.size() + count);
      channel.shape = static_cast<int>(shape);
      for (size_t i = 0; i < count; ++i) {
        // The file lists the weights of all shapes for one key, then those for the next: of 3
        // shapes, the last one's weight at key 1 is number 1 * 3 + 2 = 5. Other properties have
        // one shape, so their values simply follow each other.
        std::copy_n(&numbers[(i * shapes + shape) * width], width, &channel.values[i].x);
        channel.values[i] *= factor;
      }
      clip.channels.push_back(channel);
    }
  }

  Model model_;
  std::map<int, int> places_;  // from a node of the file to one of the model
  // Names already given to nodes of the model.
  std::set<std::string> names_;
  // By the texture's index in the file.
  std::map<int, std::shared_ptr<Texture>> textures_;
};

}  // namespace

Model ReadGltf(std::string_view file, Assets& assets, const std::string& folder) {
  return Reader(file, assets, folder).Read();
}

}  // namespace engine
