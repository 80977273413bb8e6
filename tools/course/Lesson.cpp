#include "tools/course/Lesson.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <set>

#include "tools/course/Outline.h"
#include "tools/course/Painter.h"
#include "tools/course/Workshop.h"

namespace course {
namespace {

using Json = nlohmann::ordered_json;

// The modules scale a word's animation as if its card were 1300 or 871 units wide.
constexpr Sheet kCard{1300, 900, 0.8};
constexpr Sheet kSquare{871, 871, 0.6};
constexpr Sheet kPage{1880, 1200, 0.7};
constexpr Sheet kThumbnail{1880, 1200, 0.45};

// A row of "words:".
struct Word {
  static Word Read(const Outline& row) {
    const std::vector<std::string> cells = Pieces(row.value, "|");
    if (cells.size() != 7) {
      row.Fail("a word is \"name | state | scene | move | emoji | second emoji | sounds\"");
    }
    if (cells[1] != "today" && cells[1] != "studied") row.Fail("a word is today or studied");
    return {&row, cells[0], cells[1], cells[2], cells[3], cells[4], cells[5], cells[6]};
  }

  // "f=F i=IH sh=SH" gives [["f", ["F"]], ...]; "x=K+S" has two sounds, "e=" none, "_" is a space.
  Json LetterGroups() const {
    Json groups = Json::array();
    std::string spelled;
    for (const std::string& group : Pieces(sounds, " ")) {
      const size_t equals = std::min(group.find('='), group.size());
      std::string letters = group.substr(0, equals);
      std::ranges::replace(letters, '_', ' ');
      groups.push_back(Json::array({letters, Pieces(group.substr(equals), "=+")}));
      spelled += letters;
    }
    if (spelled != name) row->Fail("the sounds spell " + spelled + ", not " + name);
    return groups;
  }

  const Outline* row;
  std::string name, state, scene, move, emoji, secondEmoji, sounds;
};

class Author {
 public:
  Author(const Outline& source, const Painter& painter, Workshop& workshop,
         std::vector<std::filesystem::path>& sources)
      : source_(source), painter_(painter), workshop_(workshop), sources_(sources) {
    if (const Outline* table = source.Find("words")) {
      for (const Outline& row : table->children) words_.push_back(Word::Read(row));
    }
  }

  Json Lesson() {
    static const std::set<std::string> known{
        "title", "type", "author", "illustrator", "teacher", "brain", "cover",
        "words", "page", "module", "gestures",    "lines",   "scene", "move"};
    Json config{{"lessons", Json::array()}, {"teacher_avatar", Avatar()}};
    for (const Outline& entry : source_.children) {
      if (!known.contains(entry.key)) entry.Fail("a course has no \"" + entry.key + ":\"");
      if (entry.key == "module") config["lessons"].push_back(Module(entry));
      if (entry.key == "brain") config["teacher_brain"].push_back(Members(entry));
      if (entry.key == "page")
        Append(config["book_pages"], Page(entry, config["book_pages"].size()));
      if (entry.key == "author" || entry.key == "illustrator") {
        config["settings"]["book_" + entry.key] = entry.value;
      }
    }
    for (const Word& word : words_) Append(config["words"], Record(word));
    config["animojis"] = utterances_;

    const Outline& cover = source_.Get("cover");
    const std::string thumbnail = Picture("cover", kThumbnail, Scene(kThumbnail, cover), cover);
    return {{"id", Id()},
            {"course_name", source_.Get("title").value},
            {"type", source_.Get("type").value},
            {"thumbnail", thumbnail},
            {"course_thumbnail", thumbnail},
            {"config", config}};
  }

 private:
  static void Append(Json& map, Json item) {
    const std::string index = std::to_string(map.size());
    map[index] = std::move(item);
  }

  std::string Id() const { return source_.file.stem(); }

  std::string TextOfFile(const Outline& entry) {
    return ReadText(sources_.emplace_back(entry.File()));
  }

  Json Avatar() { return Json::parse(TextOfFile(source_.Get("teacher"))); }

  // Replaces "{2}" by a column of the third word.
  std::string Filled(std::string text, std::string Word::* column, const Outline& asker) const {
    for (size_t index = 0; index < words_.size(); ++index) {
      const std::string mark = "{" + std::to_string(index) + "}";
      for (size_t at; (at = text.find(mark)) != text.npos;) {
        text.replace(at, mark.size(), words_[index].*column);
      }
    }
    if (text.find('{') != text.npos) asker.Fail("no word has this number");
    return text;
  }

  // --- What the teacher says ---

