#include "tools/course/Pages.h"

#include <cmath>

namespace course {
namespace {

constexpr Sheet kPage{1880, 1200, 0.7};

// Games look a word up as it stands in the line, or bare and in lower case.
Json SpokenWords(Author& author, const std::string& line, const Outline& entry) {
  Json words = Json::object();
  for (const std::string& written : Pieces(line, " ")) {
    for (const std::string& bare : Pieces(Lower(written), ".,!?;:\"()")) {
      words[written] = words[bare] = author.Utterance(bare + ".", entry);
    }
  }
  return words;
}

// The figures that have a name, as in "- soccer-ball 66 36 19 = ball".
void AddNamedFigures(Author& author, const Outline& scene, Json& page) {
  for (const Outline& row : scene.children) {
    if (!row.key.empty()) continue;
    const Figure figure = author.FigureOf(row);
    if (figure.word.empty()) continue;
    const long x = std::lround(kPage.width * figure.x / 100);
    const long y = std::lround(kPage.height * (figure.y - figure.size / 2) / 100);
    page["keywords"].push_back(figure.word);
    Append(page["picture_book_words"], {{"word", figure.word},
                                        {"illustration", figure.caption},
                                        {"pronunciation", author.Utterance(figure.word + ".", row)},
                                        {"position", std::to_string(x) + "," + std::to_string(y)}});
  }
}

// The first page is the cover; it shows the course's cover unless it has a picture of its own.
Json Page(Author& author, const Outline& entry, size_t number) {
  const bool isCover = number == 0;
  const std::string title = "page " + std::to_string(number);
  const Outline& scene = isCover && entry.children.empty() ? author.source.Get("cover") : entry;
  const std::string line = author.Filled(entry.value, &Word::name, entry);
  // A quiz knows the cover by an id that is its book's.
  Json page{{"id", isCover ? author.Id() : author.Id() + "-" + std::to_string(number)},
            {"name", isCover ? "cover page" : title},
            {"group_id", author.Id()},
            {"line", line},
            {"words_number", Pieces(line, " ").size()},
            {"words", SpokenWords(author, line, entry)},
            {"keywords", Json::array()},
            {"pic", author.Picture(title, kPage, author.Scene(kPage, scene), entry)}};
  Speak(page, "read_sound", "read_json", author.workshop.Speech(line, {}, entry));
  Speak(page, "slow_sound", "slow_json", author.workshop.Speech(line, {"slow"}, entry));
  AddNamedFigures(author, scene, page);
  return page;
}

}  // namespace

void AddPages(Author& author, Json& config) {
  for (const Outline& entry : author.source.children) {
    if (entry.key != "page") continue;
    Append(config["book_pages"], Page(author, entry, config["book_pages"].size()));
  }
}

}  // namespace course
