/*
 * Builds the whole JSON of a course from its outline, and fails at the first mistake. Lesson
 * checks the key of each top entry before it builds anything, then settles type and teacher, and
 * goes through the entries in their order, adding modules to config["lessons"]. Pages, words and
 * videos follow, then the review, which gets the config they have worked on, and last the
 * utterances and the cover. A module that would be passed over or stay mute brings a warning in
 * the author, not a failure.
 */
#include "tools/course/Lesson.h"

#include <set>

#include "tools/course/Guide.h"
#include "tools/course/Modules.h"
#include "tools/course/MovingPages.h"
#include "tools/course/Names.h"
#include "tools/course/Needs.h"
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
const std::set<std::string> kWithoutTeacher{"video", "challenge"};

// These stand once. What stands behind the last ones is all that they say.
const std::set<std::string> kOnce{"cover", "words",      "review", "bookmark", "gestures",
                                  "title", "type",       "level",  "author",   "illustrator",
                                  "week",  "time_limit", "video"};
const std::set<std::string> kPlain{"title", "type",       "level", "author", "illustrator",
                                   "week",  "time_limit", "video", "teacher"};
// All that these say stands in lines below them.
const std::set<std::string> kHeadings{"cover", "words", "review", "gestures", "brain"};
// Others ask for these by name, and get the first one.
const std::set<std::string> kNamed{"film", "lines", "scene", "move", "letter"};

// Both modules that end a lesson begin with it.
constexpr char kGoodbye[] = "PostLessonModule";

void CheckKey(const Outline& source, const Outline& entry) {
  const std::string& key = entry.key;
  // This comes before the general complaint about an unknown key, as one from another file hints
  // at an "include:" without its spaces.
  if (!kKeys.contains(key) && entry.file != source.file)
    entry.Fail("this belongs to a module; does the \"include:\" of this file lack its spaces?");
  if (!kKeys.contains(key))
    entry.Fail(key.empty()
                   ? "a row needs a key above it; does it lack the spaces before it?"
                   : "a course has no \"" + key + ":\"" + Nearest(key, kKeys, /*many=*/true) +
                         "; or does it lack the spaces before it?");
  if (kPlain.contains(key)) {
    entry.HasNothingBelow();
    if (entry.value.empty()) entry.Fail("\"" + key + ":\" says nothing");
  }
  if (kHeadings.contains(key) && !entry.value.empty())
    entry.Fail("what \"" + key + ":\" says stands in lines of their own below it");
  if (!kOnce.contains(key) && !kNamed.contains(key)) return;
  // The entry itself is among the source's children, so the search finds it or an earlier one.
  // Keys in kNamed clash only if their values are the same, too.
  const Outline& first =
      kOnce.contains(key) ? source.Get(key) : source.Get(key, entry.value, entry);
  // A file may be included twice.
  if (first.line == entry.line && first.file == entry.file) return;
  const std::string name = key + ":" + (kNamed.contains(key) ? " " + entry.value : "");
  entry.Fail("there is a \"" + name + "\" already, in " + first.file.filename().string() +
             " on line " + std::to_string(first.line));
}

Json TeacherOf(Author& author) {
  Json teacher;
  for (const Outline& entry : author.source.children) {
    if (entry.key != "teacher") continue;
    // With exceptions off, broken JSON gives a discarded value, which is no object, so one test
    // catches both. Of several teachers the last counts, but each file must hold an object.
    teacher = Json::parse(author.TextOfFile(entry), nullptr, /*allow_exceptions=*/false);
    if (!teacher.is_object()) entry.Fail(entry.value + " describes no teacher");
  }
  return teacher;
}

// The reactions that a module reads, if it has none of them: it plays on without a word, so nobody
// would notice that a file of lines was forgotten.
std::string LackingReactions(const Json& module, const std::set<std::string>& keys) {
  // A single reaction in the module is enough for an empty answer. Arrays are left out of the
  // list, since a star in the guide brings both names: "feedback_right" and "feedback_right_array"
  // are reported as one.
  std::string lacking;
  for (const std::string& key : keys) {
    if (!key.starts_with("feedback_")) continue;
    if (module.contains(key)) return "";
    if (!key.ends_with("_array")) lacking += (lacking.empty() ? "" : ", ") + key;
  }
  return lacking;
}

// Each game of a playground names its own, and would be mute without one.
void GiveTeacher(Json& game, const Outline& entry, const Json& config) {
  // This needs "teacher_avatar" while it is still the teacher itself; Lesson wraps it by species
  // later. The key is there, since a playground without a teacher has failed before its first
  // module.
  const std::string species = config["teacher_avatar"].value("species", "");
  const Outline* named = entry.Find("teacher_species");
  if (named && named->value != species) named->Fail("the course's teacher is " + species);
  game["teacher_species"] = species;
}

}  // namespace

