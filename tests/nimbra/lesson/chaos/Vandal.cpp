/*
 * Harms a JSON tree one blow at a time and tells in words what the blow did. Strike asks Somewhere
 * for a random place, then removes it or overwrites it. Spoiled supplies most of the new values,
 * and may borrow text from elsewhere in the tree or have Cut publish a shortened file. The choices
 * draw on one shared random source, so the order of the draws decides which harm a seed gives.
 */
#include "tests/nimbra/lesson/chaos/Vandal.h"

#include <array>
#include <climits>

#include "engine/io/Format.h"
#include "tests/stage/nimbra/Samples.h"

namespace nimbra {
namespace {

using namespace engine;
using Place = Json::json_pointer;

constexpr std::string_view kSamples = "http://samples.test/";

// Of these, a tree has some.
constexpr const char* kStarts[] = {"",
                                   "/config",
                                   "/config/lessons",
                                   "/config/lessons",
                                   "/config/lessons",
                                   "/config/words",
                                   "/config/book_pages",
                                   "/config/videos",
                                   "/ai_teachers/0/skinConfigs",
                                   "/ai_teachers/1/skinConfigs",
                                   "/ai_teachers/2/skinConfigs"};

}  // namespace

std::string Vandal::Strike(Json& tree) {
  const Place place = Somewhere(tree);
  // An empty pointer is the root, which Somewhere gives for a tree without children; nothing is
  // changed then.
  if (place.empty()) return {};
  Json& parent = tree.at(place.parent_pointer());
  // Of 24 throws, 0 to 7 drop the place, 8 takes a value from otherTypes, and 9 to 23 go to
  // Spoiled.
  const int kind = Pick(24);
  if (kind < 8) {
    // An array's erase by index returns nothing, so the count from an object's erase is cast away
    // to give both arms one type.
    parent.is_array() ? parent.erase(std::stoi(place.back())) : void(parent.erase(place.back()));
    return place.to_string() + " dropped; ";
  }

  const Json otherTypes[] = {
      nullptr,      true,          7, 0.5, "x", Json::array({7}), Json::array({{}}),
      {{"x", "y"}}, Json::object()};
  const Json spoiled = kind == 8 ? OneOf(otherTypes) : Spoiled(tree.at(place), tree);
  tree.at(place) = spoiled;
  return Format("{0} = {1}; ", place.to_string(), WriteJson(spoiled));
}

// Each level is as likely as the next, so that the many utterances do not get all the damage.
Place Vandal::Somewhere(const Json& tree) {
  // The empty start names the root, which exists in any tree, so the search for a start ends.
  Place place(OneOf(kStarts));
  while (!tree.contains(place)) place = Place(OneOf(kStarts));
  // Goes two steps down if it can, then further at even odds: "/config/words" may become
  // "/config/words/3/pic".
  for (int depth = 0; depth < 2 || Pick(2) == 0; ++depth) {
    const Json& node = tree.at(place);
    if (!node.is_structured() || node.empty() || (depth == 1 && Pick(8) == 0)) break;
    const int child = Pick(node.size());
    place /= node.is_array() ? std::to_string(child) : std::next(node.begin(), child).key();
  }
  return place;
}

// Of the same type, which the course start can't refuse.
Json Vandal::Spoiled(const Json& value, const Json& tree) {
  if (value.is_structured()) return value.is_array() ? Json::array() : Json::object();
  if (!value.is_string()) return OneOf(std::array{-1, 0, 99, INT_MAX});

  const std::string text = TextOf(value);
  if (text.starts_with(kSamples) && Pick(4) != 0) return Pick(2) ? text + ".gone" : Cut(text);
  if (Contains(text, "Module") && Pick(2) == 0) {
    const Json sample = ReadSample("lessons/" + SampleLessons().at(Pick(2)) + ".json");
    return OneOf(Member(sample, "config", "lessons")).at("session_name");
  }
  // Some other text of the tree: a picture in place of a sound.
  const Json& other = tree.at(Somewhere(tree));
  if (other.is_string() && Pick(2) == 0) return other;
  return OneOf(std::array{"", " ", "-1", "99", "2147483648", "x", "../..", "{0}", "mix", "汉"});
}

// The address of that file's beginning.
std::string Vandal::Cut(const std::string& address) {
  const std::string path = address.substr(kSamples.size());
  const std::string bytes = ReadFile(Samples() / path).value_or("");
  // Pick stays below the size, so a file with content loses at least its last byte.
  return publish_("cut/" + path, bytes.substr(0, Pick(bytes.size())));
}

}  // namespace nimbra
