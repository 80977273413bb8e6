/*
 * Turns the steps of an outline into a timed script in JSON, with subtitles, and orders the film
 * from the workshop. Director keeps one clock, now_, in seconds: steps write their actors, lines
 * and stops at that time and may move it on. An actor enters with an open end, which a later cut,
 * title or hide closes. cast_ leads from the names in the picture to indices in actors_, and a cut
 * empties it. Finish comes last, as it reads all that the steps have gathered.
 */
#include "tools/course/Film.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <regex>
#include <set>
#include <sstream>
#include <utility>

#include "tools/course/Names.h"
#include "tools/sound/Recipe.h"

namespace course {
namespace {

// Used only to suggest a near name for an unknown key; Take decides by its own comparisons, so a
// new step belongs in both.
const std::set<std::string> kSteps{"in",   "backdrop", "show", "move",  "hide",  "title",
                                   "wait", "music",    "part", "point", "header"};
const std::set<std::string> kPlain{"", "music", "header", "title", "move", "hide", "wait", "part"};
constexpr double kOpenEnd = 1e9;
constexpr double kBreath = 0.3;     // after a line, and before a film's first step
constexpr double kFarewell = 0.15;  // who is hidden goes while the next ones come
constexpr double kFeet = 100 * 30.0 / 32;
constexpr Sheet kLipsSheet{432, 324, 1};

// What a line is given. Where nobody has recorded it, a computer hurries if it needs more.
double SecondsFor(const tools::SpokenLine& line, const tools::Recordings& recordings) {
  if (const auto speech = recordings.Play(line)) return speech->Length();
  const std::string& text = line.text;
  // The text is counted in bytes. "Hello, cat!" has 11 and two stops: 0.45 + 0.792 + 0.44 is about
  // 1.68 seconds, or 2.4 for a slow speaker.
  const auto stops = std::ranges::count_if(text, [](char c) { return std::strchr(",.!?", c); });
  return (0.45 + 0.072 * text.size() + 0.22 * stops) / (line.speaker.slow ? 0.7 : 1);
}

std::string SubtitleTime(double seconds) {
  // Rounded once, before it is split, so that 59.9996 becomes 00:01:00,000 and not a 60th second.
  // 3661.5 gives 01:01:01,500.
  const int thousandths = std::lround(seconds * 1000);
  char text[40];
  std::snprintf(text, sizeof text, "%02d:%02d:%02d,%03d", thousandths / 3600000,
                thousandths / 60000 % 60, thousandths / 1000 % 60, thousandths % 1000);
  return text;
}

double SecondsOf(const std::string& text, const Outline& asker) {
  const double seconds = asker.NumberIn(text);
  if (seconds < 0) asker.Fail("no time is below 0");
  return seconds;
}

// A figure may wait beside the picture.
void CheckPlace(double x, double y, const Outline& asker) {
  if (std::min(x, y) < -100 || std::max(x, y) > 200)
    asker.Fail("this lies far outside the picture, which ends at 100");
}

// Takes a film's steps one after the other and writes the script for `nimbra-film`.
class Director {
 public:
  Director(Author& author, Sheet sheet) : author_(author), sheet_(sheet) {}

  void Take(const Outline& step) {
    const std::string& key = step.key;
    if (kPlain.contains(key)) step.HasNothingBelow();
    if (key == "in" || key == "backdrop") return Cut(step);
    if (key == "music") return Play(step);
    if (key == "header") return;
    if (actors_.empty()) step.Fail("a film begins with \"in:\" or \"backdrop:\"");

    if (key.empty()) return Say(step);
    if (key == "show") return Show(step);
    if (key == "title") return Title(step);
    if (key == "move") return Move(step);
    if (key == "hide") return Hide(step);
    if (key == "wait") return void(now_ += SecondsOf(step.value, step));
    // The first part begins at 0, however late its step stands, so what precedes it belongs to it.
    if (key == "part") return film_.parts.push_back(film_.parts.empty() ? 0 : now_);
    if (key == "point") return Ask(step);
    step.Fail("a film has no \"" + key + ":\"" + Nearest(key, kSteps));
  }

