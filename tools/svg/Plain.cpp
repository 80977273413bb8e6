/*
 * Rewrites an SVG drawing into a simpler, uniform form. Plain puts in the values of entities, and
 * a Cleaner parses the result and changes that one tree pass by pass. Style sheets and style
 * attributes are turned into attributes where our tools need them, hidden elements go, clones
 * become copies, and ids are prefixed or dropped. The order in Clean matters, as passes rely on
 * names, ids or attributes that earlier ones have left. A fault throws with a line number.
 */
#include "tools/svg/Plain.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <functional>
#include <map>
#include <regex>
#include <set>
#include <sstream>
#include <stdexcept>
#include <string_view>
#include <vector>

namespace svg {
namespace {

using Declarations = std::map<std::string, std::string>;  // values by their property

struct Rule {
  std::string selector;
  Declarations declarations;
};

// What our tools read or change; all else may stay in the style.
const std::set<std::string> kAttributes{
    "fill",    "fill-rule", "stroke",     "stroke-width", "stroke-linecap", "stroke-linejoin",
    "display", "opacity",   "stop-color", "clip-path"};

const std::set<std::string_view> kNotes{"metadata", "title", "desc", "script", "foreignObject"};

const std::set<std::string_view> kOfTheTop{"width",   "height", "viewBox", "preserveAspectRatio",
                                           "version", "id",     "x",       "y"};

// ReplaceClones settles one clone a round. Copies may hold clones in turn, ten of ten of ten, so
// the count needs a bound.
constexpr int kMostClones = 10'000;

std::string Trimmed(std::string_view text) {
  const size_t first = text.find_first_not_of(" \t\r\n");
  if (first == text.npos) return {};
  return std::string(text.substr(first, text.find_last_not_of(" \t\r\n") + 1 - first));
}

// Pieces are trimmed and empty ones left out, so " a, ,b" split at commas gives "a" and "b". The
// last piece has no separator after it, hence the bound on what is cut off.
void ForEachPiece(std::string_view text, char separator, const auto& take) {
  while (!text.empty()) {
    const size_t end = std::min(text.find(separator), text.size());
    if (const std::string piece = Trimmed(text.substr(0, end)); !piece.empty()) take(piece);
    text.remove_prefix(std::min(end + 1, text.size()));
  }
}

// Of current editors, which write a plain colour before each such value.
bool IsUnknown(std::string_view value) {
  constexpr std::string_view kFunctions[] = {"color(", "color-mix(", "light-dark(", "var(", "lab(",
                                             "lch(",   "oklab(",     "oklch(",      "hwb("};
  return std::ranges::any_of(kFunctions, [&](auto begin) { return value.starts_with(begin); });
}

// "fill:#fff; stroke:none".
Declarations Read(std::string_view style) {
  Declarations declarations;
  ForEachPiece(style, ';', [&](const std::string& piece) {
    const size_t colon = std::min(piece.find(':'), piece.size());
    std::string value = Trimmed(piece.substr(std::min(colon + 1, piece.size())));
    value = Trimmed(value.substr(0, value.find("!important")));
    // Passing over an unknown value keeps the plain one before it: "fill:#f00; fill:color(...)"
    // leaves #f00. Otherwise a repeated property overwrites the earlier one.
    if (!IsUnknown(value)) declarations[Trimmed(piece.substr(0, colon))] = value;
  });
  return declarations;
}

// With what `<!ENTITY st0 "fill:#E5004F;">` declares in place of each "&st0;". Only once: entities
// that hold others could grow without end.
std::string WithEntities(const std::string& text) {
  constexpr std::string_view kDeclaration = "<!ENTITY";
  std::map<std::string, std::string> values;
  size_t from = 0;
  for (size_t at; (at = text.find(kDeclaration, from)) != text.npos;) {
    at += kDeclaration.size();
    const size_t open = std::min(text.find_first_of("\"'", at), text.size());
    const size_t close = text.find(text[open], open + 1);
    if (close == text.npos) break;
    values['&' + Trimmed(text.substr(at, open - at)) + ';'] =
        text.substr(open + 1, close - open - 1);
    from = close;
  }

  // Everything up to the last declaration is copied as it is, so the declared values themselves
  // are not searched.
  std::string whole = text.substr(0, from);
  for (size_t next; from < text.size(); from = next) {
    next = std::min(text.find('&', from + 1), text.size());
    std::string_view piece = std::string_view(text).substr(from, next - from);
    // Without a ";" this is npos + 1, so 0, and the empty key matches nothing, as every key begins
    // with "&". Undeclared ones such as "&amp;" stay for the parser.
    const size_t end = piece.find(';') + 1;
    if (const auto value = values.find(std::string(piece.substr(0, end))); value != values.end()) {
      whole += value->second;
      piece.remove_prefix(end);
    }
    whole += piece;
  }
  return whole;
}

class Cleaner {
 public:
  Cleaner(const std::string& text, const std::string& name) : text_(text), name_(name) {
    std::ranges::replace_if(
        name_, [](unsigned char c) { return !std::isalnum(c); }, '-');
    // The parser is given a C string, so a text with a zero byte in it would be cut short there.
    if (text.find('<') == text.npos || text.find('\0') != text.npos)
      Fail(0, "this is another kind of file; save it as SVG from a drawing program");
    const pugi::xml_parse_result result = document_.load_string(text.c_str());
    if (!result)
      Fail(result.offset, std::string("this is no whole SVG file: ") + result.description());
    top_ = document_.document_element();
    // Has to come before the check, which would refuse "svg:svg".
    DropPrefix();
    if (top_.name() != std::string_view("svg")) Fail(0, "this is no SVG file");
  }

