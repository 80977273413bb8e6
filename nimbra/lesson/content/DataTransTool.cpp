/*
 * Answers small questions about lesson, page and word messages, and merges the child's review
 * material into them. ProcessReviewData fills the by-id indexes of a lesson, or adds review words
 * to a challenge, and it changes the config in place. The page functions that take an index find
 * their page through LectureDataParser, and the skeletons are made from the download cache. The
 * pointers that TryGetSpine and GetSkinByTeacher return point into the message passed in, so they
 * must not outlive it.
 */
#include "nimbra/lesson/content/DataTransTool.h"

#include <algorithm>
#include <set>

#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/ContentRules.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/assetbundle.pb.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra::DataTransTool {
namespace {

using Lecture::BookPage;
using Lecture::Lesson;
using Lecture::Word;
using LectureDataParser::Ids;

// Decides whether an id that comes again in one source is listed again. For the ids a, b, a, Keep
// lists a, b, a and Drop lists a, b; the index holds one item for each id either way.
enum class Repeats { Keep, Drop };

// Adds the items to the index by id, and their ids to the list.
template <class Item>
void Index(const MessageMap<Item>& items, MessageMap<Item>& byId, Ids& ids, Repeats repeats) {
  // Starts empty on each call, so repeats are judged within one source. A review word whose id the
  // lesson has already indexed still gets its id listed, though the index keeps the lesson's item.
  std::set<std::string> seen;
  for (const auto& [key, item] : InOrder(items)) {
    TryAdd(byId, item.id(), item);
    const bool isFirst = seen.insert(item.id()).second;
    if (!isFirst)
      PrintWarnning("The id {0} occurs twice: entry {1} is not reviewed", item.id(), key);
    if (isFirst || repeats == Repeats::Keep) *ids.Add() = item.id();
  }
}

// A word with the same id under that key does not count as another, so the search for a free key
// stops there and TryAdd leaves the entry as it is.
bool IsTakenByAnother(const MessageMap<Word>& words, const std::string& key, const Word& word) {
  const Word* there = Lookup(words, key);
  return there && there->id() != word.id();
}

// Without a review the default instance stands in, so callers loop over empty maps and need no
// check of their own. It lives as long as the program, which lets this return a reference.
const Lecture::ReviewData& ToReview(const Lecture::AppUserData& user) {
  return user.is_reviewed() ? user.reviewdata() : Lecture::ReviewData::default_instance();
}

std::string FirstFilled(const std::string& first, const std::string& second) {
  return first.empty() ? second : first;
}

}  // namespace

// The lesson's own words and pages go in first, so on a shared id theirs stay in the index. A
// second call would append the same ids to the lists again.
void ProcessReviewData(Lecture::LectureConfig& config, const Lecture::AppUserData& user) {
  MessageMap<Word>& words = *config.mutable_allwords();
  MessageMap<BookPage>& pages = *config.mutable_allpages();
  Index(config.words(), words, *config.mutable_weekwords(), Repeats::Keep);
  Index(config.book_pages(), pages, *config.mutable_weekpages(), Repeats::Keep);

  const Lecture::ReviewData& review = ToReview(user);
  Index(review.error_words(), words, *config.mutable_naviwords(), Repeats::Drop);
  Index(review.past_words(), words, *config.mutable_beforewords(), Repeats::Drop);
  Index(review.book_pages(), pages, *config.mutable_navipages(), Repeats::Drop);
}

void ProcessReviewData(Lecture::WeeklyChallenge::Config& config, const Lecture::AppUserData& user) {
  for (const auto* words : {&ToReview(user).error_words(), &ToReview(user).past_words()}) {
    for (const auto& [key, word] : InOrder(*words)) {
      // The challenge's own may be numbered, and an id may be such a number.
      std::string free = word.id();
      while (IsTakenByAnother(config.words(), free, word)) free += "+";
      // If the id is "3" and the challenge has a word with another id under "3", this one goes in
      // under "3+", or under "3++" if that is taken by another too.
      TryAdd(*config.mutable_words(), free, word);
    }
  }
}

void TryAddWord(MessageMap<Word>& words, const Word& word) { TryAdd(words, word.id(), word); }

void TryAddPages(MessageMap<BookPage>& pages, const BookPage& page) {
  TryAdd(pages, page.id(), page);
}

bool IsReview(const Lesson& lesson) { return Contains(ToLower(lesson.type()), "review"); }

bool IsAlphabet(const Lesson& lesson) { return Contains(ToLower(lesson.type()), "alphabet"); }

// The choice goes by which message is present, not by its text: an avatar with an empty species
// gives an empty name, and the username is not asked.
std::string GetTeacherName(const Lesson& lesson) {
  if (!lesson.has_config()) return lesson.book_meta().teacher_id();
  const Lecture::LectureConfig& config = lesson.config();
  return config.has_teacher_avatar() ? config.teacher_avatar().species()
                                     : config.teacher_username();
}

