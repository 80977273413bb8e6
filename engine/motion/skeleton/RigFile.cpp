/*
 * Builds a rig from a skeleton's JSON and the pictures of an atlas. ReadRig goes in an order that
 * the code needs: bones, slots and reaches first, since what follows refers to them, then each
 * slot's attachments out of all skins, then what only a resting pose can tell, and the animations
 * last. What leaves no usable skeleton throws; names of what is skipped gather in one set that is
 * logged once at the end. The sizes of lists are checked along the way to bound the work.
 */
#include "engine/motion/skeleton/RigFile.h"

#include <stdexcept>

#include "engine/core/Log.h"
#include "engine/motion/skeleton/Polygons.h"
#include "engine/motion/skeleton/Pose.h"

namespace engine {
namespace {

// Filling an outline takes the cube of this at worst; real ones have a dozen corners.
constexpr int kMostOutlineCorners = 256;

// An unknown word gives 0, the first of the list, which therefore has to be the default. Callers
// cast the result to an enumeration, so the words must stand in its order.
int IndexOfWord(const Json& node, std::initializer_list<std::string_view> words) {
  const auto word = std::ranges::find(words, TextOf(node));
  return word == words.end() ? 0 : static_cast<int>(word - words.begin());
}

// While the bones are still being read, this finds only those before the current one. That is what
// makes a parent stand before its children; a later parent throws.
int BoneNamed(const Rig& rig, const Json& name) {
  const int bone = IndexOfNamed(rig.bones, TextOf(name));
  if (bone < 0) throw std::runtime_error("no bone is named " + TextOf(name));
  return bone;
}

BonePlace ReadPlace(const Json& node) {
  const auto number = [&](const char* key, float otherwise = 0) {
    return FloatOf(Member(node, key), otherwise);
  };
  return {number("x"),         number("y"),      number("rotation"), number("scaleX", 1),
          number("scaleY", 1), number("shearX"), number("shearY")};
}

Bone ReadBone(const Json& node, const Rig& rig) {
  const Json& parent = Member(node, "parent");
  const int inherit = IndexOfWord(
      FirstMember(node, {"transform", "inherit"}),
      {"normal", "onlyTranslation", "noRotationOrReflection", "noScale", "noScaleOrReflection"});
  return {TextOf(Member(node, "name")), parent.is_null() ? -1 : BoneNamed(rig, parent),
          ReadPlace(node), FloatOf(Member(node, "length")), static_cast<Bone::Inherit>(inherit)};
}

Slot ReadSlot(const Json& node, const Rig& rig) {
  const int blend =
      IndexOfWord(Member(node, "blend"), {"normal", "additive", "multiply", "screen"});
  return {TextOf(Member(node, "name")), BoneNamed(rig, Member(node, "bone")), -1,
          ColorOf(Member(node, "color")), static_cast<Blend>(blend)};
}

void ReadReaches(const Json& list, Rig& rig) {
  // Sorted by order; those with an equal one keep that of the file. The pose solves them in this
  // sequence.
  std::multimap<int, Reach> ordered;
  for (const Json& node : list) {
    const Json& bones = Member(node, "bones");
    ordered.emplace(IntOf(Member(node, "order")),
                    Reach{TextOf(Member(node, "name")), BoneNamed(rig, Element(bones, 0)),
                          Count(bones) > 1 ? BoneNamed(rig, Element(bones, 1)) : -1,
                          BoneNamed(rig, Member(node, "target")), FloatOf(Member(node, "mix"), 1),
                          BoolOf(Member(node, "bendPositive"), true)});
  }
  for (const auto& [order, reach] : ordered) rig.reaches.push_back(reach);
}

void ReadPulls(const Json& node, int slotBone, const Rig& rig, Attachment& part) {
  const std::vector<float> numbers = NumbersOf(Member(node, "vertices"));
  // A plain list has just x and y for each vertex. Otherwise a vertex starts with the number of
  // its pulls, and each pull takes four numbers: bone, x, y and weight. A vertex on two bones thus
  // fills nine.
  const bool weighted = numbers.size() != 2 * static_cast<size_t>(part.vertexCount);
  size_t at = 0;
  const auto next = [&] {
    if (at == numbers.size()) throw std::runtime_error(part.name + " has too few vertices");
    return numbers[at++];
  };
  for (int vertex = 0; vertex < part.vertexCount; ++vertex) {
    const float pulls = weighted ? next() : 1;
    for (int pull = 0; pull < pulls; ++pull) {
      const float bone = weighted ? next() : slotBone;
      if (bone < 0 || bone >= rig.bones.size())
        throw std::runtime_error(part.name + " lacks a bone");
      part.pulls.push_back(
          {vertex, static_cast<int>(bone), {next(), next()}, weighted ? next() : 1});
    }
  }
}

// Reads the attachments of one slot.
struct SlotSkin {
  const std::vector<Skin>& skins;
  Slot& slot;
  const Rig& rig;
  const Atlas& atlas;
  LeftOut& leftOut;
  size_t& searched;