  // The id of "(manners) text". Ids are numbers, because small talk reports its question as one.
  std::string Utterance(const std::string& row, const Outline& asker) {
    const auto [known, isNew] = ids_.try_emplace(row, std::to_string(ids_.size() + 1));
    if (!isNew) return known->second;

    const size_t bracket = row.starts_with('(') ? row.find(") ") : row.npos;
    const std::string text =
        Filled(bracket == row.npos ? row : row.substr(bracket + 2), &Word::name, asker);
    Json& utterance = utterances_[known->second] = {{"id", known->second}, {"line", text}};
    std::vector<std::string> manners;
    for (const std::string& manner : Pieces(row.substr(0, bracket + 1), "(, )")) {
      if (const Outline* gesture = source_.Get("gestures").Find(manner)) {
        utterance["animation_clips"].push_back({{"id", manner}, {"path", gesture->value}});
      } else {
        manners.push_back(manner);
      }
    }
    Speak(utterance, "audio", "facetracking", workshop_.Speech(text, manners, asker));
    return known->second;
  }

  static void Speak(Json& record, const char* voice, const char* face, const std::string& speech) {
    record[voice] = speech + ".wav";
    record[face] = speech + ".bytes";
  }

  // The ids of the rows below `entry`. "- @name" stands for the rows of "lines: name". With
  // `asLists` each row is a list of its own, whose utterances are parted by "+".
  Json Sentence(const Outline& entry, bool asLists) {
    Json ids = Json::array();
    for (const Outline& row : entry.children) {
      if (!row.key.empty() || !row.children.empty()) row.Fail("only rows can stand here");
      if (row.value.starts_with('@')) {
        const Outline& shared = source_.Get("lines", row.value.substr(1), row);
        if (entry.key == "lines") row.Fail("shared lines can't name others");
        for (const Json& id : Sentence(shared, asLists)) ids.push_back(id);
        continue;
      }
      Json& list = asLists ? ids.emplace_back() : ids;
      for (const std::string& piece : Pieces(row.value, "+")) list.push_back(Utterance(piece, row));
    }
    if (ids.empty()) entry.Fail("she has nothing to say here");
    return ids;
  }

  // --- Modules ---

  Json Module(const Outline& entry) {
    Json module{{"session_name", entry.value}};
    module.update(Members(entry));
    return module;
  }

  Json Members(const Outline& parent) {
    Json members = Json::object();
    for (const Outline& entry : parent.children) {
      const std::string& key = entry.key;
      if (key.empty()) {
        entry.Fail("a row needs a key above it");
      } else if (key == "only") {
        members["available_pages_range"] = Range(entry);
      } else if (key == "answer") {
        const Json feedback = entry.Find("question") ? Members(entry) : Sentence(entry, false);
        std::string alternatives;
        for (const std::string& piece : Pieces(entry.value, ",")) alternatives += "," + piece;
        members["answer"].push_back({{"key", alternatives.erase(0, 1)}, {"Feedback", feedback}});
      } else if (key == "thumb_up" || key == "thumb_down") {
        members["answer"].push_back(Json{{key, Sentence(entry, false).front()}});
      } else if (entry.value.empty()) {
        members[key] = Sentence(entry, key.ends_with("_array"));
      } else {
        const bool isSwitch = entry.value == "true" || entry.value == "false";
        members[key] = isSwitch ? Json(entry.value == "true") : Json(entry.value);
      }
    }
    return members;
  }

  // Numbers of words or pages; "today" and "studied" stand for those of such words.
  Json Range(const Outline& entry) const {
    const size_t pages = std::ranges::count(source_.children, "page", &Outline::key);
    Json range = Json::array();
    for (const std::string& piece : Pieces(entry.value, " ,")) {
      const size_t before = range.size();
      for (size_t index = 0; index < std::max(words_.size(), pages); ++index) {
        const std::string number = std::to_string(index);
        if (piece == number || (index < words_.size() && piece == words_[index].state)) {
          range.push_back(number);
        }
      }
      if (range.size() == before) entry.Fail("there is no word or page " + piece);
    }
    return range;
  }

  // --- Pictures, words and pages ---

  std::string Picture(const std::string& title, const Sheet& sheet, const std::string& layers,
                      const Outline& asker) {
    return workshop_.Picture(title, Painter::Picture(sheet, layers), asker) + ".png";
  }

  // The backdrop and the figures below `entry`, in their order.
  std::string Scene(const Sheet& sheet, const Outline& entry) {
    std::string layers;
    for (const Outline& layer : entry.children) {
      if (layer.key == "backdrop") {
        layers += Painter::Backdrop(sheet, TextOfFile(layer), layer);
      } else if (layer.key == "in" && entry.key != "scene") {
        layers += Scene(sheet, source_.Get("scene", layer.value, layer));
      } else if (layer.key.empty()) {
        const Figure figure = Figure::Read(Filled(layer.value, &Word::emoji, layer), layer);
        layers += painter_.Draw(sheet, figure, layer);
      } else {
        layer.Fail("\"" + layer.key + ":\" can't stand in this picture");
      }
    }
    return layers;
  }

