/*
 * Builds a tree of objects from an XML screen file, in two passes. The first walks the elements,
 * makes the objects, sets their own attributes at once and adds the components, but only queues
 * the components' nodes. The second sets the queued fields, when every object that a link may name
 * exists, and then refuses links that are still open. A part is another file read onto the same
 * object, with a Scope of its own for its parameters. Faults travel as exceptions, gathering
 * attribute and place on the way, up to Instantiate, which logs them and gives null.
 */
#include "engine/screen/Screen.h"

#include <algorithm>
#include <cctype>
#include <deque>
#include <string_view>

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"
#include "engine/screen/ComponentTypes.h"
#include "engine/screen/ScreenFile.h"

namespace engine {
namespace {

// Bounds for files that come in bundles: a part that uses itself must not take the app with it.
constexpr int kDeepestNesting = 100;
constexpr size_t kMostElements = 10'000;  // the nodes of models count too
// Parameters can use one another, so values can grow fast: ten that each hold the one before twice
// make it 1024 times as long.
constexpr size_t kLongestValue = 1 << 14;
constexpr size_t kMostText = 1 << 19;  // of all values, each as often as it is used

// --- The attributes of an object ---

template <class T>
T Value(std::string_view text, const FieldContext& context) {
  T value{};
  ReadField(value, text, context);
  return value;
}

// "top-left", "x,y" or "minX,minY,maxX,maxY", in shares of a rectangle.
Vec4 Shares(std::string_view text) {
  static const std::map<std::string_view, Vec4> kNamed = {
      {"top-left", {0, 1, 0, 1}},    {"top", {.5, 1, .5, 1}},      {"top-right", {1, 1, 1, 1}},
      {"left", {0, .5, 0, .5}},      {"center", {.5, .5, .5, .5}}, {"right", {1, .5, 1, .5}},
      {"bottom-left", {0, 0, 0, 0}}, {"bottom", {.5, 0, .5, 0}},   {"bottom-right", {1, 0, 1, 0}},
      {"fill", {0, 0, 1, 1}}};
  if (const auto named = kNamed.find(text); named != kNamed.end()) return named->second;
  const std::vector<float> n = ReadNumbers(text);
  if (n.size() != 2 && n.size() != 4) throw std::runtime_error("wants a side, 2 or 4 numbers");
  // Two numbers serve as both corners: "0.5,1" gives {0.5, 1, 0.5, 1}, a point. With four, the
  // last two are the upper corner.
  return {n[0], n[1], n[n.size() - 2], n.back()};
}

void SetAnchor(std::string_view text, const FieldContext& context) {
  const Vec4 shares = Shares(text);
  const Vec2 min(shares.x, shares.y), max(shares.z, shares.w);
  context.object.SetAnchors(min, max);
  // Keeps the size on an axis where the anchors meet and clears it where they stretch: with
  // "0,0,1,0" a size delta of (100, 40) becomes (0, 40). "size" and "margin" are set later and can
  // still change it.
  context.object.SetSizeDelta(context.object.SizeDelta() * Vec2(glm::equal(min, max)));
}

void SetPlace(std::string_view text, const FieldContext& context) {
  const Vec3 place = Value<Vec3>(text, context);
  context.object.SetLocalPosition(place);
  // The call before gives z; this one has the last word on x and y.
  context.object.SetAnchoredPosition(Vec2(place));
}

void SetMargin(std::string_view text, const FieldContext& context) {
  const Vec4 margin = Value<Vec4>(text, context);  // left, bottom, right, top
  // Margins count inwards, so the upper corner's are negated: "10,20,30,40" gives the offsets (10,
  // 20) and (-30, -40).
  context.object.SetOffsets({margin.x, margin.y}, {-margin.z, -margin.w});
}

void SetScale(std::string_view text, const FieldContext& context) {
  const std::vector<float> n = ReadNumbers(text);
  // "2" scales all three axes, "2,3" leaves z at 1, and anything else is read as a Vec3.
  context.object.SetLocalScale(n.size() == 1   ? Vec3(n[0])
                               : n.size() == 2 ? Vec3(n[0], n[1], 1)
                                               : Value<Vec3>(text, context));
}

void SetRotation(std::string_view text, const FieldContext& context) {
  const std::vector<float> n = ReadNumbers(text);
  context.object.SetLocalEuler(n.size() == 1 ? Vec3(0, 0, n[0]) : Value<Vec3>(text, context));
}

void SetLayer(std::string_view text, const FieldContext& context) {
  const int layer = LayerNamed(std::string(text));
  if (layer < 0) throw std::runtime_error("there is no layer " + std::string(text));
  // Reaches what a part's file has already made below the object. Children written in the same
  // node are made after its attributes are set, so they are not in the subtree yet.
  for (SceneObject* object : context.object.Subtree()) object->layer = layer;
}

struct ObjectAttribute {
  const char* name;
  void (*set)(std::string_view text, const FieldContext&);
};

// In the order in which they are set, whatever their order in the file.
constexpr ObjectAttribute kObjectAttributes[] = {
    {"name", [](auto text, auto& c) { c.object.name = text; }},
    {"anchor", SetAnchor},
    {"pivot", [](auto text, auto& c) { c.object.SetPivot(Vec2(Shares(text))); }},
    {"size", [](auto text, auto& c) { c.object.SetSizeDelta(Value<Vec2>(text, c)); }},
    {"at", SetPlace},
    {"margin", SetMargin},
    {"scale", SetScale},
    {"rotation", SetRotation},
    {"layer", SetLayer},
    {"active", [](auto text, auto& c) { c.object.SetActive(Value<bool>(text, c)); }},
    {"persistent", [](auto text, auto& c) { c.object.persistent = Value<bool>(text, c); }},
};

// Tells an object's attributes from a component's fields and a part's parameters, which can stand
// in the same node.
bool IsObjectAttribute(std::string_view name) {
  return std::any_of(std::begin(kObjectAttributes), std::end(kObjectAttributes),
                     [name](const ObjectAttribute& known) { return known.name == name; });
}

// --- The reader ---

class ScreenReader {
 public:
  explicit ScreenReader(Assets& assets) : assets_(assets) {}