Json Lesson(Author& author, const Guide& guide) {
  const Outline& source = author.source;
  for (const Outline& entry : source.children) CheckKey(source, entry);
  const Outline& type = source.Get("type");
  if (!kTypes.contains(type.value))
    type.Fail("there is no type " + type.value + Nearest(type.value, kTypes));
  Json lesson{{"id", author.Id()}, {"course_name", source.Get("title").value}};
  Json config{{"lessons", Json::array()}};
  if (const Json teacher = TeacherOf(author); !teacher.is_null())
    config["teacher_avatar"] = teacher;
  else if (!kWithoutTeacher.contains(type.value))
    type.Fail("this course needs a teacher: \"include: shared/teacher.inc\" brings her");
  const Outline* goodbye = nullptr;
  for (const Outline& entry : source.children) {
    const std::string& key = entry.key;
    if (key == "move") CheckMove(author, entry);
    if (key == "module") {
      if (type.value == "video") entry.Fail("a video class has no modules, only its film");
      guide.Check(entry, type.value);
      // A second goodbye is refused here as well; the first one passes, because `goodbye` is set
      // only after this test.
      if (goodbye) entry.Fail("nobody would see this: the lesson ends with its " + goodbye->value);
      if (entry.value.starts_with(kGoodbye)) goodbye = &entry;
      Json module = Module(author, entry, guide.Keys(entry.value));
      if (type.value == "playground") GiveTeacher(module, entry, config);
      const std::string lack = Lack(author, guide.Needs(entry.value), entry, module);
      const char* outcome = type.value == "playground" ? "end at once" : "be passed over";
      const std::string lacking = LackingReactions(module, guide.Keys(entry.value));
      // An unmet need comes first and silences the other warning: a module that never plays has no
      // use for reactions.
      if (!lack.empty())
        author.warnings.push_back(entry.At() + lack + ": it will " + outcome);
      else if (!lacking.empty())
        author.warnings.push_back(entry.At() + entry.value + " has no lines for " + lacking +
                                  ", so she never reacts; write some, or \"include:\" a file that "
                                  "has them, from the table in samples/README.md");
      config["lessons"].push_back(std::move(module));
    }
    // "teacher_brain" starts as null and push_back makes it an array, so several "brain:" entries
    // gather there in their order.
    if (key == "brain") config["teacher_brain"].push_back(Members(author, entry));
    if (key == "author" || key == "illustrator") config["settings"]["book_" + key] = entry.value;
    if (key == "level") lesson["book_meta"]["book_level"] = entry.Number();
    if (key == "week") lesson["book_meta"]["week"] = entry.Number();
  }
  if (type.value == "video") {
    // The result is dropped: the call is here to demand the line, as a video class has no modules
    // to check instead.
    source.Get("video");
  } else if (config["lessons"].empty()) {
    type.Fail("this course has no \"module:\", so nothing would happen");
  }
  lesson["type"] = type.value;
  if (lesson["type"] == "challenge") lesson["name"] = source.Get("title").value;
  if (const Outline* limit = source.Find("time_limit")) lesson["time_limit"] = limit->Number();

  if (lesson["type"] == "playground") {
    // It may have a teacher for each game.
    const Json teacher = config["teacher_avatar"];
    // The teacher becomes an entry under its species: {"species": "cat"} turns into {"cat":
    // {"species": "cat"}}. This must wait until GiveTeacher has served every game, as it reads the
    // species from the plain form.
    config["teacher_avatar"] = {{teacher.value("species", ""), teacher}};
  }

  AddPages(author, lesson, config);
  AddWords(author, config);
  AddVideos(author, lesson, config);
  // No app reads this: it is what the stand-in host's learner brings along.
  if (const Outline* review = source.Find("review")) {
    lesson["review_data"] = ReviewData(author, *review, config);
  }
  // Asked for after the modules, pages, words, videos and review, so that lines which any of them
  // orders can be among these.
  config["animojis"] = author.Utterances();

  const Outline& cover = source.Get("cover");
  const std::string thumbnail =
      author.Picture("cover", kThumbnail, author.Scene(kThumbnail, cover), cover);
  // The config is copied into the lesson here, so whatever still changes it must come before.
  lesson.update({{"thumbnail", thumbnail}, {"course_thumbnail", thumbnail}, {"config", config}});
  return lesson;
}

}  // namespace course