  void Read() {
    // The first skin with a name wins, and SkinsOf has put the default one in front. Being a map,
    // it also sets the order of the slot's attachments: by name, not as in the file.
    std::map<std::string, std::pair<const Skin*, const Json*>> worn;
    for (const Skin& skin : skins) {
      for (const auto& [name, node] : PartsOf(skin).items()) worn.try_emplace(name, &skin, &node);
    }
    std::map<std::string, int> firstWith;  // that source of deform keys
    for (const auto& [name, entry] : worn) {
      const auto& [skin, node] = entry;
      Attachment part{.name = name, .color = ColorOf(Member(*node, "color"))};
      const bool isLinked = Has(*node, "parent");
      const Skin& parent = isLinked ? SkinOfParent(*node, *skin) : *skin;
      const std::string parentName = isLinked ? TextOf(Member(*node, "parent")) : name;
      const Json& shape = isLinked ? Member(PartsOf(parent), parentName) : *node;
      if (!ReadShape(*node, shape, part)) continue;
      // Links are short but each copies the whole mesh, so its size counts once for every
      // attachment of the slot.
      if (isLinked) CheckProduct(worn.size(), part.pulls.size() + part.triangles.size());
      const bool follows = isLinked && BoolOf(FirstMember(*node, {"deform", "timelines"}), true);
      part.deformSource =
          follows ? DeformSource(parent.name, parentName) : DeformSource(skin->name, name);
      const auto place = static_cast<int>(slot.attachments.size());
      // The first attachment with a source gives its place to all later ones. If a mesh at 2 and
      // its link at 5 share deform keys, both get 2, and Pose compares just that number.
      part.deformsLike = firstWith.try_emplace(part.deformSource, place).first->second;
      slot.attachments.push_back(std::move(part));
    }
  }

  // What that skin has for this slot.
  const Json& PartsOf(const Skin& skin) const {
    CountSearch(searched, skin.slots->size());
    return Member(*skin.slots, slot.name);
  }

  // The one that the mesh names, or the default one; else the first that has it, its own before
  // all.
  const Skin& SkinOfParent(const Json& node, const Skin& own) const {
    const std::string name = TextOf(Member(node, "parent"));
    const auto hasIt = [&](const Skin& skin) {
      const Json& parts = PartsOf(skin);
      CountSearch(searched, parts.size());
      // A link may bear the same name as its parent in another skin, so it must not find itself.
      return Has(parts, name) && &Member(parts, name) != &node;
    };
    CountSearch(searched, skins.size());
    const int named =
        IndexOfNamed(skins, Has(node, "skin") ? TextOf(Member(node, "skin")) : "default");
    if (named >= 0 && hasIt(skins[named])) return skins[named];
    const auto first = std::ranges::find_if(skins, hasIt);
    return hasIt(own) || first == skins.end() ? own : *first;
  }

  bool ReadShape(const Json& node, const Json& shape, Attachment& part) {
    const std::string type = TextOf(Member(node, "type"));
    if (type == "clipping") return ReadOutline(node, part);
    // Other types are passed over without a word in the log. No type at all means a region.
    if (!type.empty() && type != "region" && !type.ends_with("mesh")) return false;

    const Json& path = FirstMember(node, {"path", "name"});
    const std::string picture = path.is_null() ? part.name : TextOf(path);
    const auto region = atlas.regions.find(picture);
    if (region == atlas.regions.end() || shape.is_null()) {
      leftOut.insert("the picture " + picture);
      return false;
    }
    type.ends_with("mesh") ? ReadMesh(shape, region->second, part)
                           : ReadRegion(node, region->second, part);
    return true;
  }