  // RemoveNotes makes each xlink:href a plain href, which ReplaceClones and NameParts look for.
  // Restyle needs all rules, so they are gathered first. Clones find their originals by id, so
  // they are replaced before NameParts changes ids. AddGroup comes after Restyle, so that what CSS
  // gave the top element moves into the group too. The document is moved out, so a Cleaner serves
  // once.
  pugi::xml_document Clean() {
    RemoveNotes(top_);
    ReadRules(top_);
    // Ranks are 0 for "path" or "*", 1 for a class and 2 for an id. Restyle lets later rules
    // overwrite earlier ones, so the more specific win, and the stable sort keeps the order of the
    // sheet among equals.
    std::ranges::stable_sort(rules_, {}, [](const Rule& rule) {
      return rule.selector.front() == '#' ? 2 : rule.selector.find('.') != std::string::npos;
    });
    Restyle(top_);
    ReplaceClones();
    NameParts();
    AddViewBox();
    AddGroup();
    return std::move(document_);
  }

 private:
  [[noreturn]] void Fail(ptrdiff_t offset, const std::string& why) const {
    // Counts the line breaks before the offset, clamped because pugixml answers -1 where it knows
    // none.
    const auto end = text_.begin() + std::clamp<ptrdiff_t>(offset, 0, std::ssize(text_));
    const auto line = 1 + std::count(text_.begin(), end, '\n');
    throw std::runtime_error("line " + std::to_string(line) + ": " + why);
  }

  void ForEach(const std::function<void(pugi::xml_node)>& visit) {
    // The nodes are gathered before any visit, so a visit may change them without disturbing the
    // walk. The search covers only what is below top_, which is therefore added by hand.
    std::vector<pugi::xml_node> nodes{top_};
    top_.find_node([&](pugi::xml_node node) {
      if (node.type() == pugi::node_element) nodes.push_back(node);
      return false;
    });
    std::ranges::for_each(nodes, visit);
  }

  // Some programs call every element "svg:path", or "ns0:path".
  void DropPrefix() {
    // For "svg:svg" this is "svg:". Without a colon npos + 1 is 0 and the prefix is empty.
    const std::string prefix(top_.name(), std::string_view(top_.name()).find(':') + 1);
    if (prefix.empty()) return;
    ForEach([&](pugi::xml_node node) {
      const std::string name = node.name();
      if (name.starts_with(prefix)) node.set_name(name.substr(prefix.size()).c_str());
    });
  }

