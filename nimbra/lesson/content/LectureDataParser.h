// Lookups in the content messages. What is not there is null; results point into the message.
#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include <memory>
#include <string>
#include <vector>

#include "nimbra/lesson/content/FileList.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {
class AssetLoader;
struct ClipData;
}  // namespace nimbra

namespace nimbra::LectureDataParser {

using Ids = google::protobuf::RepeatedPtrField<std::string>;

// The message of a lesson's or a video class's tree; throws `JsonTool::ParseError`.
std::shared_ptr<Lecture::Lesson> ReadLesson(const engine::Json& tree);

// --- Words: a lesson's keys are "0", "1", … ---

const Lecture::Word* TryGetWord(const Lecture::Lesson& lesson, const std::string& key);
const Lecture::Word* TryGetWord(const Lecture::LobbyConfig& config, const std::string& key);
bool EtymonConfigExist(const Lecture::Lesson& lesson, const std::string& key);
std::vector<int> GetAllWordIndex(const Lecture::LectureConfig& config);
// Of every word, in the document's order: its name, its sound, its face clip.
std::vector<std::string> AllWords(const Lecture::LectureConfig& config);
std::vector<std::string> AllWordNormalSound(const Lecture::LectureConfig& config);
std::vector<std::string> AllWordNormalBL(const Lecture::LectureConfig& config);

// --- Pages ---

const Lecture::BookPage* GetBookPage(const Lecture::LectureConfig& config, int index);
const Lecture::BookPage* TryGetBookPage(const Lecture::Lesson& lesson, int index);
bool IsCoverPage(const Lecture::BookPage* page);
// The id of the utterance for a word of the page, whatever its case and its apostrophe; empty when
// there is none.
std::string GetPageWordAnimoji(const Lecture::BookPage& page, const std::string& word);
bool PageWordAnimojiExist(const Lecture::BookPage& page, const std::string& word,
                          const Lecture::Lesson& lesson);

// --- Review material: those of the ids that are known, each once, in the order given ---

std::vector<const Lecture::Word*> TryFindWords(const Lecture::LectureConfig& config,
                                               const Ids& ids);
std::vector<const Lecture::BookPage*> TryFindPages(const Lecture::LectureConfig& config,
                                                   const Ids& ids);

// --- Utterances and videos ---

const Lecture::Animoji* TryGetAnimoji(const Lecture::LectureConfig& config, const std::string& id);
const Lecture::Animoji* TryGetAnimoji(const Lecture::LobbyConfig& config, const std::string& id);
bool IsNaming(const Lecture::Animoji& animoji);  // it calls the child by name
const Lecture::LectureVideo* TryGetVideo(const Lecture::Lesson& lesson, const std::string& key);

template <class List>
const typename List::value_type* GetFirst(const List& list) {
  return list.empty() ? nullptr : &*list.begin();
}

// --- Bundles ---

std::shared_ptr<AssetLoader> GetABLoader(const std::string& path);
std::shared_ptr<AssetLoader> GetABLoader(const Lecture::ABAsset& asset);
// The room of the skin that the teacher wears.
std::shared_ptr<AssetLoader> GetNowSceneLoader(const Lecture::Teacher& teacher);
// Describes a clip that the mapping knows, and lists its prop. `ToClipData` describes both.
void TryToAddClipData(const Lecture::Clip& clip, std::vector<ClipData>& clips, FileList& list);

}  // namespace nimbra::LectureDataParser