  void ReadRegion(const Json& node, const Atlas::Region& region, Attachment& part) {
    const Affine place = ReadPlace(node).Matrix();
    const Vec2 size(FloatOf(Member(node, "width")), FloatOf(Member(node, "height")));
    const auto [low, high] = region.Kept();
    for (Vec2 share : {low, Vec2(high.x, low.y), high, Vec2(low.x, high.y)}) {
      // A share of 0.25 in a width of 100 lies at -25, as the picture is centred on its place. The
      // share of the height is turned over for the atlas.
      part.pulls.push_back({part.vertexCount++, slot.bone, Apply(place, (share - 0.5f) * size)});
      part.uvs.push_back(atlas.Uv(region, {share.x, 1 - share.y}));
    }
    part.triangles = {0, 1, 2, 2, 3, 0};
  }

  void ReadMesh(const Json& node, const Atlas::Region& region, Attachment& part) {
    const std::vector<float> uvs = NumbersOf(Member(node, "uvs"));
    for (size_t i = 1; i < uvs.size(); i += 2) {
      part.uvs.push_back(atlas.Uv(region, {uvs[i - 1], uvs[i]}));
    }
    part.vertexCount = static_cast<int>(part.uvs.size());
    ReadPulls(node, slot.bone, rig, part);
    for (float corner : NumbersOf(Member(node, "triangles"))) {
      if (corner < 0 || corner >= part.vertexCount) {
        throw std::runtime_error(part.name + " has a triangle without vertices");
      }
      part.triangles.push_back(static_cast<int>(corner));
    }
    // Drops an unfinished triangle: 8 corners become 6.
    part.triangles.resize(part.triangles.size() / 3 * 3);
  }