  // Names with a prefix would need its declaration, which stays behind when shapes are taken out.
  void RemoveNotes(pugi::xml_node node) {
    for (pugi::xml_attribute attribute = node.first_attribute(); attribute;) {
      const std::string_view key = attribute.name();
      // A plain href gives way, or the renamed one would be its double. It may be the very next
      // attribute, so next is fetched only after it has gone.
      if (key == "xlink:href") node.remove_attribute("href");
      const pugi::xml_attribute next = attribute.next_attribute();
      if (key == "xlink:href") {
        attribute.set_name("href");
      } else if (key.find(':') != key.npos && key != "xml:space") {
        node.remove_attribute(attribute);
      }
      attribute = next;
    }
    for (pugi::xml_node child = node.first_child(); child;) {
      const pugi::xml_node next = child.next_sibling();
      const std::string_view kind = child.name();
      if (kind.find(':') != kind.npos || kNotes.contains(kind)) {
        node.remove_child(child);
      } else {
        if (kind == "a" || kind == "switch") child.set_name("g");
        RemoveNotes(child);
      }
      child = next;
    }
    const std::string_view picture = node.attribute("href").value();
    if (node.name() == std::string_view("image") && !picture.starts_with("data:"))
      Fail(node.offset_debug(),
           "the picture " + std::string(picture) + " is only linked; embed it in the drawing");
  }

  void ReadRules(pugi::xml_node node) {
    for (pugi::xml_node child = node.first_child(); child;) {
      const pugi::xml_node next = child.next_sibling();
      if (child.name() == std::string_view("style")) {
        std::string sheet;
        for (const pugi::xml_node part : child.children()) sheet += part.value();
        ReadSheet(sheet, child);
        node.remove_child(child);
      } else {
        ReadRules(child);
      }
      child = next;
    }
  }

  // ".cls-1, path {fill: #fff}". What begins with "@", such as a font, is passed over.
  void ReadSheet(std::string sheet, pugi::xml_node style) {
    for (size_t from; (from = sheet.find("/*")) != sheet.npos;) {
      const size_t to = sheet.find("*/", from + 2);
      sheet.erase(from, to == sheet.npos ? to : to + 2 - from);
    }
    for (size_t from = 0, open; (open = sheet.find('{', from)) != sheet.npos;) {
      const size_t end = std::min(sheet.find('}', open), sheet.size());
      const std::string selectors = sheet.substr(from, open - from);
      // Cuts off statements without braces: in "@import 'a.css'; .b {" only ".b" is left.
      ForEachPiece(std::string_view(selectors).substr(selectors.rfind(';') + 1), ',',
                   [&](const std::string& selector) {
                     if (selector.starts_with('@')) return;
                     // Fits compares an id, an element name and a class, and can't follow
                     // combinators, pseudo-classes or tests of attributes, so these stop the
                     // reading here.
                     if (selector.find_first_of(" >+~:[") != selector.npos)
                       Fail(style.offset_debug(), "the style rule \"" + selector +
                                                      "\" isn't understood; save the drawing with "
                                                      "attributes in place of CSS");
                     rules_.push_back({selector, Read(sheet.substr(open + 1, end - open - 1))});
                   });
      from = std::min(end + 1, sheet.size());
    }
  }

  static bool Fits(const std::string& selector, pugi::xml_node node) {
    if (selector == "*") return true;
    if (selector.front() == '#') return selector.substr(1) == node.attribute("id").value();
    // Without a dot this is the length, so "path" is compared whole with the element's name; for
    // ".cls" it is 0 and the element may be of any kind.
    const size_t dot = std::min(selector.find('.'), selector.size());
    if (dot > 0 && selector.substr(0, dot) != node.name()) return false;
    if (dot == selector.size()) return true;
    std::istringstream classes(node.attribute("class").value());
    for (std::string name; classes >> name;)
      if (selector.substr(dot + 1) == name) return true;
    return false;
  }