  void Read(const std::string& path, SceneObject& top) {
    ReadFile(path, top, {}, {});
    // Links need every object to exist. A part's own values come first, so its user's win.
    for (const Setting& setting : settings_) SetFields(setting);
    // Waits until all fields are set, since a later setting may fill the link. The pointers hold
    // because settings_ no longer grows by now.
    for (const Setting* setting : incomplete_) RefuseMissingLink(*setting);
  }

 private:
  struct Scope;
  // Where a file is used as a part.
  struct User {
    const Scope* scope = nullptr;
    pugi::xml_node node;
  };
  // One use of a file.
  struct Scope {
    std::shared_ptr<ScreenFile> file;
    SceneObject& top;
    User user;
    Parameters parameters = {};
  };
  struct Setting {
    const Scope& scope;
    pugi::xml_node node;
    Component& component;
    // True where the node also describes the object; SetFields then passes over the object's
    // attributes.
    bool sharesNodeWithObject;
  };

  void ReadFile(const std::string& path, SceneObject& object, const Parameters& given, User user) {
    Scope& scope = scopes_.emplace_back(Scope{assets_.Get<ScreenFile>(path), object, user});
    for (pugi::xml_attribute entry : scope.file->Top().child("Parameters").attributes()) {
      // An entry can use those above it. These defaults are worked out before the given values
      // arrive: with a="1" and b="$a", a user who gives a="2" still gets b as 1.
      scope.parameters[entry.name()] = Expand(entry.value(), scope);
    }
    // Given values were already expanded in the user's scope, so a $name in them meant the user's
    // parameter. A name that the file does not declare is refused.
    for (const auto& [name, value] : given) {
      if (!scope.parameters.contains(name)) {
        throw std::runtime_error(path + " has no parameter " + name);
      }
      scope.parameters[name] = value;
    }
    At(scope, scope.file->Top(), [&] { ReadObject(scope, scope.file->Top(), object); });
  }

  void ReadObject(const Scope& scope, pugi::xml_node node, SceneObject& object) {
    // Parts and children both come through here, so a part that uses itself stops at the 101st
    // level.
    if (++depth_ > kDeepestNesting) throw std::runtime_error("nested too deeply");
    const std::string_view kind = node.name();
    if (IsPart(kind)) {
      std::string path(kind);
      std::replace(path.begin(), path.end(), '.', '/');
      // "Menu.Button" reads Menu/Button onto this same object. It goes first, so that the
      // attributes and children of the using node are applied on top of the part's.
      ReadFile(path, object, OtherAttributes(scope, node), {&scope, node});
    } else if (kind != "Object" && kind != "Inside") {
      settings_.push_back({scope, node, ComponentOn(object, kind), true});
    } else if (const Parameters unknown = OtherAttributes(scope, node); !unknown.empty()) {
      throw std::runtime_error("an object has no attribute " + unknown.begin()->first);
    }

    for (const ObjectAttribute& attribute : kObjectAttributes) {
      const pugi::xml_attribute given = node.attribute(attribute.name);
      // For Inside, the name says which object to find, and must not rename it.
      if (!given || (kind == "Inside" && attribute.name == std::string_view("name"))) continue;
      Naming(given, [&] { attribute.set(Expand(given.value(), scope), Context(scope, object)); });
    }
    for (pugi::xml_node child : node.children()) {
      At(scope, child, [&] { ReadChild(scope, child, object); });
    }
    // Not reached after a fault, which does no harm: an exception ends the whole reading.
    --depth_;
  }