  // Returns the index in actors_, which stays valid because actors are only appended. The test for
  // a fresh cut compares doubles exactly, which works because Cut sets now_ to that same sum:
  // after a cut at 5 the clock says 5.3, and a figure shown then is there from 5.
  int Enter(const std::string& role, const std::string& drawing, const Figure& place = {},
            const std::string& life = "") {
    // Who is shown before anything else happens has been there since the cut.
    const double from = now_ == cutAt_ + kBreath ? cutAt_ : now_;
    actors_.push_back({{"role", role},
                       {"from", from},
                       {"until", kOpenEnd},
                       {"drawing", drawing},
                       {"life", life},
                       {"way", Json::array({Stop(place)})}});
    return static_cast<int>(actors_.size()) - 1;
  }

  void Speak(const std::string& text, const std::string& speaker, bool slow, int actor) {
    spoken_.push_back({text, {speaker, slow}});
    const double until = now_ + SecondsFor(spoken_.back(), author_.workshop.recordings);
    lines_.push_back({{"from", now_},
                      {"until", until},
                      {"text", text},
                      {"speaker", speaker},
                      {"slow", slow},
                      {"actor", actor}});
    static const std::regex kSounds("/[A-Z ]+/");
    // Capitals between slashes stay in the script's line but not in the subtitle: "Say /K AE T/
    // now" loses the slashes and all between them.
    subtitles_.push_back({now_, until, std::regex_replace(text, kSounds, "")});
    now_ = until + kBreath;
  }

  Film Finish(const std::string& title, const Outline& asker) {
    if (actors_.empty()) asker.Fail("this film shows nothing");
    const Json script{{"width", sheet_.width}, {"height", sheet_.height}, {"seconds", now_},
                      {"music", music_},       {"actors", actors_},       {"lines", lines_}};
    std::istringstream music(music_);
    for (auto& line : tools::LinesOf(music)) spoken_.push_back(std::move(line));
    // A recipe's comments may be in any encoding.
    const std::string text = script.dump(-1, ' ', false, Json::error_handler_t::replace);
    film_.address = author_.workshop.Film(title, text, Subtitles(), spoken_, recording_, asker);
    return film_;
  }

 private:
  struct Cast {
    int actor;
    Figure figure;
    double arrival = 0;
  };
  struct Subtitle {
    double from, until;
    std::string text;
  };

  std::string Subtitles() const {
    std::string file;
    for (int number = 0; const Subtitle& line : subtitles_) {
      file += std::to_string(++number) + "\n" + SubtitleTime(line.from) + " --> " +
              SubtitleTime(line.until) + "\n" + line.text + "\n\n";
    }
    return file + "\n";
  }

  // Reads the clock, so callers set now_ first. Places are percents of the sheet: on 960 x 540, x
  // 50 and y 92 become 480 and 497.
  Json Stop(const Figure& place) const {
    return {{"time", now_},
            {"x", std::round(place.x * sheet_.width / 100)},
            {"y", std::round(place.y * sheet_.height / 100)}};
  }

  // Of several with that name, the last one to come.
  auto Named(const std::string& name, const Outline& asker) {
    const std::string filled = author_.Filled(name, &Word::picture, asker);
    if (!cast_.contains(filled)) asker.Fail(name + " is not in the picture" + Nearest(name, cast_));
    // Equal names keep their order of insertion, so the last of them stands just before the upper
    // bound; the check above rules out that there is none.
    return std::prev(cast_.upper_bound(filled));
  }

  void Play(const Outline& step) {
    if (!music_.empty() || recording_.namedBy) step.Fail("there is a \"music:\" already");
    const bool isRecipe = IsRecipe(step);
    music_ = isRecipe ? author_.TextOfFile(step) : "";
    recording_ = isRecipe ? Recording() : author_.RecordingOf(&step);
  }