  // False for what is hidden.
  bool Restyle(pugi::xml_node node) {
    Declarations all;
    // From weak to strong: the sorted rules, then the style attribute. The outcome replaces plain
    // attributes, so fill="red" with a rule fill:green and style="fill:blue" ends as blue.
    for (const Rule& rule : rules_) {
      if (!Fits(rule.selector, node)) continue;
      for (const auto& [property, value] : rule.declarations) all[property] = value;
    }
    for (const auto& [property, value] : Read(node.attribute("style").value()))
      all[property] = value;
    node.remove_attribute("style");
    node.remove_attribute("class");
    std::string rest;
    for (const auto& [property, value] : all) {
      if (kAttributes.contains(property)) {
        node.remove_attribute(property.c_str());
        node.append_attribute(property.c_str()) = value.c_str();
      } else if (!property.starts_with('-')) {
        rest += property + ':' + value + ';';
      }
    }
    if (!rest.empty()) node.append_attribute("style") = rest.c_str();

    for (pugi::xml_node child = node.first_child(); child;) {
      const pugi::xml_node next = child.next_sibling();
      if (child.type() == pugi::node_element && !Restyle(child)) node.remove_child(child);
      child = next;
    }
    // Read only now, when a display from CSS has become an attribute, so both spellings count. The
    // caller removes a hidden child; for the top element Clean ignores the answer.
    const bool isSeen = node.attribute("display").value() != std::string_view("none");
    node.remove_attribute("display");
    return isSeen;
  }

  void ReplaceClones() {
    for (int clones = 0; clones < kMostClones; ++clones) {
      std::string_view id;
      pugi::xml_node original;
      // Finds the first clone in document order that doesn't show a symbol; clones of symbols
      // stay. The search stops there, so id and original belong to the clone found. One that links
      // to nothing counts as found too, and is removed below.
      pugi::xml_node clone = top_.find_node([&](pugi::xml_node node) {
        if (node.name() != std::string_view("use")) return false;
        id = node.attribute("href").value();
        original = id.size() < 2 ? pugi::xml_node() : top_.find_node([&](pugi::xml_node other) {
          return other.attribute("id").value() == id.substr(1);
        });
        return original.name() != std::string_view("symbol");
      });
      if (!clone) return;
      // A clone of itself or of an element around it would hold itself again in each copy, so it
      // is dropped.
      bool isWithin = false;
      for (pugi::xml_node around = clone; around; around = around.parent())
        isWithin = isWithin || around == original;
      if (!original || isWithin) {
        clone.parent().remove_child(clone);
        continue;
      }
      std::ostringstream place;
      // SVG applies x and y inside the clone's own transform: "scale(2)" with x="10" y="5" gives
      // "scale(2) translate(10 5)".
      place << clone.attribute("transform").value() << " translate("
            << clone.attribute("x").as_double() << ' ' << clone.attribute("y").as_double() << ')';
      clone.set_name("g");
      for (const char* name : {"href", "x", "y", "width", "height", "transform"})
        clone.remove_attribute(name);
      clone.append_attribute("transform") = place.str().c_str();
      pugi::xml_node copy = clone.append_copy(original);
      copy.remove_attribute("id");
      // Only the original keeps its ids, so that copies don't double them. Answering false makes
      // the walk go on to every node below the copy.
      copy.find_node([](pugi::xml_node node) { return node.remove_attribute("id"), false; });
      if (clone.parent().name() != std::string_view("clipPath")) continue;
      // Such a path can't hold a group, only the shape itself.
      place << ' ' << copy.attribute("transform").value();
      // The copy takes the place of the group, so it needs the joined transform, the clone's first
      // and its own last, and those attributes of the group that it doesn't set itself.
      copy.remove_attribute("transform");
      copy.append_attribute("transform") = place.str().c_str();
      for (const pugi::xml_attribute inherited : clone.attributes())
        if (!copy.attribute(inherited.name())) copy.append_copy(inherited);
      clone.parent().insert_move_before(copy, clone);
      clone.parent().remove_child(clone);
    }
    Fail(0, "its clones hold too many others");
  }