  std::string Animation(const Word& word, const Sheet& sheet, const Figure& figure) {
    const Outline& move = source_.Get("move", word.move, *word.row);
    std::string poses = "animation animation " + move.Get("seconds").value + "\n";
    for (const Outline& row : move.children) {
      if (row.key.empty()) poses += "  " + row.value + "\n";
    }
    const std::string svg = Painter::Picture(sheet, painter_.DrawParts(sheet, figure, *word.row));
    return workshop_.Skeleton(word.name + " moving", svg, poses, move);
  }

  Json Record(const Word& word) {
    const Outline& row = *word.row;
    Json record{{"id", Id() + "-" + word.name},
                {"name", word.name},
                {"study_state", word.state},
                {"phonemes", Json::array({word.LetterGroups()})}};
    Speak(record, "normal_audio", "normal_json", workshop_.Speech(word.name + ".", {}, row));
    Speak(record, "slow_audio", "slow_json", workshop_.Speech(word.name + ".", {"slow"}, row));

    // A square card is small and lies among others, so nothing stands on it beside the word.
    const Outline& scene = source_.Get("scene", word.scene, row);
    const Outline& backdrop = scene.Get("backdrop");
    const std::string wide = Scene(kCard, scene);
    const std::string square = Painter::Backdrop(kSquare, TextOfFile(backdrop), backdrop);
    const Figure figure{word.emoji, 50, 86, 74};
    const Figure alone{.emoji = word.emoji, .x = 50, .y = 92, .size = 96, .flying = true};
    const Figure second{.emoji = word.secondEmoji, .x = 50, .y = 85, .size = 80, .flying = true};
    const auto paint = [&](const std::string& key, const Sheet& sheet, const std::string& layers) {
      const std::string kind = key.substr(key.find_last_of("-_"));
      record[key] =
          Picture((key.starts_with("pic") ? word.name : word.scene) + kind, sheet, layers, row);
    };
    paint("pic-cartoon-color", kCard, wide + painter_.Draw(kCard, figure, row));
    paint("pic-cartoon-line", kCard,
          Painter::Paper("#fff") + painter_.DrawLines(kCard, figure, row));
    paint("pic-cartoon-choose", kSquare, square + painter_.Draw(kSquare, figure, row));
    paint("pic-cartoon-select", kSquare, painter_.Draw(kSquare, alone, row));
    paint("pic-cartoon-live", kSquare,
          Painter::Paper("#fdeccb") + painter_.Draw(kSquare, second, row));
    paint("animation_bg_regular", kCard, wide);
    paint("animation_bg_square", kSquare, square);

    const std::string onCard = Animation(word, kCard, figure);
    const std::string onSquare = Animation(word, kSquare, figure);
    record.update({{"animation_rectangular_jsonV2", onCard + ".json"},
                   {"animation_rectangular_atlas", onCard + ".atlas"},
                   {"animation_rectangular_png", onCard + ".png"},
                   {"animation_square_json", onSquare + ".json"},
                   {"animation_square_atlas", onSquare + ".atlas"},
                   {"animation_square_png", onSquare + ".png"}});
    return record;
  }

  // The first page is the cover; it shows the course's cover unless it has a picture of its own.
  Json Page(const Outline& entry, size_t number) {
    const std::string title = "page " + std::to_string(number);
    const Outline& scene = number == 0 && entry.children.empty() ? source_.Get("cover") : entry;
    const std::string picture = Picture(title, kPage, Scene(kPage, scene), entry);
    const std::string line = Filled(entry.value, &Word::name, entry);
    Json page{{"id", Id() + "-" + std::to_string(number)},
              {"name", number == 0 ? "cover page" : title},
              {"group_id", Id()},
              {"line", line},
              {"words_number", Pieces(line, " ").size()},
              {"pic", picture}};
    Speak(page, "read_sound", "read_json", workshop_.Speech(line, {}, entry));
    Speak(page, "slow_sound", "slow_json", workshop_.Speech(line, {"slow"}, entry));
    return page;
  }

  const Outline& source_;
  const Painter& painter_;
  Workshop& workshop_;
  std::vector<std::filesystem::path>& sources_;
  std::vector<Word> words_;
  std::map<std::string, std::string> ids_;  // of the utterances, by their row
  Json utterances_ = Json::object();
};

}  // namespace

std::string WriteLesson(const Outline& source, const Painter& painter, Workshop& workshop,
                        std::vector<std::filesystem::path>& sources) {
  return Author(source, painter, workshop, sources).Lesson().dump(2) + "\n";
}

}  // namespace course
