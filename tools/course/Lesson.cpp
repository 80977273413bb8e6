#include "tools/course/Lesson.h"

#include <set>

#include "tools/course/Guide.h"
#include "tools/course/Modules.h"
#include "tools/course/Names.h"
#include "tools/course/Pages.h"
#include "tools/course/Videos.h"
#include "tools/course/Words.h"

namespace course {
namespace {

constexpr Sheet kThumbnail{1880, 1200, 0.45};

// clang-format off
const std::set<std::string> kKeys{
    "title", "type", "cover", "author", "illustrator", "level", "week", "time_limit",
    "teacher", "gestures", "brain",
    "words", "review", "page", "book", "bookmark", "module",
    "film", "video",
    "lines", "scene", "move", "letter",
};
// clang-format on
const std::set<std::string> kTypes{"vocabulary", "reading",   "mix",
                                   "video",      "challenge", "playground"};

int Number(const Outline& entry) {
  if (entry.value.empty() || entry.value.find_first_not_of("0123456789") != std::string::npos) {
    entry.Fail(entry.value + " is no whole number");
  }
  return std::stoi(entry.value);
}

}  // namespace

Json Lesson(Author& author, const Guide& guide) {
  const Outline& source = author.source;
  Json lesson{{"id", author.Id()}, {"course_name", source.Get("title").value}};
  Json config{{"lessons", Json::array()}};
  for (const Outline& entry : source.children) {
    const std::string& key = entry.key;
    if (!kKeys.contains(key)) entry.Fail("a course has no \"" + key + ":\"" + Nearest(key, kKeys));
    if (key == "teacher") config["teacher_avatar"] = Json::parse(author.TextOfFile(entry));
    if (key == "module") guide.Check(entry);
    if (key == "module") config["lessons"].push_back(Module(author, entry));
    if (key == "brain") config["teacher_brain"].push_back(Members(author, entry));
    if (key == "author" || key == "illustrator") config["settings"]["book_" + key] = entry.value;
    if (key == "level") lesson["book_meta"]["book_level"] = Number(entry);
    if (key == "week") lesson["book_meta"]["week"] = Number(entry);
  }
  const Outline& type = source.Get("type");
  if (!kTypes.contains(type.value))
    type.Fail("there is no type " + type.value + Nearest(type.value, kTypes));
  lesson["type"] = type.value;
  if (lesson["type"] == "challenge") lesson["name"] = source.Get("title").value;
  if (const Outline* limit = source.Find("time_limit")) lesson["time_limit"] = Number(*limit);

  if (lesson["type"] == "playground" && config.contains("teacher_avatar")) {
    // It may have a teacher for each game.
    const Json teacher = config["teacher_avatar"];
    config["teacher_avatar"] = {{teacher.value("species", ""), teacher}};
  }

  AddPages(author, lesson, config);
  AddWords(author, config);
  AddVideos(author, lesson, config);
  // No app reads this: it is what the stand-in host's learner brings along.
  if (const Outline* review = source.Find("review")) {
    lesson["review_data"] = ReviewData(author, *review, config);
  }
  config["animojis"] = author.Utterances();

  const Outline& cover = source.Get("cover");
  const std::string thumbnail =
      author.Picture("cover", kThumbnail, author.Scene(kThumbnail, cover), cover);
  lesson.update({{"thumbnail", thumbnail}, {"course_thumbnail", thumbnail}, {"config", config}});
  return lesson;
}

}  // namespace course