  bool ReadOutline(const Json& node, Attachment& part) {
    part.vertexCount = IntOf(Member(node, "vertexCount"), Count(Member(node, "vertices")) / 2);
    if (part.vertexCount < 3 || part.vertexCount > kMostOutlineCorners) {
      leftOut.insert("the outline " + part.name);
      return false;
    }
    ReadPulls(node, slot.bone, rig, part);
    const size_t corners = part.vertexCount;
    // The largest outline adds 256 * 256 * 256 / 8 = 2097152, so about 95 of them exhaust the
    // limit.
    CountSearch(searched, corners * corners * corners / 8);  // to fill it takes about as long
    CountSearch(searched, rig.slots.size());
    // An end that names no slot gives -1, which is still a set value: the attachment remains an
    // outline.
    part.clipsUntil = IndexOfNamed(rig.slots, TextOf(Member(node, "end")));
    return true;
  }
};

// What takes the resting pose to be known.
void Measure(const Json& header, Rig& rig) {
  // Keeps pointers and references into the rig, whose lists must not grow while it lives. The
  // triangles of an outline are chosen once, from its corners at rest.
  const Pose rest(rig);
  std::vector<Vec2> points;
  for (Slot& slot : rig.slots) {
    for (Attachment& part : slot.attachments) {
      if (!part.clipsUntil) continue;
      rest.Vertices({&part}, points);
      part.triangles = Triangulate(points);
    }
  }
  // Older files give the box's size but not its place.
  const Vec2 corner(FloatOf(Member(header, "x")), FloatOf(Member(header, "y")));
  const Vec2 size(FloatOf(Member(header, "width")), FloatOf(Member(header, "height")));
  const bool stated = Has(header, "x") && size.x > 0 && size.y > 0;
  rig.bounds = stated ? Rect{corner, corner + size} : rest.Bounds();
}

// In every picture, each triangle is cut by each of an outline's.
void CheckCuts(const Rig& rig) {
  // The outline with the most triangles counts, not their sum, but the slots are added up. An
  // outline of 10 with slots of 300 and 200 triangles gives 10 * 500 = 5000.
  size_t panes = 0, triangles = 0;
  for (const Slot& slot : rig.slots) {
    size_t most = 0;  // one attachment is shown at a time
    for (const Attachment& part : slot.attachments) {
      size_t& count = part.clipsUntil ? panes : most;
      count = std::max(count, part.triangles.size() / 3);
    }
    triangles += most;
  }
  CheckProduct(panes, triangles);
}

void Tell(const LeftOut& leftOut) {
  std::string list;
  for (const std::string& item : leftOut) list += (list.empty() ? "" : ", ") + item;
  if (!list.empty()) LogWarning("A skeleton is shown without " + list);
}

}  // namespace

std::vector<Skin> SkinsOf(const Json& file) {
  const Json& list = Member(file, "skins");
  std::vector<Skin> skins;
  for (const auto& [key, skin] : list.items()) {  // which has two forms
    skins.push_back(list.is_array()
                        ? Skin{TextOf(Member(skin, "name")), &Member(skin, "attachments")}
                        : Skin{key, &skin});
  }
  // Stable, so the other skins keep the order in which they are searched.
  std::ranges::stable_partition(skins, [](const Skin& skin) { return skin.name == "default"; });
  return skins;
}

std::string DeformSource(const std::string& skin, const std::string& attachment) {
  return skin + "\n" + attachment;
}

void CheckProduct(size_t these, size_t those) {
  constexpr size_t kMost = 2'000'000;
  if (these * those > kMost) throw std::runtime_error("it is too big");
}

void CountSearch(size_t& searched, size_t length) {
  constexpr size_t kNamesInAStep = 100;  // they are compared that much faster
  // The total is never reset. It throws from 200000100 on: divided by 100 that is 2000001, just
  // above the limit.
  CheckProduct((searched += length) / kNamesInAStep, 1);
}

std::vector<float> NumbersOf(const Json& list) {
  std::vector<float> numbers;
  numbers.reserve(list.size());
  for (const Json& node : list) numbers.push_back(FloatOf(node));
  return numbers;
}

Color ColorOf(const Json& text) { return Color::FromHex(TextOf(text)).value_or(kWhite); }

Rig ReadRig(const Json& file, const Atlas& atlas) {
  Rig rig;
  LeftOut leftOut;
  size_t searched = 0;
  const size_t bones = Count(Member(file, "bones"));
  CountSearch(searched, bones * (bones + Count(Member(file, "slots"))));
  for (const Json& node : Member(file, "bones")) rig.bones.push_back(ReadBone(node, rig));
  if (rig.bones.empty()) throw std::runtime_error("it has no bones");
  for (const Json& node : Member(file, "slots")) rig.slots.push_back(ReadSlot(node, rig));
  // With 100 bones 1000 reaches are allowed, as 1000 * 20 * 100 is just the limit. A reach can
  // have many bones placed anew.
  CheckProduct(Count(Member(file, "ik")), 20 * rig.bones.size());  // these in every picture
  ReadReaches(Member(file, "ik"), rig);

  const std::vector<Skin> skins = SkinsOf(file);
  CheckProduct(skins.size(), rig.slots.size());
  // A second pass, because an outline may end at any slot, even a later one, and so needs all of
  // their names.
  for (size_t i = 0; const Json& node : Member(file, "slots")) {
    Slot& slot = rig.slots[i++];
    SlotSkin{skins, slot, rig, atlas, leftOut, searched}.Read();
    slot.attachment = IndexOfNamed(slot.attachments, TextOf(Member(node, "attachment")));
  }
  Measure(Member(file, "skeleton"), rig);
  // Has to follow Measure, which gives outlines their triangles.
  CheckCuts(rig);
  ReadAnimations(file, rig, leftOut);

  for (const std::string kind : {"path", "transform", "physics"}) {
    if (Count(Member(file, kind)) > 0) leftOut.insert(kind + " constraints");
  }
  Tell(leftOut);
  return rig;
}

Rig WithAnimations(Rig rig, const Json& file) {
  // Taken out so that the file's animations are added to an empty list and end up in front. Their
  // keys are matched to the bones, slots and attachments that the rig already has.
  const std::vector<SkeletonAnimation> known = std::exchange(rig.animations, {});
  LeftOut leftOut;
  ReadAnimations(file, rig, leftOut);
  Tell(leftOut);
  rig.animations.insert(rig.animations.end(), known.begin(), known.end());
  return rig;
}

}  // namespace engine
