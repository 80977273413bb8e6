/*
 * Reads a lesson from its JSON tree and finds words, pages, animojis and videos in it. Lookups by
 * key or page number use the lesson's own maps, while TryFindWords and TryFindPages use the by-id
 * indexes that DataTransTool::ProcessReviewData fills. The items found are pointers into the
 * message, null or left out when absent, and must not outlive it. Bundle loaders and clip
 * addresses come from AssetBundleManager.
 */
#include "nimbra/lesson/content/LectureDataParser.h"

#include <algorithm>

#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Typewritten.h"
#include "nimbra/lesson/content/ContentRules.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/assetbundle.pb.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/teacher/avatar/ClipData.h"

namespace nimbra::LectureDataParser {
namespace {

using Lecture::Animoji;
using Lecture::BookPage;
using Lecture::LectureConfig;
using Lecture::Lesson;
using Lecture::LobbyConfig;
using Lecture::Word;

// Takes the getter as a parameter, so one loop serves names, sounds and face tracks. Empty texts
// keep their place, so the same position in each of these lists means the same word.
std::vector<std::string> OfAllWords(const LectureConfig& config,
                                    const std::string& (Word::*field)() const) {
  std::vector<std::string> texts;
  for (const auto& [key, word] : InOrder(config.words())) texts.push_back((word.*field)());
  return texts;
}

// Keeps the order of the ids, skips unknown ones and takes each item once: the ids a, x, b, a give
// a, b when x is not in the index.
template <class Item>
std::vector<const Item*> FindEach(const MessageMap<Item>& byId, const Ids& ids) {
  std::vector<const Item*> found;
  for (const std::string& id : ids) {
    const Item* item = Lookup(byId, id);
    if (item && std::ranges::find(found, item) == found.end()) found.push_back(item);
  }
  return found;
}

}  // namespace

std::shared_ptr<Lesson> ReadLesson(const Json& tree) {
  const auto lesson = std::make_shared<Lesson>();
  JsonTool::ReadTree(tree, *lesson);
  // Throws only if the tree has a config that did not reach the message. A tree without one
  // passes, and the lesson then has no config.
  if (!lesson->has_config() && !Member(tree, "config").is_null())
    throw JsonTool::ParseError("The course has lost its content");
  return lesson;
}

const Word* TryGetWord(const Lesson& lesson, const std::string& key) {
  return Lookup(lesson.config().words(), key);
}

const Word* TryGetWord(const LobbyConfig& config, const std::string& key) {
  return Lookup(config.words(), key);
}

bool EtymonConfigExist(const Lesson& lesson, const std::string& key) {
  const Word* word = TryGetWord(lesson, key);
  return word && !word->etymon_config().items().empty();
}

std::vector<int> GetAllWordIndex(const LectureConfig& config) {
  return Indexes(config.words().size());
}

std::vector<std::string> AllWords(const LectureConfig& config) {
  return OfAllWords(config, &Word::name);
}

std::vector<std::string> AllWordNormalSound(const LectureConfig& config) {
  return OfAllWords(config, &Word::normal_audio);
}

std::vector<std::string> AllWordNormalBL(const LectureConfig& config) {
  return OfAllWords(config, &Word::normal_json);
}

// Pages are keyed by their number as plain decimal text, so index 3 finds "3" but not "03".
const BookPage* GetBookPage(const LectureConfig& config, int index) {
  return Lookup(config.book_pages(), std::to_string(index));
}

const BookPage* TryGetBookPage(const Lesson& lesson, int index) {
  return GetBookPage(lesson.config(), index);
}

bool IsCoverPage(const BookPage* page) { return page && page->name() == ContentRules::kCoverPage; }

// Both sides go through Typewritten and case is ignored, but only the page's key is trimmed. The
// first match in the page's word order wins, and no match gives an empty id.
std::string GetPageWordAnimoji(const BookPage& page, const std::string& word) {
  for (const auto& [key, id] : InOrder(page.words(), page.words_order())) {
    if (EqualsIgnoringCase(Typewritten(Trim(key)), Typewritten(word))) return id;
  }
  return {};
}

// An id that the page names but the config lacks counts as no animoji.
bool PageWordAnimojiExist(const BookPage& page, const std::string& word, const Lesson& lesson) {
  const std::string id = GetPageWordAnimoji(page, word);
  return !id.empty() && TryGetAnimoji(lesson.config(), id);
}

std::vector<const Word*> TryFindWords(const LectureConfig& config, const Ids& ids) {
  return FindEach(config.allwords(), ids);
}

std::vector<const BookPage*> TryFindPages(const LectureConfig& config, const Ids& ids) {
  return FindEach(config.allpages(), ids);
}

const Animoji* TryGetAnimoji(const LectureConfig& config, const std::string& id) {
  return Lookup(config.animojis(), id);
}

const Animoji* TryGetAnimoji(const LobbyConfig& config, const std::string& id) {
  return Lookup(config.animojis(), id);
}

bool IsNaming(const Animoji& animoji) { return animoji.mode() == "call_name"; }

const Lecture::LectureVideo* TryGetVideo(const Lesson& lesson, const std::string& key) {
  return Lookup(lesson.config().videos(), key);
}

std::shared_ptr<AssetLoader> GetABLoader(const std::string& path) {
  return AssetBundleManager::S().GetLoaderByPath(path);
}

std::shared_ptr<AssetLoader> GetABLoader(const Lecture::ABAsset& asset) {
  return GetABLoader(asset.path());
}

// Null means either that no skin is worn or that the skin has no scene.
std::shared_ptr<AssetLoader> GetNowSceneLoader(const Lecture::Teacher& teacher) {
  const auto* skin = ApplicationManager::S().WearSkinByTeacher(teacher.species());
  return skin && !skin->scene().empty() ? GetABLoader(skin->scene()) : nullptr;
}

// The clip's own bundle goes to the clips and not to the file list. If the mapping lacks it, the
// animation item is not listed either, unlike in TryAddClip.
void TryToAddClipData(const Lecture::Clip& clip, std::vector<ClipData>& clips, FileList& list) {
  UrlParser bundle = AssetBundleManager::S().GetPathURL(clip.path());
  if (bundle.IsEmpty()) return;
  clips.push_back({clip.id(), std::move(bundle)});
  if (clip.has_animation_item()) TryAddABAsset(clip.animation_item(), list);
}

}  // namespace nimbra::LectureDataParser
