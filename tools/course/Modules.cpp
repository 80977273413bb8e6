#include "tools/course/Modules.h"

#include <algorithm>

#include "tools/course/Exercises.h"
#include "tools/course/Videos.h"

namespace course {
namespace {

// Numbers of words or pages; "today" and "studied" stand for those of such author.words.
Json Range(const Author& author, const Outline& entry) {
  const size_t pages = std::ranges::count(author.source.children, "page", &Outline::key) +
                       std::ranges::count(author.source.children, "book", &Outline::key);
  Json range = Json::array();
  for (const std::string& piece : Pieces(entry.value, " ,")) {
    const size_t before = range.size();
    for (size_t index = 0; index < std::max(author.words.size(), pages); ++index) {
      const std::string number = std::to_string(index);
      if (piece == number || (index < author.words.size() && piece == author.words[index].state)) {
        range.push_back(number);
      }
    }
    if (range.size() == before) entry.Fail("there is no word or page " + piece);
  }
  return range;
}

// Behind the key, where only a name, a number or a switch can stand.
bool HoldsWords(const Outline& entry) {
  return !entry.value.empty() &&
         (!entry.children.empty() || entry.value.find_first_of(" !?") != std::string::npos);
}

}  // namespace

Json Module(Author& author, const Outline& entry) {
  Json module{{"session_name", entry.value}};
  module.update(Members(author, entry));
  return module;
}

Json Members(Author& author, const Outline& parent) {
  Json members = Json::object();
  for (const Outline& entry : parent.children) {
    const std::string& key = entry.key;
    if (key.empty()) {
      entry.Fail("a row needs a key above it");
    } else if (members.contains(key == "only" ? "available_pages_range" : key) && key != "answer") {
      entry.Fail("there is a \"" + key + ":\" already");
    } else if (key == "only") {
      members["available_pages_range"] = Range(author, entry);
    } else if (key == "video" || key == "dub") {
      members.update(VideoMembers(author, entry));
    } else if (key == "ask") {
      members["exercises"].push_back(Exercise(author, entry));
    } else if (key == "answer") {
      const Json feedback =
          entry.Find("question") ? Members(author, entry) : author.Sentence(entry);
      std::string alternatives;
      for (const std::string& piece : Pieces(entry.value, ",")) alternatives += "," + piece;
      members["answer"].push_back({{"key", alternatives.erase(0, 1)}, {"Feedback", feedback}});
    } else if (key == "thumb_up" || key == "thumb_down") {
      members["answer"].push_back(Json{{key, author.Sentence(entry).front()}});
    } else if (HoldsWords(entry)) {
      entry.Fail("her words stand in rows of their own below \"" + key + ":\", as \"- Hello!\"");
    } else if (entry.value.empty()) {
      members[key] = author.Sentence(entry, key.ends_with("_array"));
    } else {
      const bool isSwitch = entry.value == "true" || entry.value == "false";
      members[key] = isSwitch ? Json(entry.value == "true") : Json(entry.value);
    }
  }
  return members;
}

}  // namespace course