  void Cut(const Outline& step) {
    cutAt_ = actors_.empty() ? 0 : now_;
    now_ = cutAt_ + kBreath;
    // The minimum keeps earlier ends: who was hidden at 3 is still gone at 3 when the cut comes at
    // 5, while a farewell that would outlast the cut is shortened to it.
    for (Json& actor : actors_) actor["until"] = std::min(actor["until"].get<double>(), cutAt_);
    cast_.clear();
    Outline scenery = step;  // the rows below it stand still
    // The step becomes the first row below its own copy, without children, so that Scene gets the
    // scenery and what stands in it as rows side by side.
    scenery.children.insert(scenery.children.begin(), step)->children.clear();
    Enter("scenery", Painter::Picture(sheet_, author_.Scene(sheet_, scenery)));
  }

  void Show(const Outline& step) {
    const Figure figure = author_.FigureOf(step);
    CheckPlace(figure.x, figure.y, step);
    for (const Outline& detail : step.children)
      if (detail.key != "drawing") detail.Fail("below a figure only \"drawing:\" can stand");
    // The figure gets a square of its own, in pixels: size 50 on a sheet 540 high gives 270.
    // Inside it is drawn as flying, whatever it is; its real kind goes to Enter as the role.
    const double size = std::round(figure.size * sheet_.height / 100);
    const Sheet square{size, size, 1};
    const Figure alone{figure.picture, 50, kFeet, 100, figure.flipped, true};
    const Outline* own = step.Find("drawing");
    const Painter& painter = author_.painter;
    const Painter::Puppet puppet =
        own ? painter.DrawPuppet(square, alone, author_.DrawingOf(*own).document_element())
            : Painter::Puppet{painter.DrawParts(square, alone, "", step),
                              painter.Poses({}, alone, "", step)};
    const int actor = Enter(figure.flying ? "flier" : "walker",
                            Painter::Picture(square, puppet.parts), figure, puppet.poses);
    cast_.emplace(figure.word.empty() ? figure.picture : figure.word, Cast{actor, figure});
  }

  // It takes the place of the one before.
  void Title(const Outline& step) {
    if (const auto last = cast_.find("title"); last != cast_.end()) {
      actors_[last->second.actor]["until"] = now_;
      cast_.erase(last);
    }
    const Sheet strip{sheet_.width, 110, 1};
    const std::string drawing = Painter::Picture(
        strip, Painter::Title(strip, author_.Filled(step.value, &Word::name, step), 76, 68));
    const Figure place{.x = 50, .y = 30};
    cast_.emplace("title", Cast{Enter("title", drawing, place), place});
  }

  void Move(const Outline& step) {
    const std::vector<std::string> words = Pieces(step.value, " ");
    if (words.size() < 3) step.Fail("a move is \"NAME X Y\", and perhaps its seconds");
    const double x = step.NumberIn(words[1]), y = step.NumberIn(words[2]);
    CheckPlace(x, y, step);
    const double seconds = words.size() > 3 ? SecondsOf(words[3], step) : 1.4;
    const bool meanwhile = words.size() == 5 && words[4] == "meanwhile";
    if (words.size() > 4 && !meanwhile)
      step.Fail("behind a move's seconds only \"meanwhile\" can stand");
    Cast& cast = Named(words[0], step)->second;
    // A figure still under way finishes its earlier move first. At 10, a move of 2 seconds
    // "meanwhile" sets its arrival to 12 and the clock back to 10; its next move, of 1 second,
    // then runs from 12 to 13, and takes the clock along unless it is "meanwhile" too.
    const double from = std::exchange(now_, std::max(now_, cast.arrival));
    // This stop at the old place marks when the new move starts; without it the way would not say
    // how long the figure stood still.
    actors_[cast.actor]["way"].push_back(Stop(cast.figure));
    cast.figure.x = x;
    cast.figure.y = y;
    cast.arrival = now_ += seconds;
    actors_[cast.actor]["way"].push_back(Stop(cast.figure));
    if (meanwhile) now_ = from;
  }

  void Hide(const Outline& step) {
    // Each name takes out the last figure called so: "cat cat" hides two, and fails if there is
    // only one.
    for (const std::string& name : Pieces(step.value, " ,")) {
      const auto leaver = Named(name, step);
      actors_[leaver->second.actor]["until"] = now_ + kFarewell;
      cast_.erase(leaver);
    }
  }

