/*
 * Turns the animations in a skeleton's JSON into lines of keys for a rig whose bones, slots and
 * reaches are already complete. Read hands each group of keys to its own method, which finds the
 * index by name and mostly has ReadLine build a line. The latest time that passes through TimeOf
 * gives the animation its length. One reader serves all animations of a file, because the counts
 * that limit the work run on from one to the next.
 */
#include <stdexcept>

#include "engine/motion/Playhead.h"
#include "engine/motion/skeleton/RigFile.h"

namespace engine {
namespace {

using Way = Timeline::Way;

// Each kind of bone key, with the properties that its values go to.
constexpr struct BoneKind {
  std::string_view name;
  float BonePlace::*first;
  float BonePlace::*second = nullptr;
} kBoneKinds[] = {
    {"rotate", &BonePlace::rotation},
    {"translate", &BonePlace::x, &BonePlace::y},
    {"translatex", &BonePlace::x},
    {"translatey", &BonePlace::y},
    {"scale", &BonePlace::scaleX, &BonePlace::scaleY},
    {"scalex", &BonePlace::scaleX},
    {"scaley", &BonePlace::scaleY},
    {"shear", &BonePlace::shearX, &BonePlace::shearY},
    {"shearx", &BonePlace::shearX},
    {"sheary", &BonePlace::shearY},
};

constexpr float Color::*kChannels[] = {&Color::r, &Color::g, &Color::b, &Color::a};

class AnimationReader {
 public:
  // Files of version 4 write curves in true times and values, older ones in shares of the way to
  // the next key.
  AnimationReader(const Json& file, const Rig& rig, LeftOut& leftOut)
      : file_(file),
        rig_(rig),
        leftOut_(leftOut),
        version4_(TextOf(Member(file, "skeleton", "spine")).starts_with('4')) {}

  SkeletonAnimation Read(const std::string& name, const Json& node) {
    animation_ = {name};
    for (const auto& [group, content] : node.items()) {
      if (group == "bones") {
        ForEach(content, rig_.bones, &AnimationReader::ReadBoneKeys);
      } else if (group == "slots") {
        ForEach(content, rig_.slots, &AnimationReader::ReadSlotKeys);
      } else if (group == "deform" || group == "ffd" || group == "attachments") {
        for (const auto& [skin, slots] : content.items()) {
          skin_ = skin;
          ForEach(slots, rig_.slots, &AnimationReader::ReadDeformKeys);
        }
      } else if (group == "ik") {
        for (const auto& [reach, keys] : content.items()) ReadReachKeys(reach, keys);
      } else if (group == "drawOrder" || group == "draworder") {
        for (const Json& key : content) ReadDrawOrder(key);
      } else if (group == "events") {
        for (const Json& key : content) ReadEvent(key);
      } else {
        Skip(group, content);
      }
    }
    std::ranges::stable_sort(animation_.drawOrders.keys, {}, [](auto& key) { return key.first; });
    return std::move(animation_);
  }

 private:
  using KeysReader = void (AnimationReader::*)(int, const std::string&, const Json&);

  template <class T>
  int IndexOf(const std::vector<T>& items, std::string_view name) {
    CountSearch(searched_, items.size());
    return IndexOfNamed(items, name);
  }

  template <class T>
  void ForEach(const Json& group, const std::vector<T>& items, KeysReader read) {
    for (const auto& [name, lines] : group.items()) {
      const int index = IndexOf(items, name);
      for (const auto& [kind, keys] : lines.items()) {
        index < 0 ? Skip(name, keys) : (this->*read)(index, kind, keys);
      }
    }
  }

  // Keys that move nothing here still count for the length.
  void Skip(const std::string& what, const Json& keys) {
    if (!keys.is_structured() || keys.empty()) return;
    leftOut_.insert("the keys of " + what);
    // Objects are searched deeper until a list is reached, whose entries are taken as keys. Only
    // the outermost name is noted.
    for (const Json& inner : keys) {
      if (keys.is_array()) TimeOf(inner);
      if (keys.is_object()) Skip(what, inner);
    }
  }

  float TimeOf(const Json& key) {
    // Times before 0 become 0. Only through here does the duration grow.
    const float time = std::max(FloatOf(Member(key, "time")), 0.0f);
    if (time > kLongestAnimation) throw std::runtime_error(animation_.name + " is far too long");
    animation_.duration = std::max(animation_.duration, time);
    return time;
  }

