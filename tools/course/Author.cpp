/*
 * Turns the rows of a course's outline into words, spoken lines and pictures, ordering speech and
 * images from the workshop and noting the path of each file it reads. The constructor reads the
 * word table first, since Filled later looks words up by their number. Sentence hands its rows to
 * Utterance, which gives equal rows one id and stores a record with voice and gestures. Scene
 * joins the layers of a picture, and Picture has them made. Bad input ends in Fail on the row to
 * blame, and the code after such a call counts on it not returning.
 */
#include "tools/course/Author.h"

#include <algorithm>
#include <set>

#include "tools/course/Names.h"

namespace course {
namespace {

// How a line can be said, beside the gestures of its course: see tools/say/README.md.
const std::set<std::string> kManners{"kind",    "happy", "curious", "sorry", "slow",
                                     "teacher", "man",   "child",   "mascot"};

// What the app plays, as recorders and phones write it.
const std::set<std::string> kRecordings{".wav", ".mp3", ".ogg", ".m4a", ".aac", ".3gp", ".webm"};

}  // namespace

// Positions are percentages, x of the sheet's width, y and size of its height, and y is the lower
// edge. The figure counts as square, so its half width has to be converted: size 40 on a sheet
// twice as wide as high covers 20 percent of the width, so x may lie between -10 and 110, and y
// between 0 and 140, the ends excluded.
bool IsSeen(const Sheet& sheet, const Figure& figure) {
  const double halfWidth = figure.size * sheet.height / sheet.width / 2;
  return figure.size > 0 && figure.x > -halfWidth && figure.x < 100 + halfWidth && figure.y > 0 &&
         figure.y < 100 + figure.size;
}

bool IsRecipe(const Outline& entry) { return entry.File().extension() == ".sound"; }

bool IsReading(const Outline& entry) {
  return entry.key == "normal_audio" || entry.key == "slow_audio";
}

// The word keeps the address of its row for later messages, so the outline must outlive it.
// `states` must not be empty, because the message names its first and last entry.
Word Word::Read(const Outline& row, const std::vector<std::string>& states) {
  const std::vector<std::string> cells = Pieces(tools::Typed(row.value), "|");
  if (cells.size() != 7) {
    row.Fail("a word is \"name | state | scene | move | picture | second picture | sounds\"");
  }
  if (std::ranges::count(states, cells[1]) == 0) {
    row.Fail("the second column says " + states.front() + " or " + states.back());
  }
  // The dash keeps the number of columns at seven where a word has no second picture; from here on
  // an empty name stands for that.
  const std::string photo = cells[5] == "-" ? "" : cells[5];
  return {&row, cells[0], cells[1], cells[2], cells[3], cells[4], photo, cells[6]};
}

Author::Author(const Outline& source, const Painter& painter, Workshop& workshop,
               std::vector<std::filesystem::path>& sources)
    : source(source), painter(painter), workshop(workshop), sources_(sources) {
  // A course may do without the table. The list then stays empty, and Filled refuses any number in
  // braces.
  if (const Outline* table = source.Find("words")) {
    for (const Outline& row : table->children)
      words.push_back(Word::Read(row, {"today", "studied"}));
  }
  // Others may picture a word before its own turn, and would be blamed for its drawing.
  std::set<std::string> names;
  std::map<std::string, std::string> owners;  // of the drawings
  for (const Word& word : words) {
    if (!names.insert(word.name).second)
      word.row->Fail("there is a word " + word.name + " already");
    // A set, so that a word with the same drawing in both columns has it tried only once.
    for (const std::string& drawing : std::set{word.picture, word.secondPicture}) {
      if (drawing.empty()) continue;
      painter.Draw({1, 1, 1}, {drawing, 0, 0, 1}, *word.row);
      // try_emplace leaves an existing entry alone, so the first word with a drawing stays its
      // owner: if cup, mug and glass share one, mug and glass are each reported against cup.
      const std::string& owner = owners.try_emplace(drawing, word.name).first->second;
      if (Lower(owner) != Lower(word.name))  // "A" and "a" are one to whoever listens
        warnings.push_back(word.row->At() + "\"" + word.name + "\" and \"" + owner +
                           "\" have one drawing, " + drawing +
                           ": where both stand still, one of two equal pictures is wrong");
    }
  }
}

size_t Author::PageCount() const {
  return std::ranges::count_if(source.children, [](const Outline& entry) {
    return entry.key == "page" || entry.key == "book";
  });
}

std::string Author::TextOfFile(const Outline& entry) {
  return ReadText(sources_.emplace_back(entry.File()));
}

pugi::xml_document Author::DrawingOf(const Outline& entry) {
  // The reference points into the vector and holds only until another path is appended, which
  // doesn't happen before the drawing is read.
  const std::filesystem::path& file = sources_.emplace_back(entry.File());
  if (!Drawings::IsDrawing(file)) Drawings::Refuse(file, entry);
  try {
    return Drawings::Read(file);
  } catch (const std::exception& error) {
    // Passing the message on through the entry ties a fault inside the file to the row that names
    // it.
    entry.Fail(error.what());
  }
}

Recording Author::RecordingOf(const Outline* entry) {
  if (!entry) return {};
  // The ending is compared in lower case, so FILE.MP3 will do, and before the file is read, so one
  // of a wrong kind never gets into the sources.
  const std::string ending = Lower(entry->File().extension());
  if (!kRecordings.contains(ending))
    entry->Fail(entry->key == "sound" || entry->key == "music"
                    ? "a sound is a recipe, FILE.sound, or a recording such as FILE.m4a"
                    : "a recording is a file such as FILE.m4a or FILE.mp3");
  Recording recording{ending, TextOfFile(*entry), entry};
  if (recording.content.empty()) entry->Fail(entry->value + " is empty");
  return recording;
}

std::string Author::Reading(const std::string& text, const Outline& owner, bool slow) {
  const Outline* own = owner.Find(slow ? "slow_audio" : "normal_audio");
  // With a recording, its own entry is passed on in place of the owner; without one,
  // RecordingOf(nullptr) gives an empty recording.
  return workshop.Speech(text, slow ? std::vector<std::string>{"slow"} : std::vector<std::string>(),
                         own ? *own : owner, RecordingOf(own));
}

// Works through the words by number, replacing each mark as often as it occurs: with the names
// apple and cup, "{1} and {0}" becomes "cup and apple". The column is a pointer to a member, so
// the same marks can give names for speech and drawings for figures.
std::string Author::Filled(std::string text, std::string Word::*column,
                           const Outline& asker) const {
  for (size_t index = 0; index < words.size(); ++index) {
    const std::string mark = "{" + std::to_string(index) + "}";
    for (size_t at; (at = text.find(mark)) != text.npos;) {
      text.replace(at, mark.size(), words[index].*column);
    }
  }
  // Any brace still here had no word to its number, so with two words "{2}" fails. It also means
  // that a text can't contain an opening brace of its own.
  if (text.find('{') != text.npos)
    asker.Fail(words.empty() ? "this course has no \"words:\" that a number in {} could name"
                             : "no word has this number; the last one is {" +
                                   std::to_string(words.size() - 1) + "}");
  return text;
}

std::string Author::Utterance(const std::string& row, const Outline& asker) {
  const Outline* own = asker.key.empty() ? asker.Find("audio") : nullptr;
  // The recording is part of the key: the same words recorded in two files get two ids, while an
  // exact repeat gets the first one back and orders nothing. The new number is one more than the
  // count so far, so ids run from "1" without gaps. Only a row without a key looks for a recording
  // below itself.
  const auto [known, isNew] = ids_.try_emplace(own ? row + "\n" + own->File().string() : row,
                                               std::to_string(ids_.size() + 1));
  if (!isNew) return known->second;

  // Without an opening bracket this is npos, and adding 1 to that gives 0. Below, the words are
  // then the whole row and the manners an empty string, with no case of their own.
  const size_t bracket = row.starts_with('(') ? row.find(')') : row.npos;
  if (row.starts_with('(') && bracket == row.npos)
    asker.Fail("a line is \"(mood, gesture) Her words.\", and this bracket isn't closed");
  const std::vector<std::string> said = Pieces(row.substr(bracket + 1), "");
  if (said.empty()) asker.Fail("a line is \"(mood, gesture) Her words.\", and this has no words");
  const std::string text = Filled(said.front(), &Word::name, asker);
  // The record must be used up before another utterance is added: ordered_json keeps its members
  // in a vector, and growing it would move them.
  Json& utterance = utterances_[known->second] = {{"id", known->second}, {"line", text}};
  std::vector<std::string> manners;
  for (const std::string& manner : Pieces(row.substr(0, bracket + 1), "(, )")) {
    const Outline* gestures = source.Find("gestures");
    // Gestures of the course are looked up first, so one named like a mood hides that mood.
    // Gestures go into the record as clips, while moods are collected for the voice.
    if (const Outline* gesture = gestures ? gestures->Find(manner) : nullptr) {
      utterance["animation_clips"].push_back({{"id", manner}, {"path", gesture->value}});
    } else if (kManners.contains(manner)) {
      manners.push_back(manner);
    } else {
      std::set<std::string> known = kManners;
      if (gestures)
        for (const Outline& gesture : gestures->children) known.insert(gesture.key);
      asker.Fail(manner + " is no mood, voice or gesture" +
                 (gestures ? Nearest(manner, known)
                           : "; the gestures come with \"include: shared/teacher.inc\""));
    }
  }
  Speak(utterance, "audio", "facetracking",
        workshop.Speech(text, manners, own ? *own : asker, RecordingOf(own)));
  return known->second;
}

Json Author::Sentence(const Outline& entry, bool asLists) {
  Json ids = Json::array();
  for (const Outline& row : entry.children) {
    if (row.key == "audio") row.Fail("a recording stands below its row, further in than that");
    if (!row.key.empty())
      row.Fail("only her words can stand here, as \"- Hello!\"; does this stand too far in?");
    for (const Outline& detail : row.children)
      if (detail.key != "audio") detail.Fail("below her words only \"audio:\" can stand");
    if (row.value.starts_with('@')) {
      // The shared rows are added one by one, not as a list in a list. As rows of "lines:" may not
      // name others, this goes one level deep and can't run in a circle.
      const Outline& shared = source.Get("lines", row.value.substr(1), row);
      if (entry.key == "lines") row.Fail("shared lines can't name others");
      for (const Json& id : Sentence(shared, asLists)) ids.push_back(id);
      continue;
    }
    // With `asLists` the new element starts as null and becomes an array at the first push_back.
    // If "Hi! + Look!" gets the ids 1 and 2, the result is [["1","2"]], otherwise ["1","2"].
    Json& list = asLists ? ids.emplace_back() : ids;
    const std::vector<std::string> pieces = Pieces(row.value, "+");
    if (pieces.size() > 1 && !row.children.empty())
      row.children.front().Fail("a recording is of one utterance, and this row has several");
    for (const std::string& piece : pieces) list.push_back(Utterance(piece, row));
  }
  if (ids.empty())
    entry.Fail(
        "she has nothing to say here: her words are rows \"- Hello!\", further in than this line");
  return ids;
}

std::string Author::Picture(const std::string& title, const Sheet& sheet, const std::string& layers,
                            const Outline& asker) {
  return workshop.Picture(title, Painter::Picture(sheet, layers), asker) + ".png";
}

// Layers are joined in the order of their rows. Only figures, the rows without a key, may have
// rows below them.
std::string Author::Scene(const Sheet& sheet, const Outline& entry) {
  std::string layers;
  for (const Outline& layer : entry.children) {
    if (!layer.key.empty()) layer.HasNothingBelow();
    // Pages and books carry their recordings among their layers; in another kind of picture such a
    // row falls through to the failure at the end.
    if (IsReading(layer) && (entry.key == "page" || entry.key == "book")) continue;
    if (layer.key == "backdrop") {
      // A scene may not take in another one, so this recursion ends after one step.
      layers += Painter::Backdrop(sheet, DrawingOf(layer).document_element());
    } else if (layer.key == "in" && entry.key != "scene") {
      layers += Scene(sheet, source.Get("scene", layer.value, layer));
    } else if (layer.key == "title") {
      layers += Painter::Title(sheet, Filled(layer.value, &Word::name, layer), 0.18 * sheet.height,
                               0.12 * sheet.height);
    } else if (layer.key.empty()) {
      for (const Outline& detail : layer.children)
        if (detail.key != "move" && detail.key != "called")
          detail.Fail("below a figure only \"move:\" and \"called:\" can stand");
      if (const Outline* called = layer.Find("called"); called && !layer.Find("move"))
        called->Fail("only a figure with a \"move:\" answers to names");
      const Figure figure = FigureOf(layer);
      if (!IsSeen(sheet, figure)) layer.Fail("this figure lies outside its picture");
      layers += painter.Draw(sheet, figure, layer);
    } else {
      layer.Fail("\"" + layer.key + ":\" can't stand in this picture");
    }
  }
  return layers;
}

Figure Author::FigureOf(const Outline& row) const {
  return Figure::Read(Filled(row.value, &Word::picture, row), row);
}

// The key is taken from the size before the insertion changes it. Nothing may be removed from such
// a map, or a later item would land on a key in use.
void Append(Json& map, Json item) {
  const std::string index = std::to_string(map.size());
  map[index] = std::move(item);
}

void Speak(Json& record, const char* voice, const char* face, const std::string& speech) {
  record[voice] = speech + ".ogg";
  record[face] = speech + ".bytes";
}

}  // namespace course
