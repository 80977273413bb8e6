#include "tools/course/Modules.h"

#include <algorithm>
#include <map>
#include <set>

#include "tools/course/Exercises.h"
#include "tools/course/Videos.h"

namespace course {
namespace {

// Numbers of words or pages; "today" and "studied" stand for those of such author.words.
Json Range(const Author& author, const Outline& entry) {
  const size_t count = std::max(author.words.size(), author.PageCount());
  Json range = Json::array();
  for (const std::string& piece : Pieces(entry.value, " ,")) {
    const size_t before = range.size();
    for (size_t index = 0; index < count; ++index) {
      const std::string number = std::to_string(index);
      if (piece == number || (index < author.words.size() && piece == author.words[index].state)) {
        range.push_back(number);
      }
    }
    if (range.size() == before)
      entry.Fail("there is no word or page " + piece +
                 (count == 0 ? ""
                             : "; name them by number, as in \"0 1 2\", up to " +
                                   std::to_string(count - 1)));
  }
  return range;
}

// These have a name, a number or a switch behind them; her words stand below all others.
const std::set<std::string> kPlain{
    "mtv",          "session_version", "teacher_species", "time_limit", "challenge_times",
    "option_count", "icon_image_name"};
const std::set<std::string> kSwitches{"use_real_picture"};
const std::set<std::string> kNames{"only", "video", "dub"};

// What a quiz is given that doesn't name it. A ranking rightly doesn't say how often it asks.
const std::map<std::string, std::string> kQuiz{
    {"challenge_times", "1"}, {"time_limit", "10"}, {"option_count", "3"}};

void CheckPlain(const Author& author, const Outline& entry) {
  if (entry.key == "mtv") author.source.Get("film", entry.value, entry);
  const int least = entry.key == "option_count" ? 2 : 1;
  if (kQuiz.contains(entry.key) && entry.Number() < least)
    entry.Fail("this must be " + std::to_string(least) + " or more");
}

}  // namespace

Json Module(Author& author, const Outline& entry, const std::set<std::string>& keys) {
  Json module{{"session_name", entry.value}};
  module.update(Members(author, entry));
  for (const auto& [key, usual] : kQuiz)
    if (keys.contains(key) && !module.contains(key)) module[key] = usual;
  return module;
}

Json Members(Author& author, const Outline& parent) {
  Json members = Json::object();
  for (const Outline& entry : parent.children) {
    const std::string& key = entry.key;
    if (kPlain.contains(key) || kSwitches.contains(key) || kNames.contains(key))
      entry.HasNothingBelow();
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
    } else if (kSwitches.contains(key)) {
      if (entry.value != "true" && entry.value != "false") entry.Fail("this is true or false");
      members[key] = entry.value == "true";
    } else if (kPlain.contains(key)) {
      CheckPlain(author, entry);
      members[key] = entry.value;
    } else if (!entry.value.empty()) {
      entry.Fail("her words stand in rows of their own below \"" + key + ":\", as \"- Hello!\"");
    } else {
      members[key] = author.Sentence(entry, key.ends_with("_array"));
    }
  }
  return members;
}

}  // namespace course