  // `column` says which of a key's values this line is, for the curves of version 4.
  template <class ValueOf>
  Timeline ReadLine(const Json& keys, int column, ValueOf valueOf, bool inShares = false) {
    Timeline line;
    for (const Json& key : keys) {
      // A time never goes back: after 0.5 a key at 0.3 also gets 0.5. The valueOf function is
      // called once per key, from first to last, and some callers count on that.
      const float earliest = line.keys.empty() ? 0 : line.keys.back().time;
      line.keys.push_back({std::max(TimeOf(key), earliest), valueOf(key)});
    }
    // A second pass, since a curve is worked out from the next key, too. The last key has none,
    // and its curve is ignored.
    for (size_t i = 0; const Json& key : keys) {
      if (++i < line.keys.size()) ReadWay(key, column, inShares, line.keys[i - 1], line.keys[i]);
    }
    return line;
  }

  void ReadWay(const Json& node, int column, bool inShares, Timeline::Key& key,
               const Timeline::Key& next) const {
    const Json& curve = Member(node, "curve");
    if (curve == "stepped") key.way = Way::Stepped;
    if (!curve.is_array() && !curve.is_number()) return;

    key.way = Way::Bezier;
    if (curve.is_number()) {
      key.handleOut = {FloatOf(curve), FloatOf(Member(node, "c2"))};
      key.handleIn = {FloatOf(Member(node, "c3"), 1), FloatOf(Member(node, "c4"), 1)};
    } else {
      const auto at = [&](int i) {
        // Version 4 lists four numbers for each column, so column 1 starts at number 4. Older
        // files have one curve for all columns.
        return FloatOf(Element(curve, i + (version4_ ? 4 * column : 0)));
      };
      key.handleOut = {at(0), at(1)};
      key.handleIn = {at(2), at(3)};
    }
    // Shares become true times and values. Between a key of 10 at 1 second and one of 20 at 3
    // seconds, a handle of 0.5 and 0.25 lands at 2 seconds and 12.5.
    for (Vec2* handle : {&key.handleOut, &key.handleIn}) {
      if (!version4_) handle->x = glm::mix(key.time, next.time, handle->x);
      if (!version4_ || inShares) handle->y = glm::mix(key.value, next.value, handle->y);
    }
  }

  void ReadBoneKeys(int bone, const std::string& name, const Json& keys) {
    const BoneKind* kind = std::ranges::find(kBoneKinds, name, &BoneKind::name);
    if (kind == std::end(kBoneKinds)) return Skip(name, keys);

    const auto add = [&](float BonePlace::*property, int column, std::string_view member) {
      std::optional<float> last;
      const auto valueOf = [&](const Json& key) {
        float value = FloatOf(FirstMember(key, {member, "angle"}), BonePlace().*property);
        // Older files mean the shorter turn: 350 after 10 becomes -10. The result is kept for the
        // next key, so that whole turns can add up.
        if (last && name == "rotate" && !version4_)
          value = *last + std::remainder(value - *last, 360);
        return *(last = value);
      };
      animation_.bones.push_back({bone, property, ReadLine(keys, column, valueOf)});
    };
    add(kind->first, 0, kind->second ? "x" : "value");
    if (kind->second) add(kind->second, 1, "y");
  }

  void ReadSlotKeys(int slot, const std::string& kind, const Json& keys) {
    if (kind == "attachment") {
      auto& shown = animation_.attachments.emplace_back(slot).shown.keys;
      for (const Json& key : keys) {
        // A name that the slot lacks gives -1, which hides it.
        shown.emplace_back(TimeOf(key),
                           IndexOf(rig_.slots[slot].attachments, TextOf(Member(key, "name"))));
      }
      std::ranges::stable_sort(shown, {}, &std::pair<float, int>::first);
    } else if (kind == "alpha") {
      const auto alphaOf = [](const Json& key) { return FloatOf(Member(key, "value")); };
      animation_.colors.push_back({slot, &Color::a, ReadLine(keys, 0, alphaOf)});
    } else if (kind == "color" || kind == "twoColor" || kind.starts_with("rgb")) {
      // An rgb line leaves the opacity to a separate line. The number of the channel is also the
      // column of its curve.
      for (int i = 0; i < (kind == "rgb" || kind == "rgb2" ? 3 : 4); ++i) {
        const auto channelOf = [i](const Json& key) {
          return ColorOf(FirstMember(key, {"color", "light"})).*kChannels[i];
        };
        animation_.colors.push_back({slot, kChannels[i], ReadLine(keys, i, channelOf)});
      }
    } else {
      Skip(kind, keys);
    }
  }

