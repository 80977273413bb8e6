/*
 * Turns one question with its options into the JSON that a module shows, and refuses a malformed
 * one at the line at fault. Exercise builds the question first, then adds the options one at a
 * time, each through the same Content that made the question, and orders the spoken question last.
 */
#include "tools/course/Exercises.h"

namespace course {
namespace {

constexpr Sheet kPicture{400, 400, 0.6};
constexpr size_t kMostOptions = 4;  // that the module shows

Json Content(Author& author, const Outline& entry) {
  const std::vector<std::string> columns = Pieces(entry.value, "|");
  if (columns.empty() || columns.size() > 2) entry.Fail("say \"TEXT\" or \"TEXT | DRAWING\" here");
  Json content{{"text", author.Filled(columns[0], &Word::name, entry)}};
  if (columns.size() == 2) {
    const Figure figure{.picture = author.Filled(columns[1], &Word::picture, entry),
                        .x = 50,
                        .y = 92,
                        .size = 96,
                        .flying = true};
    content["image_url"] = author.Picture(figure.picture, kPicture,
                                          author.painter.Draw(kPicture, figure, entry), entry);
  }
  return content;
}

}  // namespace

Json Exercise(Author& author, const Outline& entry) {
  Json exercise{{"id", author.Id() + "-" + std::to_string(entry.line)},
                {"content", Content(author, entry)}};
  for (const Outline& option : entry.children) {
    option.HasNothingBelow();
    if (option.key != "right" && option.key != "wrong")
      option.Fail("an option is \"right:\" or \"wrong:\"");
    // Before the first option "options" is null, which has size 0 and gives the loop below nothing
    // to compare.
    if (exercise["options"].size() == kMostOptions)
      option.Fail("a question shows four options, and this is the fifth");
    const Json content = Content(author, option);
    // The whole content is compared, so two options may share a text if their image_url differs;
    // whether they are right plays no part.
    for (const Json& other : exercise["options"])
      if (other["content"] == content) option.Fail("there is such an option already");
    exercise["options"].push_back({{"content", content}, {"is_answer", option.key == "right"}});
  }
  if (!entry.Find("right")) entry.Fail("no option is right");
  const std::string question = exercise["content"]["text"];
  exercise["content"]["transcript_id"] = author.Utterance("(curious, think) " + question, entry);
  return exercise;
}

}  // namespace course