  // "WHO (manners): text", "WHO: (manners) text", "(manners) text" or "text".
  void Say(const Outline& row) {
    // The groups are the name, the manners behind it, the manners without a name, and the words:
    // "cat (slow): Hi" gives "cat", "slow", nothing and "Hi". A first word with a colon counts as
    // a name, so the narrator's "Look: a cat" needs manners in front.
    static const std::regex kLine(
        R"((?:([\w{}'-]+)(?: \(([a-z, ]+)\))?:(?: |$))?(?:\(([a-z, ]+)\)(?: |$))?(.*))");
    std::smatch line;
    std::regex_match(row.value, line, kLine);
    if (line[4].length() == 0) row.Fail("this line has no words");
    if (line[1].matched && !cast_.contains(author_.Filled(line[1], &Word::picture, row)))
      row.Fail("nobody in the picture is called " + line.str(1) +
               "; if the narrator says this, write \"- (teacher) " + row.value + "\"");
    std::string speaker = line[1].matched ? "child" : "teacher";
    bool slow = false;
    for (const std::string& manner : Pieces(line.str(2) + line.str(3), ", ")) {
      manner == "slow" ? void(slow = true) : void(speaker = manner);
      if (manner != "slow" && !tools::Speaker::Named(manner))
        row.Fail(manner + " is no speaker; there are child, man, mascot and teacher");
    }
    Speak(author_.Filled(line[4], &Word::name, row), speaker, slow,
          line[1].matched ? Named(line[1], row)->second.actor : -1);
  }

  // The microphone is open for so long, with the sound that opens it.
  double SecondsToSay(const Outline& words) const {
    return 3 + Pieces(author_.Filled(words.value, &Word::name, words), " ").size();
  }

  void Ask(const Outline& step) {
    const Outline* seconds = step.Find("seconds");
    const Outline* words = step.Find("read_text");
    // The clock goes to the end of the time for the answer. With 2 seconds and three words to read
    // at 10, it goes to 12 and then to 16, as SecondsToSay gives 3 + 3. Without "seconds" the
    // point takes no time, even if it has words.
    const double from =
        std::exchange(now_, now_ + (seconds ? SecondsOf(seconds->value, *seconds) : 0));
    if (seconds && words) now_ = std::max(now_, from + SecondsToSay(*words));
    // The point keeps the step's address, so the outline must outlive the film.
    Film::Point& point = film_.points.emplace_back(Film::Point{&step, from, now_});
    // Who arrives after `from` counts even if bound for a place outside the picture, since it may
    // be seen on its way.
    for (const auto& [name, cast] : cast_) {
      if (cast.arrival > from || IsSeen(sheet_, cast.figure))
        point.figures.emplace(name, Film::Seen{cast.figure, cast.arrival});
    }
    // The task can be read until its time is up, unless the child has other words to read.
    if (words) {
      lastReading_ = from;
    } else if (now_ > from && !subtitles_.empty() && subtitles_.back().from > lastReading_) {
      // Only a line that began after the last reading is stretched; an older one would otherwise
      // stay through everything that came since.
      subtitles_.back().until = now_;
    }
    now_ += kBreath;
  }

  Author& author_;
  const Sheet sheet_;
  Film film_;
  // The clock starts as if there had been a cut at 0, which OfLips relies on, as it makes none.
  double cutAt_ = 0, now_ = kBreath;
  Json actors_ = Json::array(), lines_ = Json::array();
  std::vector<tools::SpokenLine> spoken_;
  std::multimap<std::string, Cast> cast_;
  std::vector<Subtitle> subtitles_;
  double lastReading_ = 0;  // when a question last gave the child words to say
  std::string music_;       // a recipe
  Recording recording_;
};

}  // namespace

Film Film::Shoot(Author& author, const Outline& script) {
  Director director(author, kSheet);
  for (const Outline& step : script.children) director.Take(step);
  return director.Finish(script.value, script);
}

Film Film::OfLips(Author& author, const std::string& view, const std::string& text,
                  const Outline& asker) {
  Director director(author, kLipsSheet);
  // Enter runs first, being an argument, so the actor is there from 0 and the line can carry its
  // index.
  director.Speak(text, "teacher", true, director.Enter(view, ""));
  return director.Finish(text + " " + view, asker);
}

}  // namespace course