  void ReadChild(const Scope& scope, pugi::xml_node node, SceneObject& parent) {
    // Counts each child node before anything is made for it, Parameters included.
    Count(1);
    if (node.type() != pugi::node_element) throw std::runtime_error("stray text");
    const std::string_view kind = node.name();
    // ReadFile has already read these. Anywhere else the word is taken for a component's name.
    if (kind == "Parameters" && node.parent() == scope.file->Top()) return;

    if (kind == "Inside") {
      const std::string name = Expand(node.attribute("name").value(), scope);
      // Goes on in an object that exists already, such as one made by a part, looked up from the
      // parent and not from the file's top.
      ReadObject(scope, node, FieldContext{parent, parent, assets_}.Link(name));
    } else if (kind == "Object" || IsPart(kind) || node.attribute("name")) {
      // With Inside, a flat file can make a tree of any depth.
      if (DepthOf(parent) > kDeepestNesting) throw std::runtime_error("nested too deeply");
      // A component with a name gets an object of its own, one without goes onto the parent. The
      // object is called after its element until the "name" attribute is set.
      ReadObject(scope, node, *SceneObject::Make(std::string(kind), &parent));
    } else if (node.first_child()) {
      throw std::runtime_error(std::string(kind) + " needs a name to have children");
    } else {
      settings_.push_back({scope, node, ComponentOn(parent, kind), false});
    }
  }

  // An object carries one component of each type: naming it again changes the one that is there.
  Component& ComponentOn(SceneObject& object, std::string_view kind) const {
    const ComponentTypes::Type* type = Service<ComponentTypes>().Find(kind);
    if (!type)
      throw std::runtime_error("there is no component " + std::string(kind) +
                               "; is it in a table of those that screens may name?");
    // Any assets but the built-in ones count as a bundle, and get only the marked types.
    if (!type->inBundles && &assets_ != &BuiltIn()) {
      throw std::runtime_error("a bundle may not hold the component " + std::string(kind));
    }
    // Compares exact types, so a component of a derived class does not count as the one named.
    for (const auto& owned : object.Components()) {
      if (Component& component = *owned; typeid(component) == *type->info) return component;
    }
    return *object.Add(type->make);
  }

  void SetFields(const Setting& setting) {
    const Fields fields(setting.component);
    const FieldContext context = Context(setting.scope, *setting.component.object);
    for (pugi::xml_attribute attribute : setting.node.attributes()) {
      const std::string_view name = attribute.name();
      if (setting.sharesNodeWithObject && IsObjectAttribute(name)) continue;
      const auto set = [&] {
        const std::string text = Expand(attribute.value(), setting.scope);
        // "enabled" belongs to every component and is no field, so it is handled before the fields
        // are asked.
        if (name == "enabled") return setting.component.SetEnabled(Value<bool>(text, context));
        const int children = context.object.ChildCount();
        fields.Read(name, text, context);
        // A field can make objects, as a model does. The whole subtree is counted then, so objects
        // counted before count again.
        if (context.object.ChildCount() > children) Count(context.object.Subtree().size());
      };
      // Naming lies inside At, so that the message has the attribute's name before the file and
      // line are added.
      At(setting.scope, setting.node, [&] { Naming(attribute, set); });
    }
    if (!fields.MissingLink().empty()) incomplete_.push_back(&setting);
  }

  // What a part leaves open its user may have set by now.
  void RefuseMissingLink(const Setting& setting) const {
    const std::string_view link = Fields(setting.component).MissingLink();
    if (link.empty()) return;
    Refuse(setting.scope, setting.node,
           TypeName(typeid(setting.component)) + " needs " + std::string(link));
  }

  void Count(size_t elements) {
    // Adds first and then compares: 10,000 elements pass, one more does not.
    if ((elements_ += elements) > kMostElements) throw std::runtime_error("too many elements");
  }

  static int DepthOf(const SceneObject& object) {
    return object.Parent() ? 1 + DepthOf(*object.Parent()) : 0;
  }

  // A dot marks a part, as it stands for the slash in the file's path.
  static bool IsPart(std::string_view kind) { return kind.find('.') != kind.npos; }

  FieldContext Context(const Scope& scope, SceneObject& object) const {
    return {object, scope.top, assets_};
  }