  // Each id makes a part that can move. Programs give one to everything.
  void NameParts() {
    static const std::regex kReference(R"(url\(['"]?#([^)'"]+)['"]?\))");
    std::set<std::string> needed;
    // References are gathered and renamed first, as one may stand before or after the element it
    // names; only the second walk touches the ids. With the name "cat", url(#a) becomes
    // url(#cat-a).
    ForEach([&](pugi::xml_node node) {
      for (pugi::xml_attribute attribute : node.attributes()) {
        const std::string value = attribute.value();
        if (attribute.name() == std::string_view("href") && value.starts_with('#')) {
          needed.insert(value.substr(1));
          attribute = ("#" + name_ + "-" + value.substr(1)).c_str();
        }
        if (value.find("url(") == value.npos) continue;
        for (std::sregex_iterator at(value.begin(), value.end(), kReference), end; at != end; ++at)
          needed.insert(at->str(1));
        attribute = std::regex_replace(value, kReference, "url(#" + name_ + "-$1)").c_str();
      }
    });
    static const std::regex kGiven(  // such as "path12-3"
        R"((svg|layer|g|path|rect|circle|ellipse|line|poly\w+|tspan|text|image|use|a)\d+(-\d+)*)");
    ForEach([&](pugi::xml_node node) {
      pugi::xml_attribute id = node.attribute("id");
      // An id in use gets the same prefix as its references, even "path12". One not in use goes if
      // it matches the pattern, and stays unchanged if it is like "left-arm".
      if (needed.contains(id.value())) {
        id = (name_ + "-" + id.value()).c_str();
      } else if (std::regex_match(id.value(), kGiven)) {
        node.remove_attribute(id);
      }
    });
  }

  // Without one it is as large as the drawing, or 512 x 512.
  void AddViewBox() {
    std::string box = top_.attribute("viewBox").value();
    std::ranges::replace(box, ',', ' ');
    // A side given in percent comes back as 0 and is refused below.
    if (box.empty()) box = "0 0 " + Units("width") + ' ' + Units("height");
    std::istringstream numbers(box);
    double left = 0, top = 0, width = 0, height = 0;
    numbers >> left >> top >> width >> height;
    if (!numbers || std::min(width, height) <= 0)
      Fail(top_.offset_debug(), "the drawing needs a viewBox like \"0 0 512 512\"");
    // The default namespace may be missing where the elements had a prefix. Removing before
    // appending leaves exactly one.
    top_.remove_attribute("xmlns");
    top_.append_attribute("xmlns") = "http://www.w3.org/2000/svg";
    top_.remove_attribute("viewBox");
    top_.append_attribute("viewBox") = box.c_str();
  }

  std::string Units(const char* side) const {
    static const std::map<std::string_view, double> kUnits{
        {"mm", 96 / 25.4}, {"cm", 96 / 2.54}, {"in", 96}, {"pt", 96 / 72.0}, {"pc", 16}};
    const std::string_view value = top_.attribute(side).as_string("512");
    if (value.ends_with('%')) return "0";
    // The last two characters name the unit, at 96 to the inch: "10mm" is 10 * 96 / 25.4, about
    // 37.8. "px" isn't in the table and counts as 1, like a bare number.
    const auto unit = kUnits.find(value.substr(value.size() - std::min<size_t>(value.size(), 2)));
    std::ostringstream number;
    number << std::strtod(value.data(), nullptr) * (unit == kUnits.end() ? 1 : unit->second);
    return number.str();
  }

  // A group takes over what the shapes inherit from the top element.
  void AddGroup() {
    // The group starts out beside top_, as inside it the loop that moves the children would come
    // upon the group itself.
    pugi::xml_node group = document_.append_child("g");
    for (pugi::xml_attribute attribute = top_.first_attribute(); attribute;) {
      const pugi::xml_attribute next = attribute.next_attribute();
      const std::string_view key = attribute.name();
      if (!kOfTheTop.contains(key) && !key.starts_with("data-") && !key.starts_with("xml")) {
        group.append_copy(attribute);
        top_.remove_attribute(attribute);
      }
      attribute = next;
    }
    if (group.first_attribute()) {
      while (top_.first_child()) group.append_move(top_.first_child());
      top_.append_move(group);
    } else {
      document_.remove_child(group);
    }
  }

  // Only referred to, so the text has to outlive the Cleaner. In Plain it is a temporary that
  // lasts until the end of the statement, just long enough for Clean.
  const std::string& text_;
  std::string name_;  // as it can stand in an id
  pugi::xml_document document_;
  pugi::xml_node top_;
  std::vector<Rule> rules_;
};

}  // namespace

pugi::xml_document Plain(const std::string& text, const std::string& name) {
  return Cleaner(WithEntities(text), name).Clean();
}

}  // namespace svg
