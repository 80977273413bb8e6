#pragma once

#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "tools/course/Outline.h"
#include "tools/course/Painter.h"
#include "tools/course/Workshop.h"

namespace course {

using Json = nlohmann::ordered_json;

// A row of "words:" or "review:".
struct Word {
  static Word Read(const Outline& row, const std::vector<std::string>& states);

  const Outline* row;
  std::string name, state, scene, move, picture, secondPicture, sounds;  // the second may be empty
};

// Whether the file that it names is a sound's recipe; else it should be a recording.
bool IsRecipe(const Outline& entry);
// Whether it names somebody's recording of what stands above it: a word, or a page.
bool IsReading(const Outline& entry);
// Whether any of it can lie within the picture.
bool IsSeen(const Sheet& sheet, const Figure& figure);

// What every subject of a course needs: its source, the teacher's lines and pictures.
class Author {
 public:
  // Orders every file that it names from `workshop`, and appends those that it reads to `sources`.
  Author(const Outline& source, const Painter& painter, Workshop& workshop,
         std::vector<std::filesystem::path>& sources);

  std::string Id() const { return source.file.stem(); }
  size_t PageCount() const;  // with the covers
  std::string TextOfFile(const Outline& entry);
  pugi::xml_document DrawingOf(const Outline& entry);  // in the file that it names
  // The file that `entry` names; nothing without `entry`.
  Recording RecordingOf(const Outline* entry);
  // How a word or a page is read: in the recording that stands below it, or else by a voice.
  std::string Reading(const std::string& text, const Outline& owner, bool slow = false);
  // Replaces "{2}" by a column of the third word.
  std::string Filled(std::string text, std::string Word::*column, const Outline& asker) const;

  // The id of "(manners) text". Ids are numbers, because small talk reports its question as one.
  // An "audio:" below the asker is somebody's recording of it.
  std::string Utterance(const std::string& row, const Outline& asker);
  // The ids of the rows below `entry`. "- @name" stands for the rows of "lines: name". With
  // `asLists` each row is a list of its own, whose utterances are parted by "+".
  Json Sentence(const Outline& entry, bool asLists = false);
  const Json& Utterances() const { return utterances_; }

  // The address of a picture of these layers.
  std::string Picture(const std::string& title, const Sheet& sheet, const std::string& layers,
                      const Outline& asker);
  // The backdrop and the figures below `entry`, in their order.
  std::string Scene(const Sheet& sheet, const Outline& entry);
  Figure FigureOf(const Outline& row) const;

  // What the course can be made with, though something in it can't be played, or be told apart.
  std::vector<std::string> warnings;

  const Outline& source;
  const Painter& painter;
  Workshop& workshop;
  std::vector<Word> words;

 private:
  std::vector<std::filesystem::path>& sources_;
  std::map<std::string, std::string> ids_;  // of the utterances, by their row
  Json utterances_ = Json::object();
};

// To a map whose keys are "0", "1" and so on.
void Append(Json& map, Json item);
// Names the two files of `speech` in the record.
void Speak(Json& record, const char* voice, const char* face, const std::string& speech);

}  // namespace course