  Parameters OtherAttributes(const Scope& scope, pugi::xml_node node) {
    Parameters others;
    for (pugi::xml_attribute attribute : node.attributes()) {
      if (IsObjectAttribute(attribute.name())) continue;
      // Expanded here, in the scope of the file where the node stands, before a part's file is
      // opened.
      others[attribute.name()] = Expand(attribute.value(), scope);
    }
    return others;
  }

  // Replaces each $name by the file's parameter or the theme's; $$ is a dollar sign.
  std::string Expand(std::string_view text, const Scope& scope) {
    std::string expanded;
    for (size_t dollar; (dollar = text.find('$')) != text.npos;) {
      expanded += text.substr(0, dollar);
      text.remove_prefix(dollar + 1);
      size_t length = 0;
      while (length < text.size() && std::isalnum(static_cast<uint8_t>(text[length]))) ++length;
      // For "$$5" the second dollar is dropped here and one is written below, which gives "$5". A
      // dollar before any other sign, as in "$ 5", stays as it is.
      if (length == 0 && text.starts_with('$')) text.remove_prefix(1);
      expanded += length == 0 ? "$" : Parameter(text.substr(0, length), scope);
      // What was put in is not searched again, so a dollar sign within a parameter's value is
      // plain text.
      text.remove_prefix(length);
      if (expanded.size() > kLongestValue) throw std::runtime_error("the value is too long");
    }
    expanded += text;
    // Sums over the whole reading, so a short value used very often meets this bound too.
    if ((text_ += expanded.size()) > kMostText) throw std::runtime_error("too much text");
    return expanded;
  }

  static const std::string& Parameter(std::string_view name, const Scope& scope) {
    // The file's own parameters come first and hide the theme's of the same name.
    for (const Parameters* known :
         {&scope.parameters, &std::as_const(Service<Theme>().parameters)}) {
      if (const auto found = known->find(name); found != known->end()) return found->second;
    }
    throw std::runtime_error("there is no parameter " + std::string(name));
  }

  // These two say where a fault lies: in which attribute, and in which line of which file.
  template <class Step>
  static void Naming(pugi::xml_attribute attribute, Step step) {
    try {
      step();
    } catch (const std::exception& error) {
      throw std::runtime_error(std::string(attribute.name()) + ": " + error.what());
    }
  }

  template <class Step>
  static void At(const Scope& scope, pugi::xml_node node, Step step) {
    try {
      step();
    } catch (const ScreenError&) {
      // Already carries its place. Each At further out would otherwise add its own to the message.
      throw;
    } catch (const std::exception& error) {
      Refuse(scope, node, error.what());
    }
  }

  // A part's value may be its user's, so it is told where that one stands, too.
  [[noreturn]] static void Refuse(const Scope& scope, pugi::xml_node node, std::string why) {
    // Climbs from the part to its user, and on to that one's user, until the file that was asked
    // for, which has none.
    for (User user = scope.user; user.scope; user = user.scope->user) {
      const std::string place = user.scope->file->PlaceOf(user.node);
      if (why.find(place) == why.npos) why += ", used by " + place;  // it may use itself
    }
    scope.file->Refuse(node, why);
  }

  Assets& assets_;
  // A deque, because settings and users keep references to scopes, which must stay valid while
  // more are added. Each scope also holds its file, to which the queued nodes belong.
  std::deque<Scope> scopes_;
  std::vector<Setting> settings_;
  std::vector<const Setting*> incomplete_;
  int depth_ = 0;
  size_t elements_ = 0;
  size_t text_ = 0;
};

}  // namespace

Found<SceneObject> Instantiate(const std::string& path, SceneObject* parent, Assets& assets) {
  // The object is named after the last piece of the path: "Scenes/Menu" gives "Menu". Without a
  // slash, npos + 1 is 0 and the whole path is taken.
  Draft draft(path.substr(path.rfind('/') + 1), parent);
  try {
    ScreenReader(assets).Read(path, draft.Root());
  } catch (const std::exception& error) {
    LogError(error.what());
    // Leaves without Finish, so a half-read screen is not handed out.
    return nullptr;
  }
  return Found(draft.Finish());
}

bool ScreenExists(const std::string& path, Assets& assets) {
  // Asks only whether the file can be read, not whether it is well formed; Instantiate may still
  // give null.
  return assets.Read(path + ".xml").has_value();
}

int LayerNamed(const std::string& name) {
  const auto& layers = Service<Theme>().layers;
  const auto layer = layers.find(name);
  return layer == layers.end() ? -1 : layer->second;
}

}  // namespace engine
