/*
 * Turns films and the points at which they ask something into records of the lesson and its
 * configuration. A film is shot first, and its points then say when each question comes. Check
 * compares a point's lines with one of two tables, kOverlays for questions over a running film and
 * kExercises for those that stop it, before OverlayPoint or Exercise builds the entry. Those two
 * rely on that check, for instance when they fetch "seconds" or "hint". Pictures and speech are
 * made on the way, and the records hold their names.
 */
#include "tools/course/Videos.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "tools/course/Film.h"
#include "tools/course/Names.h"

namespace course {
namespace {

constexpr double kCanvasHeight = 1080;  // radii and options' pictures count in its units
constexpr int kCardSize = 320;

constexpr char kRows[] = "";

// The messages in OverlayPoint and Exercise spell these limits out in words, so they have to
// change together.
constexpr size_t kMostWrong = 2, kMostLetters = 6;

// A kind of point: what must stand below it, and a line that may.
struct Kind {
  // Each key must occur; kRows among them asks for at least one row. `effect` is a whole line, key
  // and value, that may be there but need not be.
  std::set<std::string> needs;
  std::string effect = {};
  size_t rows = 0;  // so many it shows, unless it shows them all
};
using Kinds = std::map<std::string, Kind>;

// clang-format off
const Kinds kOverlays{  // over a running film
    {"VideoQuestionSubject", {{"seconds", "right", "wrong"}}},
    {"VideoReadSubject",     {{"seconds", "read_text"}}},
    {"VideoTouchSubject",    {{"seconds", "touch"}}},
    {"VideoMultiClick",      {{"seconds", kRows}, "hide_effect: fall"}},
    {"VideoMatchDrag",       {{"seconds", kRows}, "show_effect: spring"}},
};
// No kind stands in both tables. Check uses this to tell a question of the other sort of film from
// a misspelt name.
const Kinds kExercises{  // the film stops for them
    {"YesOrNoSubject",      {{"hint"}}},
    {"RightOrWrongSubject", {{"hint"}}},
    {"ReadSubject",         {{"hint", kRows}, "", 1}},
    {"ReadSentenceSubject", {{"hint", "sentence"}}},
    {"QuestionSubject",     {{"hint", kRows, "answer_word"}, "", 2}},
    {"SpellSubject",        {{"hint", kRows, "letters"}, "", 1}},
    {"MatchingSubject",     {{"hint", kRows}, "", 2}},
};
// clang-format on

void Check(const Outline& step, const Kinds& here, const Kinds& elsewhere, const char* whose) {
  // The tables swap places with the caller: `here` holds what is allowed, `elsewhere` only serves
  // for a better message.
  const auto kind = here.find(step.value);
  if (kind == here.end())
    step.Fail(elsewhere.contains(step.value)
                  ? step.value + " is no question of " + whose
                  : "there is no such point as " + step.value + Nearest(step.value, here));
  const auto& [needs, effect, rows] = kind->second;
  for (const std::string& key : needs) {
    if (step.Find(key)) continue;
    step.Fail(key == kRows ? "its rows are missing, such as \"- apple 50 90 30\""
                           : "\"" + key + ":\" is missing");
  }
  // The count must match exactly, not just reach the number. The message knows one word and two
  // words, so a kind with more rows needs a new text.
  if (rows > 0 && size_t(std::ranges::count(step.children, kRows, &Outline::key)) != rows)
    step.Fail(step.value + (rows == 1 ? " shows one word" : " shows two words") +
              ", each in a row of its own");
  // Find leads to one line of a key, so another line with that key is a repetition. Only rows may
  // occur more than once.
  for (const Outline& line : step.children) {
    line.HasNothingBelow();
    if (line.key != kRows && step.Find(line.key) != &line)
      line.Fail("there is a \"" + line.key + ":\" already");
    // The optional line must match as a whole: below VideoMultiClick "hide_effect: fall" passes,
    // while "hide_effect: spring" fails although its key is right.
    if (needs.contains(line.key) || line.key + ": " + line.value == effect) continue;
    std::set<std::string> known = needs;
    if (!effect.empty()) known.insert(effect);
    known.erase(kRows);
    line.Fail(step.value + " reads no \"" + line.key + ": " + line.value + "\"" +
              Nearest(line.key, known));
  }
}

Film Named(Author& author, const Outline& asker) {
  return Film::Shoot(author, author.source.Get("film", asker.value, asker));
}

// The host signs a video by its bucket and its key: here, its folder and its file.
Json Record(const std::string& id, const Film& film) {
  // Skips the scheme and the host, then cuts at the last slash. If /a/b/clip follows the host, the
  // bucket is a/b and the key clip.mp4. The address needs at least one folder between host and
  // file for this.
  const size_t path = film.address.find('/', film.address.find("//") + 2) + 1;
  const size_t file = film.address.rfind('/') + 1;
  return {{"id", id},
          {"qhd_id", id},
          {"url", film.address + ".mp4"},
          {"bucket", film.address.substr(path, file - 1 - path)},
          {"key", film.address.substr(file) + ".mp4"},
          {"en_srt_url", film.address + ".srt"}};
}

// Takes a drawing out of its scene: the figure's own place and size are replaced, so that it fills
// a square sheet of `pixels` a side. Its picture and whether it is flipped are kept.
std::string Cutout(Author& author, Figure figure, double pixels, const Outline& asker) {
  const Sheet sheet{pixels, pixels, 1};
  figure = {
      author.Filled(figure.picture, &Word::picture, asker), 50, 94, 100, figure.flipped, true};
  return author.Picture(figure.picture, sheet, author.painter.Draw(sheet, figure, asker), asker);
}

// A figure's x, y and size are percentages, and the middle of the touched circle lies 0.44 of its
// size above its y. With y 90 and size 30 that is 76.8 percent of the height, and the radius is 30
// * 10.8 * 0.6, rounded to 194.
Json PlaceOf(const Figure& figure) {
  const auto pixel = [](double percent, double side) {
    return std::to_string(std::lround(percent * side / 100));
  };
  return {{"point_coordinate", pixel(figure.x, Film::kSheet.width) + "," +
                                   pixel(figure.y - figure.size * 0.44, Film::kSheet.height)},
          {"point_radius", std::round(figure.size * kCanvasHeight / 100 * 0.6)}};
}

// The film's figure that is to be touched: a touch counts in one place, and from the start.
const Figure& Touched(const Film::Point& point, const std::string& name, const Outline& line) {
  // The result refers into `point.figures`, so it must not be used after the point is gone.
  // Several figures may share a name there, but a touched one must be the only one.
  const auto found = point.figures.find(name);
  if (found == point.figures.end()) line.Fail(name + " is not in the picture");
  if (point.figures.count(name) > 1)
    line.Fail("two figures are called " + name +
              "; write \"= NAME\" behind the \"show:\" of the right one, and \"touch: NAME\"");
  const auto& [figure, arrival] = found->second;
  // Whole seconds still missing, rounded up, with a hundredth forgiven: an arrival at 4.2 for a
  // point at 3 asks for 2 seconds, one at 3.005 for none.
  const long wait = std::lround(std::ceil(arrival - point.from - 0.01));
  if (wait > 0)
    line.Fail(name + " is still on its way then; add a \"wait: " + std::to_string(wait) +
              "\" above the \"point:\"");
  return figure;
}

// Places that look alike take one thing each, in any order, for the app swaps things that look
// alike, too. If these differ, or are more or fewer, each may lie in any of the places.
void Settle(Json& options, const std::vector<size_t>& places, const std::vector<size_t>& things) {
  // Both lists hold positions in `options`, and neither may be empty. Equal pictures have equal
  // addresses, so a single look means that all things are alike.
  std::set<std::string> looks;
  for (const size_t thing : things) looks.insert(options[thing]["url"]);
  const bool oneEach = looks.size() == 1 && things.size() == places.size();
  // With places of index 1 and 2, two equal apples get 1 and 2 as their correct ones. An apple and
  // a pear both get 1, and below the second place's index becomes 1 as well, so that either place
  // will do.
  for (size_t i = 0; i < things.size(); ++i)
    options[things[i]]["correct"] = options[places[oneEach ? i : 0]]["index"];
  for (const size_t place : places)
    if (!oneEach) options[place]["index"] = options[places[0]]["index"];
}

// A question that lies over the film for its seconds.
Json OverlayPoint(Author& author, const Film::Point& point) {
  const Outline& step = *point.step;
  Check(step, kOverlays, kExercises, "a film that runs on");
  // Check has made sure that "seconds" is there, so the message can point at that line.
  if (point.until == point.from) step.Get("seconds").Fail("the child needs some time");
  Json config = Json::object();
  // Both maps hold positions in config["options"]. A thing is filed under the drawing of the place
  // where it belongs, so the same key finds the two sides.
  std::map<std::string, std::vector<size_t>> places, things;  // by the places' drawings
  for (const Outline& line : step.children) {
    if (line.key == "touch") {
      const std::string name = author.Filled(line.value, &Word::picture, line);
      config.update(PlaceOf(Touched(point, name, line)));
    } else if (line.key == "right") {
      config["answer_img"] = Cutout(author, {line.value}, kCardSize, line);
    } else if (line.key == "wrong") {
      const std::vector<std::string> drawings = Pieces(line.value, " ,");
      if (drawings.size() > kMostWrong) line.Fail("there is room for two wrong pictures");
      for (const std::string& drawing : drawings) {
        config["option_imgs"].push_back(Cutout(author, {drawing}, kCardSize, line));
      }
    } else if (line.key.empty()) {
      const Figure figure = author.FigureOf(line);
      if (!IsSeen(Film::kSheet, figure)) line.Fail("this lies outside the picture");
      // A row without "= PLACE" is itself a place. Several places may share a drawing, and a thing
      // must stand below at least one of them, so Settle gets a place for it.
      const bool isPlace = figure.word.empty();
      if (!isPlace && !places.contains(figure.word)) {
        line.Fail(figure.word + " is no place above this one");
      }
      // Taken before the option is added, so it is the option's position, counted from 0. The
      // index counts from 1, and therefore a "correct" of 0 fits no option until Settle sets it.
      const size_t number = config["options"].size();
      (isPlace ? places[figure.picture] : things[figure.word]).push_back(number);
      Json option = PlaceOf(figure);
      option["index"] = number + 1;
      option["correct"] = 0;
      option["url"] = Cutout(author, figure, std::round(figure.size * kCanvasHeight / 100), line);
      config["options"].push_back(option);
    } else if (line.key != "seconds") {
      // The remaining keys, such as "read_text" or an effect, go into the configuration under
      // their own names; Check has let no others through.
      config[line.key] = author.Filled(line.value, &Word::name, line);
    }
  }
  if (step.value == "VideoMatchDrag" && things.empty())
    step.Fail(
        "nothing here has its place: write \"= PLACE\" behind each thing to drag, "
        "such as \"- apple 20 90 20 = basket\"");
  // This waits until all rows are read, because a further place with the same drawing may follow
  // below a thing.
  for (const auto& [name, its] : things) Settle(config["options"], places[name], its);
  if (config.contains("answer_img") &&
      std::ranges::count(config["option_imgs"], config["answer_img"]) > 0)
    step.Get("wrong").Fail("the right picture is among these");
  return {{"session_name", step.value},
          {"event_time", point.from},
          {"event_end_time", point.until},
          {"video_session_config", config}};
}

// An exercise for which the film stops. Its words go into the configuration.
Json Exercise(Author& author, const Film::Point& point, Json& config) {
  const Outline& step = *point.step;
  Check(step, kExercises, kOverlays, "a film that stops, as its first one does");
  const Outline& hint = step.Get("hint");
  // "words" starts as an empty array, so that it is there for kinds without rows too.
  Json exercise{{"session_name", step.value}, {"event_time", point.from}, {"words", Json::array()}};
  exercise["directions"]["hint"] =
      author.workshop.Speech(author.Filled(hint.value, &Word::name, hint), {"mascot"}, hint) +
      ".ogg";
  // It knows the words read so far, so an "answer_word:" has to stand below the row of its word.
  const auto isWord = [&](const Outline& line) {
    return std::ranges::count(exercise["words"], Json(line.value)) > 0;
  };
  for (const Outline& line : step.children) {
    if (line.key.empty()) {
      const std::vector<std::string> cells = Pieces(line.value, "=");
      if (cells.size() != 2) line.Fail("an exercise's word is \"DRAWING = WORD\"");
      if (std::ranges::count(exercise["words"], Json(cells[1])) > 0)
        line.Fail("there is a word " + cells[1] + " already");
      exercise["words"].push_back(cells[1]);
      // The exercise itself lists just the word; its picture and its sound lie in the
      // configuration under that word. A later exercise with the same word replaces the entry.
      config["words"][cells[1]] = {
          {"pic", Cutout(author, {cells[0]}, kCardSize, line)},
          {"audio", author.workshop.Speech(cells[1] + ".", {}, line) + ".ogg"}};
    } else if (line.key == "sentence") {
      exercise["sentences"].push_back(author.Utterance(line.value, line));
    } else if (line.key == "letters") {
      // Check allows a SpellSubject one row, so the first word is the one whose letters are
      // missing.
      if (exercise["words"].empty()) line.Fail("the word stands above its letters");
      const std::string word = exercise["words"][0];
      const std::vector<std::string> letters = Pieces(line.value, " ,");
      if (letters.size() > kMostLetters) line.Fail("at most six letters can be missing");
      for (const std::string& letter : letters) {
        if (word.find(letter) != word.npos)
          line.Fail("a letter is named by its place in " + word + "; the first one is 0");
        // The copy of the line lets Number read a single piece and still report the right place.
        // As size_t a negative number becomes huge and fails as well: for "cat" 0 to 2 are valid.
        if (Outline number = line; number.value = letter, size_t(number.Number()) >= word.size())
          line.Fail(word + " has no letter " + letter + "; the first one is 0");
      }
      exercise["spell_letters"][word] = letters;
    } else if (line.key == "answer_word" && !isWord(line)) {
      line.Fail(line.value + " is none of the words above");
    } else if (line.key != "hint") {
      exercise[line.key] = line.value;
    }
  }
  return exercise;
}

}  // namespace

void AddVideos(Author& author, Json& lesson, Json& config) {
  for (const Outline& entry : author.source.children) {
    if (entry.key != "film") continue;
    // The reference leads into the configuration, so the "has_header_tail" set below lands in the
    // stored record.
    Json& record = config["videos"][entry.value] = Record(entry.value, Film::Shoot(author, entry));
    if (entry.Find("header")) record["has_header_tail"] = "true";
  }

  const Outline* video = author.source.Find("video");
  if (!video) return;
  const Film film = Named(author, *video);
  lesson["video"] = Record(video->value, film);
  // The two types of class read only questions of their own.
  const bool stops = !film.points.empty() && kExercises.contains(film.points[0].step->value);
  // The first point decides for the whole film. A later point of the other sort fails in Check, so
  // the two never mix in one class.
  for (const Film::Point& point : film.points) {
    Json entry = stops ? Exercise(author, point, config) : OverlayPoint(author, point);
    config["lessons"].push_back(std::move(entry));
  }
}

// A dubbed film gives its parts as a timeline and its points are not used. Any other film gives
// its points as questions over the running film, so kinds of kExercises fail here.
Json VideoMembers(Author& author, const Outline& entry) {
  const Film film = Named(author, entry);
  if (entry.key == "dub") {
    if (film.parts.empty()) entry.Fail("this film has no \"part:\" to dub");
    if (film.parts.size() > author.PageCount())
      entry.Fail("each part of a film to dub has the line of a page, and there are only " +
                 std::to_string(author.PageCount()) + " pages");
    return {{"video", Record(entry.value, film)}, {"input_timeline", film.parts}};
  }
  Json members{{"video", Record(entry.value, film)}};
  for (const Film::Point& point : film.points) {
    members["sub_sessions"].push_back(OverlayPoint(author, point));
  }
  return members;
}

void AddMouthVideos(Author& author, const Word& word, Json& record, Json& config) {
  // The record's key says "left" where the view is called "side": for "cat" the member
  // left_mouth_shape_video_id names the video "cat-side".
  for (const auto& [key, view] : {std::pair{"front", "front"}, {"left", "side"}}) {
    const std::string id = word.name + "-" + view;
    record[std::string(key) + "_mouth_shape_video_id"] = id;
    config["videos"][id] = Record(id, Film::OfLips(author, view, word.name + ".", *word.row));
  }
}

std::string FilmAlone(Author& author) {
  return Film::Shoot(author, author.source.Get("film")).address;
}

}  // namespace course