// A lesson without a config needs no check, since an unset protobuf message reads as one with
// empty fields.
std::string GetBookAuthor(const Lesson& lesson) {
  return FirstFilled(lesson.book_meta().book_author(), lesson.config().settings().book_author());
}

std::string GetBookIllustrator(const Lesson& lesson) {
  return FirstFilled(lesson.book_meta().book_illustrator(),
                     lesson.config().settings().book_illustrator());
}

// Each call logs an error that sends the caller to the business type. The teacher's name still
// decides, in any case and anywhere in the text.
LoadUIType LoadIcon(const Lesson& lesson) {
  PrintProgress(Severity::Error, "--LoadIcon 此方法失效，改为通过BusinessType判断");
  const std::string teacher = ToLower(GetTeacherName(lesson));
  const bool isTrial = Contains(teacher, "tessily") || Contains(teacher, "corvan");
  return isTrial ? LoadUIType::FreeTrial : LoadUIType::Pay;
}

std::string GetPicUrl(const BookPage* page) {
  return page ? FirstFilled(page->pic_bg(), page->pic()) : "";
}

std::string GetPhotoUrl(const Word& word) {
  return FirstFilled(word.pic_cartoon_live(), word.pic_cartoon_choose());
}

std::string GetLine(const BookPage& page) { return ContentRules::CleanLine(page.line()); }

// A missing page, an unset spine and a spine that lacks one of its three files all end in the same
// warning and null.
const Lecture::Spine* TryGetSpine(const Lesson& lesson, int pageIndex) {
  if (const BookPage* page = LectureDataParser::TryGetBookPage(lesson, pageIndex)) {
    const Lecture::Spine& spine = page->spine();
    if (!spine.animation().empty() && !spine.rigging().empty() && !spine.texture().empty())
      return &spine;
  }
  PrintWarnning("TryGetSpine - Invalid json");
  return nullptr;
}

std::string TryGetSpineBgUrl(const Lesson& lesson, int number, int pageIndex) {
  const BookPage* page = LectureDataParser::TryGetBookPage(lesson, pageIndex);
  if (!page || page->spine().backgrounds().empty()) {
    PrintError("Page {0} has no [backgrounds]", pageIndex);
    return {};
  }
  // With three backgrounds, number 0 is raised to 1 and gives the first, while 5 is lowered to 3
  // and gives the last. The check for an empty list must come before, as std::clamp needs an upper
  // bound no lower than 1.
  return page->spine().backgrounds(std::clamp(number, 1, page->spine().backgrounds_size()) - 1);
}

bool ExistSpine(const Word& word) { return !word.animation_rectangular_jsonv2().empty(); }

bool SeqSpineExist(const Word& word) { return !word.write_sequence_json().empty(); }

bool IsSkipWord(const Word& word) { return ContentRules::SkipsWord(word.choose_pic()); }

bool IsHadStudied(const Word& word) {
  return word.study_state() == ContentRules::kToday || word.study_state() == ContentRules::kStudied;
}

// The name is handed to UserDataManager only when the word has a spelling of its own; otherwise
// nothing is stored and the name itself is returned.
std::string GetTextForASR(const Word& word, const std::string& name) {
  if (word.spell().empty()) return name;
  UserDataManager::S().SetSpell(name);
  return word.spell();
}

// Only the first entry is read, and it must hold a list. It goes through JSON text because the
// converter takes a Json value, not a protobuf one.
std::vector<WordPhoneme> TryGetPhonemes(const Word& word) {
  if (word.phonemes().empty() || !word.phonemes(0).has_list_value()) {
    PrintError("Word {0} has no [phonemes]", word.name());
    return {};
  }
  return PhonemesUtil::ConvertJsonToPhoneme(Json::parse(JsonTool::ToJson(word.phonemes(0))));
}

std::shared_ptr<Skeleton> CreateWordSDA(const Word& word) {
  return CreateSDA(word.animation_rectangular_atlas(), word.animation_rectangular_png(),
                   word.animation_rectangular_jsonv2());
}

std::shared_ptr<Skeleton> CreateWordSquareSDA(const Word& word) {
  return CreateSDA(word.animation_square_atlas(), word.animation_square_png(),
                   word.animation_square_json());
}

std::string GetURL(const std::string& url) {
  return Platform().IsAndroid10() ? url : DownloadManager::GetFilePath(url).string();
}

std::string GetPlayURL(const Lecture::LectureVideo& video) { return GetURL(video.presignurl()); }

const Assetbundle::SkinList* GetSkinByTeacher(const Assetbundle::KestovoSkinConfig& config,
                                              AITeacher teacher) {
  for (const Assetbundle::SkinList& skins : config.teachers()) {
    if (skins.name() == ToString(teacher)) return &skins;
  }
  PrintError("Nofound {0}", teacher);
  return nullptr;
}

}  // namespace nimbra::DataTransTool
