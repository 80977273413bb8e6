/*
 * Reads sets of clips from a screen file and works out a track's value at a given time. Each
 * attribute of a Keys element becomes a track: its name picks a row of `kProperties`, which says
 * how numbers widen to four and how the result is written to an object. All values travel as Vec4,
 * so one way of blending serves positions, colours and switches alike. Links between clips are
 * checked once the whole set is read, and a set with a bad one is refused.
 */
#include "engine/motion/Clip.h"

#include <algorithm>
#include <cctype>

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/io/Format.h"
#include "engine/motion/Playhead.h"
#include "engine/screen/ScreenFile.h"

namespace engine {
namespace {

constexpr int kMostStates = 1'000;  // each link between them is searched in all

// What the numbers of a key mean when there are fewer than four.
Vec4 AsGiven(const std::vector<float>& n) { return {n[0], n.size() > 1 ? n[1] : 0, 0, 0}; }
// One number goes for all axes, so 2 is 2, 2, 2; two numbers leave z at 1.
Vec4 AsScale(const std::vector<float>& n) {
  return n.size() == 1 ? Vec4(n[0]) : Vec4(n[0], n[1], n.size() > 2 ? n[2] : 1, 0);
}
// Three numbers are x, y and z; otherwise the first is the turn about z, the one seen on a flat
// screen.
Vec4 AsAngles(const std::vector<float>& n) {
  return n.size() == 3 ? Vec4(n[0], n[1], n[2], 0) : Vec4(0, 0, n[0], 0);
}

void WriteColor(SceneObject& target, Vec4 v) {
  if (const auto graphic = target.Get<Graphic>()) graphic->color = {v.r, v.g, v.b, v.a};
}

// A CanvasGroup comes first, as it is there to fade the object; without one the Graphic's own
// alpha is used. An object with neither gets a CanvasGroup.
void WriteAlpha(SceneObject& target, Vec4 v) {
  Graphic* graphic = target.Get<CanvasGroup>() ? nullptr : target.Get<Graphic>();
  (graphic ? graphic->color.a : target.GetOrAdd<CanvasGroup>()->alpha) = v.x;
}

void WriteFill(SceneObject& target, Vec4 v) {
  if (const auto image = target.Get<Image>()) image->fillAmount = v.x;
}

constexpr struct Property {
  std::string_view name;
  void (*write)(SceneObject&, Vec4);
  Vec4 (*widen)(const std::vector<float>&) = AsGiven;
} kProperties[] = {
    {"at", [](SceneObject& o, Vec4 v) { o.SetAnchoredPosition(v); }},
    {"x",
     [](SceneObject& o, Vec4 v) {
       o.SetAnchoredPosition({v.x, o.AnchoredPosition().y});
     }},
    {"y",
     [](SceneObject& o, Vec4 v) {
       o.SetAnchoredPosition({o.AnchoredPosition().x, v.x});
     }},
    {"size", [](SceneObject& o, Vec4 v) { o.SetSizeDelta(v); }, AsScale},
    {"scale", [](SceneObject& o, Vec4 v) { o.SetLocalScale(Vec3(v)); }, AsScale},
    {"rotation", [](SceneObject& o, Vec4 v) { o.SetLocalEuler(v); }, AsAngles},
    {"active", [](SceneObject& o, Vec4 v) { o.SetActive(v.x != 0); }},
    {"color", WriteColor},
    {"alpha", WriteAlpha},
    {"fill", WriteFill},
};

Vec4 ReadValue(std::string_view text, const Property& property) {
  // True fills all four parts with 1 and false with 0; "active" looks at the first.
  if (text == "true" || text == "false") return Vec4(text == "true");
  // A name after the dollar sign stands for the theme's text, which is then read like text in the
  // file, so it may be a colour or numbers.
  if (text.starts_with('$')) {
    const Parameters& theme = Service<Theme>().parameters;
    if (const auto entry = theme.find(text.substr(1)); entry != theme.end()) text = entry->second;
  }
  // The sign is required, so digits alone remain a number.
  if (const auto color = Color::FromHex(text); color && text.starts_with('#')) {
    return {color->r, color->g, color->b, color->a};
  }
  const std::vector<float> numbers = ReadNumbers(text);
  if (numbers.empty()) throw std::runtime_error("a key needs a value");
  return property.widen(numbers);
}

// "0: 0; 0.4: 1.2,0.8 outBack"
Clip::Track ReadTrack(std::string target, std::string_view name, std::string_view keys) {
  const auto* property = std::ranges::find(kProperties, name, &Property::name);
  if (property == std::end(kProperties)) throw std::runtime_error("no such property");

  Clip::Track track{std::move(target), property->write};
  for (std::string_view item : SplitList(keys)) {
    const std::vector<std::string_view> halves = SplitList(item, ':');
    // An item without exactly one colon gets an empty time and so fails the same test as a time
    // that is not one number.
    const std::vector<float> time = ReadNumbers(halves.size() == 2 ? halves[0] : "");
    if (time.size() != 1) throw std::runtime_error("a key is time: value [easing]");
    // Equal times are allowed and make a jump: with "0: 0; 1: 1; 1: 5" the value at 1 is 5.
    if (!track.keys.empty() && time[0] < track.keys.back().time) {
      throw std::runtime_error("the keys are out of order");
    }
    std::string_view value = halves[1];
    const size_t space = value.rfind(' ');
    // Without a space, `space` is npos and adding 1 wraps to 0, so the whole value is tried as an
    // easing. In "1.2,0.8 outBack" the last word is an easing and is cut off; a last word that is
    // none stays part of the value.
    const std::optional<Ease> ease = EaseNamed(value.substr(space + 1));
    if (ease) value = value.substr(0, space);
    // "active" is never eased: anything but 0 counts as on, so a blend from 0 to 1 would switch it
    // on right after the first key.
    track.keys.push_back({time[0], ReadValue(value, *property),
                          name == "active" ? Ease::Hold : ease.value_or(Ease::InOutSine)});
  }
  if (track.keys.empty()) throw std::runtime_error("has no keys");
  return track;
}

void ReadTracks(const ScreenFile& file, pugi::xml_node node, Clip& clip) {
  for (pugi::xml_attribute attribute : node.attributes()) {
    const std::string name = attribute.name();
    if (name == "of") continue;
    try {
      clip.tracks.push_back(ReadTrack(node.attribute("of").value(), name, attribute.value()));
    } catch (const std::runtime_error& error) {
      // Refuse must not return here, since the line below takes the last track to be the one just
      // read.
      file.Refuse(node, name + ": " + error.what());
    }
    // The written length is only a minimum: a length of 1 with a key at 1.5 gives 1.5. Cues
    // stretch it in the same way.
    clip.length = std::max(clip.length, clip.tracks.back().keys.back().time);
  }
}

Clip ReadClip(const ScreenFile& file, pugi::xml_node node) {
  Clip clip{node.attribute("name").value(), node.attribute("length").as_float(),
            node.attribute("loop").as_bool(), node.attribute("next").value()};
  for (pugi::xml_node child : node.children()) {
    const std::string kind = child.name();
    if (kind == "Keys") {
      ReadTracks(file, child, clip);
    } else if (kind == "Cue") {
      clip.cues.push_back({child.attribute("time").as_float(), child.attribute("do").value()});
      clip.length = std::max(clip.length, clip.cues.back().time);
    } else {
      file.Refuse(child, "a clip holds Keys and Cue, not " + kind);
    }
  }
  // Put as a negation so that nan, which fails every comparison, is refused too.
  if (!(clip.length >= 0 && clip.length <= kLongestAnimation))
    file.Refuse(node, "no clip is that long");
  return clip;
}

ClipSet ReadClips(const ScreenFile& file) {
  ClipSet set{file.Top().attribute("start").value()};
  if (std::ranges::distance(file.Top().children()) > kMostStates) {
    file.Refuse(file.Top(), "too many clips");
  }
  for (pugi::xml_node node : file.Top().children()) {
    const std::string kind = node.name();
    if (kind == "Clip") {
      set.clips.push_back(ReadClip(file, node));
    } else if (kind == "Trigger") {
      set.triggers.push_back({node.attribute("name").value(), node.attribute("from").value(),
                              node.attribute("to").value()});
    } else {
      file.Refuse(node, "clips are Clip and Trigger, not " + kind);
    }
  }
  // Run after all clips are read, because a link may name a clip further down. A link that is not
  // written is skipped.
  const auto checkLinks = [&](pugi::xml_node node) {
    for (const char* link : {"start", "next", "from", "to"}) {
      const pugi::xml_attribute name = node.attribute(link);
      if (name && !set.Find(name.value())) {
        file.Refuse(node, std::string("no clip is named ") + name.value());
      }
    }
  };
  checkLinks(file.Top());
  for (pugi::xml_node node : file.Top().children()) checkLinks(node);
  return set;
}

}  // namespace

Vec4 Clip::Track::ValueAt(float time) const {
  const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
  // Before the first key its value holds. This needs at least one key, which ReadTrack makes sure
  // of.
  if (next == keys.begin()) return next->value;
  const Key& last = next[-1];
  if (next == keys.end()) return last.value;
  // The easing belongs to the key being approached. Between keys at 0 and 2, moment 0.5 gives a
  // share of 0.25 to ease. The divisor is above zero, as `time` is not before the last key but
  // before the next.
  const float way = Eased(next->ease, (time - last.time) / (next->time - last.time));
  return last.value + (next->value - last.value) * way;
}

std::shared_ptr<ClipSet> ClipSet::Load(Assets& assets, const std::string& path) {
  std::shared_ptr<ClipSet> set;
  // If reading throws, `set` is never assigned and stays null, which Animator takes as having no
  // clips.
  Guarded([&] { set = std::make_shared<ClipSet>(ReadClips(*ScreenFile::Load(assets, path))); });
  return set;
}

// The first clip of that name wins. The pointer leads into `clips`, so it holds only as long as
// the set lives and that list is not changed.
const Clip* ClipSet::Find(std::string_view name) const {
  for (const Clip& clip : clips) {
    if (EqualsIgnoringCase(clip.name, name)) return &clip;
  }
  return nullptr;
}

}  // namespace engine