  void ReadReachKeys(const std::string& name, const Json& keys) {
    const int reach = IndexOf(rig_.reaches, name);
    if (reach < 0) return Skip(name, keys);
    Steps<int> bends;
    // Gathers the bends while ReadLine asks for the mix, so they are complete only after it.
    const auto mixOf = [&](const Json& key) {
      bends.keys.emplace_back(TimeOf(key), BoolOf(Member(key, "bendPositive"), true));
      return FloatOf(Member(key, "mix"), 1);
    };
    Timeline mix = ReadLine(keys, 0, mixOf);
    std::ranges::stable_sort(bends.keys, {}, &std::pair<float, int>::first);
    animation_.reaches.push_back({reach, std::move(mix), std::move(bends)});
  }

  void ReadDeformKeys(int slot, const std::string& name, const Json& node) {
    const Json& keys = node.is_object() ? Member(node, "deform") : node;
    const std::vector<Attachment>& worn = rig_.slots[slot].attachments;
    CountSearch(searched_, worn.size());
    // Sought by source rather than by name, so that the keys of a mesh also move its links. The
    // first one found is the attachment that deformsLike refers to.
    const auto moved =
        std::ranges::find(worn, DeformSource(skin_, name), &Attachment::deformSource);
    if (moved == worn.end() && IndexOf(worn, name) >= 0) return;  // another skin's is worn
    // Without keys there would be no shape, and Pose takes at least one for granted.
    if (moved == worn.end() || keys.empty()) return Skip(name, node);

    std::vector<SkeletonAnimation::DeformKeys::Shape> shapes;
    const auto addShape = [&](const Json& key) {
      const size_t first = std::max(IntOf(Member(key, "offset")), 0);
      shapes.push_back({first, NumbersOf(Member(key, "vertices"))});
      // The value of a key is the number of its shape: 0, 1, 2 and so on.
      return static_cast<float>(shapes.size() - 1);
    };
    // These numbers are not in the file, so even in version 4 the curves give their values as
    // shares.
    Timeline line = ReadLine(keys, 0, addShape, true);
    const int attachment = static_cast<int>(moved - worn.begin());
    animation_.deforms.push_back({slot, attachment, std::move(line), std::move(shapes)});
  }

  // The slots that are named go to their places; the others fill the gaps in their old order.
  void ReadDrawOrder(const Json& key) {
    // Every key becomes a list of all slots: with 100 slots, 20000 keys are the most for all
    // animations together.
    CheckProduct(++drawOrders_, rig_.slots.size());
    std::vector<int> order(rig_.slots.size(), -1);
    std::vector<bool> placed(order.size());
    for (const Json& move : Member(key, "offsets")) {
      const int slot = IndexOf(rig_.slots, TextOf(Member(move, "slot")));
      const int64_t place = int64_t{slot} + IntOf(Member(move, "offset"));
      // Refused are an unknown slot, one already moved, and a place that is outside or taken. The
      // test for an unknown slot guards the index after it.
      if (slot < 0 || placed[slot] || place < 0 || place >= std::ssize(order) ||
          order[place] >= 0) {
        leftOut_.insert("a change of order in " + animation_.name);
        continue;
      }
      order[place] = slot;
      placed[slot] = true;
    }
    // With four slots and slot 0 moved by 2, place 2 is taken, and the others fill the rest: 1, 2,
    // 0, 3. There are as many gaps as slots left, so the search stays within the list.
    for (int slot = 0; int& entry : order) {
      if (entry >= 0) continue;
      while (placed[slot]) ++slot;
      entry = slot++;
    }
    animation_.drawOrders.keys.emplace_back(TimeOf(key), std::move(order));
  }

  void ReadEvent(const Json& key) {
    const std::string name = TextOf(Member(key, "name"));
    CountSearch(searched_, Count(Member(file_, "events")));
    const Json& usual = Member(file_, "events", name);
    const auto value = [&](const char* member) -> const Json& {
      // Each value that the key leaves out comes from the event's entry in the file.
      return Member(Has(key, member) ? key : usual, member);
    };
    animation_.events.push_back(
        {TimeOf(key), name, IntOf(value("int")), FloatOf(value("float")), TextOf(value("string"))});
  }

  const Json& file_;
  std::string skin_;  // whose deform keys are read
  const Rig& rig_;
  LeftOut& leftOut_;
  const bool version4_;
  size_t drawOrders_ = 0;  // in all animations
  size_t searched_ = 0;
  SkeletonAnimation animation_;
};

}  // namespace

void ReadAnimations(const Json& file, Rig& rig, LeftOut& leftOut) {
  AnimationReader reader(file, rig, leftOut);
  for (const auto& [name, node] : Member(file, "animations").items()) {
    rig.animations.push_back(reader.Read(name, node));
  }
}

}  // namespace engine
