/*
 * Builds the JSON of picture books from the top lines of a course's source. AddPages sorts "book"
 * and "page" lines into books, has Page make an object for each line, and then adds to each cover
 * what concerns its whole book. Page takes the text from its own line, but a cover can borrow its
 * picture, and with it the named figures, from the course's "cover:". Pages of all books share one
 * running count, from which their ids and their keys come.
 */
#include "tools/course/Pages.h"

#include <algorithm>
#include <cmath>

#include "tools/course/MovingPages.h"
#include "tools/voice/Recordings.h"

namespace course {
namespace {

constexpr Sheet kPage{1880, 1200, 0.7};
// In the same units as the page, so that one position fits both, but coarser: 282 by 180 pixels
// against 1316 by 840.
constexpr Sheet kMask{kPage.width, kPage.height, 0.15};

// Without the signs around it.
std::string Bare(const std::string& word) {
  constexpr char kSigns[] = " .,!?;:\"()'";
  const size_t first = std::min(word.find_first_not_of(kSigns), word.size());
  return word.substr(first, word.find_last_not_of(kSigns) + 1 - first);
}

// A dash parts two words as a comma does.
std::string Said(const std::string& written) {
  return Replaced(Replaced(Lower(tools::Typed(written)), "—", ", "), "–", ", ");
}

// Games look a word up as it stands in the line, or in lower case without its signs: "9:30" is
// "9 30" there, or two words.
Json SpokenWords(Author& author, const std::string& line, const Outline& entry) {
  // "Hello!" is entered as "hello" and "Hello!"; "9:30" as "9", "30", "9:30" and "9 30", of which
  // the last two share one utterance.
  Json words = Json::object();
  for (const std::string& written : Pieces(line, " ")) {
    const std::string said = Said(written);
    std::string plain;
    for (const std::string& piece : Pieces(said, ".,!?;:\"$%&/+=*#@")) {
      if (Bare(piece).empty()) continue;
      words[piece] = words[Bare(piece)] = author.Utterance(Bare(piece) + ".", entry);
      plain += (plain.empty() ? "" : " ") + piece;
    }
    // A dash that stands alone has become a comma, so nothing is left to say.
    if (plain.empty()) continue;
    words[written] = author.Utterance(Bare(said) + ".", entry);
    if (!words.contains(plain)) words[plain] = words[written];
  }
  return words;
}

// Solid around the figure, with a soft edge; the rest of the page is dimmed.
std::string Spotlight(long x, long y, const Figure& figure) {
  // The radius is three quarters of the figure's size: one of 20 percent is 240 units high and
  // gets 180, of which the inner 144 are solid.
  return "<radialGradient id='light'><stop offset='0.8' stop-color='#fff'/>"
         "<stop offset='1' stop-color='#fff' stop-opacity='0'/></radialGradient>"
         "<circle fill='url(#light)' cx='" +
         std::to_string(x) + "' cy='" + std::to_string(y) + "' r='" +
         std::to_string(std::lround(kPage.height * figure.size * 0.0075)) + "'/>";
}

bool Contains(const std::string& line, const std::string& word) {
  return Lower(line).find(Lower(word)) != std::string::npos;
}

// The figures that have a name, as in "- soccer-ball 66 36 19 = ball".
void AddNamedFigures(Author& author, const Outline& scene, const std::string& line, Json& page) {
  for (const Outline& row : scene.children) {
    if (!row.key.empty()) continue;
    const Figure figure = author.FigureOf(row);
    if (figure.word.empty()) continue;
    if (!Contains(line, figure.word))
      row.Fail("the page doesn't say \"" + figure.word + "\", so it can't be tapped there");
    // A figure's y is that of its feet, so half its size leads up to its middle. In "66 36 19", x
    // is 1880 * 0.66, or 1241, and y is 1200 * (36 - 9.5) / 100, or 318.
    const long x = std::lround(kPage.width * figure.x / 100);
    const long y = std::lround(kPage.height * (figure.y - figure.size / 2) / 100);
    // Only the first named figure gives the page this picture, so the test must come before the
    // word is added.
    if (page["keywords"].empty())
      page["word_cover_pic"] =
          author.Picture(figure.word + " spot", kMask, Spotlight(x, y, figure), row);
    page["keywords"].push_back(figure.word);
    Append(page["picture_book_words"], {{"word", figure.word},
                                        {"illustration", figure.caption},
                                        {"pronunciation", author.Utterance(figure.word + ".", row)},
                                        {"position", std::to_string(x) + "," + std::to_string(y)}});
  }
}

bool HasPicture(const Outline& entry) { return !std::ranges::all_of(entry.children, IsReading); }

// It shows the course's cover unless it has a picture of its own.
const Outline& CoverScene(const Author& author, const Outline& entry) {
  return HasPicture(entry) ? entry : author.source.Get("cover");
}

Json Page(Author& author, const Outline& entry, size_t number, const std::string& book) {
  // `number` counts on through all books, so a later book's cover is known by its key alone.
  const bool isCover = number == 0 || entry.key == "book";
  const Outline& scene = isCover ? CoverScene(author, entry) : entry;
  const std::string line = author.Filled(entry.value, &Word::name, entry);
  if (line.empty()) entry.Fail("a page needs its text behind \"" + entry.key + ":\"");
  if (!HasPicture(scene)) entry.Fail("a page needs a picture below it, such as \"in: park\"");
  // A quiz knows the cover by an id that is its book's.
  Json page{{"id", isCover ? book : author.Id() + "-" + std::to_string(number)},
            {"name", isCover ? "cover page" : "page " + std::to_string(number)},
            {"group_id", book},
            {"line", line},
            {"words_number", Pieces(line, " ").size()},
            {"words", SpokenWords(author, line, entry)},
            {"keywords", Json::array()},
            // Pages that look alike share their picture: games tell them apart by its file.
            {"pic", author.Picture("page", kPage, author.Scene(kPage, scene), entry)}};
  Speak(page, "read_sound", "read_json", author.Reading(line, entry));
  Speak(page, "slow_sound", "slow_json", author.Reading(line, entry, /*slow=*/true));
  AddNamedFigures(author, scene, line, page);
  // This key exists only if a figure has a name; the cover then takes the position of the first.
  if (isCover && page.contains("picture_book_words"))
    page["position"] = page["picture_book_words"]["0"]["position"];
  return page;
}

}  // namespace

void AddPages(Author& author, Json& lesson, Json& config) {
  std::vector<std::vector<const Outline*>> books;
  for (const Outline& entry : author.source.children) {
    // A "page" opens a book only when there is none yet; after that it joins the latest one. So no
    // book is empty, and its first entry is its cover.
    if (entry.key == "book" || (entry.key == "page" && books.empty())) books.emplace_back();
    if (entry.key == "book" || entry.key == "page") books.back().push_back(&entry);
  }

  for (size_t book = 0; book < books.size(); ++book) {
    Json& pages = config["book_pages"];
    // Taken before the loop adds pages: if the first book has four, the second one's cover is "4".
    const std::string cover = std::to_string(pages.size());
    const std::string id = author.Id() + (book == 0 ? "" : "-book-" + std::to_string(book + 1));
    for (const Outline* entry : books[book]) Append(pages, Page(author, *entry, pages.size(), id));

    pages[cover]["order_in_week"] = std::to_string(book + 1);
    // The animation must move what the cover shows, so a borrowed scene takes the place of the
    // line. The pages above needed the line itself for their text.
    books[book][0] = &CoverScene(author, *books[book][0]);
    const Json spine = BookAnimation(author, kPage, books[book]);
    if (!spine.is_null()) pages[cover]["spine"] = spine;
    // The settings must already be in `config` when this runs; the second book's copy is
    // "book_meta_1".
    if (book > 0 && config.contains("settings"))
      lesson["book_meta_" + std::to_string(book)] = config["settings"];
  }
  if (const Outline* bookmark = author.source.Find("bookmark")) {
    const size_t pages = config["book_pages"].size();
    config["spine_animation"] = Bookmark(author, *bookmark, pages);
  }
}

}  // namespace course
