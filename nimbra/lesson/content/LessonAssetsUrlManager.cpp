/*
 * Answers questions about the running lesson's words and pages by index. A word's or page's plain
 * text comes from the message by field name, while face clips, point lists and other nodes come
 * from the JSON tree. A missing record is replaced by an empty one, so lookups carry on and return
 * empty text, and the gap is logged once per lesson. `Init` must run before the lookups have
 * anything to find, and again for each new lesson, because the book skeletons kept here belong to
 * one lesson.
 */
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"

#include "engine/io/Format.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/content/ContentRules.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

using Lecture::BookPage;
using Lecture::Word;
using Lookups = LessonAssetsUrlManager;

// Lookups that return a reference need a null node that outlives the call.
const Json kNothing;

// The field that lessons call so.
std::string TextUnder(std::string_view key, const google::protobuf::Message& record) {
  // Reflection lets one method serve all the text fields. A protobuf field name can't hold a
  // hyphen, so a key such as "pic-cartoon-color" can match only through the JSON name. `GetString`
  // reads singular string fields only, so the key must not name a field of another kind.
  const auto& type = *record.GetDescriptor();
  for (int n = 0; n < type.field_count(); ++n) {
    const auto* field = type.field(n);
    if (field->name() == key || field->json_name() == key)
      return record.GetReflection()->GetString(record, field);
  }
  // An unknown key looks the same as an unfilled field.
  return {};
}

// What the first of the keys that the map has stands for, unless that is nothing.
std::string FirstOf(const MessageMap<std::string>& map, std::initializer_list<std::string> keys) {
  // The order of the keys is their priority; a key whose text is empty gives way to the next.
  for (const std::string& key : keys)
    if (const std::string* text = Lookup(map, key); text && !text->empty()) return *text;
  return {};
}

std::string Capitalised(const std::string& word) {
  // Works on characters, not bytes, so that a first letter of several bytes is not cut in two. The
  // rest keeps its case: "apple" becomes "Apple", "iPad" becomes "IPad".
  const std::u32string characters = DecodeUtf8(word);
  if (characters.empty()) return word;
  return ToUpper(EncodeUtf8(characters[0])) + EncodeUtf8(characters.substr(1));
}

}  // namespace

// The base goes first because it may throw, in which case the former lesson and its skeletons stay
// together. After a success the skeletons must go: they are kept by cover number alone, and the
// new lesson may use the same number for another book.
void Lookups::Init(Json root, std::shared_ptr<const Lecture::Lesson> lesson) {
  LessonRecords::Init(std::move(root), std::move(lesson));
  books_.clear();
}

// --- Words ---

const Word* Lookups::FindWord(int i) const {
  // The message keys its words by decimal text, so index 3 is looked up as "3".
  const Word* word = LectureDataParser::TryGetWord(Lesson(), std::to_string(i));
  if (!word) GetWordJsonData(i);  // says what is missing
  return word;
}

const Json& Lookups::GetWordJsonData(int i) const {
  const Json& word = Member(Config(), "words", std::to_string(i));
  if (!word.is_null()) return word;

  // Logs only the broadest cause that applies: no list at all, then an empty one, then the single
  // key. The count is that of the message, the node that of the tree.
  if (!Has(Config(), "words")) {
    LogOnce("Lesson Json does not contain the key: [words]!");
  } else if (GetWordsCount() == 0) {
    LogOnce("[words] data's count is 0!");
  } else {
    LogOnce(Format("[words] data does not contain the key: {0}", i));
  }
  return kNothing;
}

int Lookups::GetWordsCount() const { return std::ssize(Content().words()); }

// Derived from the count alone, so a gap in the lesson's keys is not seen here but by whoever
// looks the word up.
std::vector<int> Lookups::GetAllWordIndex() const { return Indexes(GetWordsCount()); }

std::vector<std::string> Lookups::GetAllWords() const {
  return OfAllWords(&Lookups::GetLessonWordName);
}

std::vector<std::string> Lookups::GetAllWordsSound() const {
  return OfAllWords(&Lookups::GetLessonWordNormalAudioUrl);
}

std::vector<std::string> Lookups::GetAllWordsAnim() const {
  return OfAllWords(&Lookups::GetLessonWordNormalJsonUrl);
}

// The fallback also applies to a lesson without words, so index 0 need not have a word.
std::vector<int> Lookups::GetTodayWordIndex() const {
  const std::vector<int> today = WordsInState(ContentRules::kToday, "GetTodayWordIndex");
  return today.empty() ? std::vector{0} : today;
}

std::vector<int> Lookups::GetStudiedWordIndex() const {
  return WordsInState(ContentRules::kStudied, "GetStudiedWordIndex");
}

std::string Lookups::GetLessonWordNormalJsonUrl(int i) const {
  return FaceClip(GetWordJsonData(i), Format("Word {0}", i), {"normal_proto", "normal_json"});
}

std::string Lookups::GetLessonWordSlowJsonUrl(int i) const {
  return FaceClip(GetWordJsonData(i), Format("Word {0}", i), {"slow_proto", "slow_json"});
}

// Points are optional: a word without them is not logged, only a missing word is.
const Json& Lookups::GetWritePoints(int i) const {
  return Member(GetWordJsonData(i), "write_points");
}

const Json& Lookups::GetStarPoints(int i) const {
  return Member(GetWordJsonData(i), "trigger_points");
}

bool Lookups::WordSpineExsit(int i) const {
  return DataTransTool::ExistSpine(OrEmpty(FindWord(i)));
}

bool Lookups::IsSkipWord(int i) const { return DataTransTool::IsSkipWord(OrEmpty(FindWord(i))); }

std::shared_ptr<Skeleton> Lookups::CreateWordSDA(int i) const {
  return DataTransTool::CreateWordSDA(OrEmpty(FindWord(i)));
}

std::shared_ptr<Skeleton> Lookups::CreateWordSquareSDA(int i) const {
  return DataTransTool::CreateWordSquareSDA(OrEmpty(FindWord(i)));
}

std::string Lookups::GetLessonWordForASR(int i) const {
  return DataTransTool::GetTextForASR(OrEmpty(FindWord(i)), GetLessonWordName(i));
}

// Only the first element of "phonemes" is used. `PhonemeExist` asks through this method, so merely
// asking can log the warning.
const Json& Lookups::GetPhonemesJsonData(int i) const {
  return Expect(Element(Member(GetWordJsonData(i), "phonemes"), 0),
                Format("Word {0} has no [phonemes]", i), Severity::Warning);
}

// Goes in two steps, from the letter to the id of an utterance and from there to its clip.
std::string Lookups::GetAlphabetJsonUrl(int i, const Text& letter) const {
  return GetAnimojiFaceTrackingUrl(LetterAnimoji(i, letter));
}

std::string Lookups::GetAlphabetAudioUrl(int i, const Text& letter) const {
  return GetAnimojiAudioUrl(LetterAnimoji(i, letter));
}

// Logs a field that is missing or empty, as in "Word 3 has no [name]". A missing word is left to
// `FindWord`, which keeps it from being reported a second time for each field.
std::string Lookups::WordText(int i, std::string_view key) const {
  const Word* word = FindWord(i);
  return word ? Expect(TextUnder(key, *word), Format("Word {0} has no [{1}]", i, key)) : "";
}

// The field may be missing without a complaint, but `FindWord` still reports a missing word.
std::string Lookups::OptionalWordText(int i, std::string_view key) const {
  return TextUnder(key, OrEmpty(FindWord(i)));
}

// Gives one text per index, empty where something is missing, so that positions in the result
// match those of `GetAllWordIndex`.
std::vector<std::string> Lookups::OfAllWords(Text (Lookups::*lookup)(int) const) const {
  std::vector<Text> texts;
  for (const int i : GetAllWordIndex()) texts.push_back((this->*lookup)(i));
  return texts;
}

std::vector<int> Lookups::WordsInState(std::string_view state, std::string_view asker) const {
  std::vector<int> found;
  for (const int i : GetAllWordIndex()) {
    const Word* word = FindWord(i);
    if (!word) {
      LogOnce(Format("{0} - no word {1}", asker, i));
      // Stops at the first gap and returns what was found before it; later words are not looked
      // at.
      break;
    }
    if (word->study_state() == state) found.push_back(i);
  }
  return found;
}

// The upper-case key wins: for "b" it tries "B", then "b".
std::string Lookups::LetterAnimoji(int i, const Text& letter) const {
  return FirstOf(OrEmpty(FindWord(i)).alphabets(), {ToUpper(letter), ToLower(letter)});
}

// --- Book pages ---

const BookPage* Lookups::FindPage(int p) const {
  const BookPage* page = LectureDataParser::TryGetBookPage(Lesson(), p);
  if (!page) GetBookPagesJasonData(p);  // says that it is missing
  return page;
}

const Json& Lookups::GetBookPagesJasonData(int p) const {
  return Expect(Member(Config(), "book_pages", std::to_string(p)),
                Format("[book_pages] data does not contain the key: {0}", p));
}

int Lookups::GetBookPagesCount() const { return std::ssize(Content().book_pages()); }

bool Lookups::IsCoverPage(int p) const { return LectureDataParser::IsCoverPage(FindPage(p)); }

std::string Lookups::GetStoryPageLineUrl(int p) const {
  return ContentRules::CleanLine(PageText(p, "line"));
}

std::string Lookups::GetStoryPagePicUrl(int p) const {
  return TextOf(ContentRules::FirstFilled(GetBookPagesJasonData(p), {"pic_bg", "pic"}));
}

std::string Lookups::GetStoryPageAnimojiUrl(int p) const {
  return FaceClip(GetBookPagesJasonData(p), Format("Page {0}", p), {"read_proto", "read_json"});
}

std::string Lookups::GetStoryPageSlowAnimojiUrl(int p) const {
  const Json& page = GetBookPagesJasonData(p);
  // A slow clip in either form comes before the usual reading: with "slow_json" and "read_proto"
  // filled, "slow_json" is taken.
  const Json& clip =
      ContentRules::FirstFilled(page, {"slow_proto", "slow_json", "read_proto", "read_json"});
  return TextOf(Expect(clip, Format("No slow_json or read_json for animoji : {0}", p)));
}

// Takes the same fallback as the slow clip, but from the message, so sound and clip choose
// independently of each other.
std::string Lookups::GetStoryPageSlowSoundUrl(int p) const {
  const BookPage& page = OrEmpty(FindPage(p));
  return Expect(page.slow_sound().empty() ? page.read_sound() : page.slow_sound(),
                Format("No slow_sound or read_sound for animoji : {0}", p));
}

const Json& Lookups::GetPageKeywords(int p) const {
  return Expect(Member(GetBookPagesJasonData(p), "keywords"),
                Format("GetPageKeywords - page {0} has none", p));
}

std::string Lookups::GetBookPageGroupID(int p) const {
  return Expect(OrEmpty(FindPage(p)).group_id(), Format("group_id : page {0} has none", p));
}

bool Lookups::GetBookPageOrder(int p, int& order) const {
  const Json& node = Expect(Member(GetBookPagesJasonData(p), "order_in_week"),
                            Format("order in week : page {0} has none", p));
  // The text "3" gives 3 and true, "abc" gives 0 and false, no node gives -1 and false. As "0"
  // gives 0 and true, callers must go by the result and not by `order`.
  const std::optional<int> number = ParseInt(TextOf(node));
  order = number.value_or(node.is_null() ? -1 : 0);
  return number.has_value();
}

const Json& Lookups::GetBookWords(int p) const {
  const Json& words = Member(GetBookPagesJasonData(p), "picture_book_words");
  return Count(words) > 0 ? words : kNothing;
}

bool Lookups::ContainsWords(int p) const {
  return !OrEmpty(FindPage(p)).picture_book_words().empty();
}

// The keys' spelling varies between pages, so up to three are tried; "apple" is looked up as
// "apple", "APPLE" and "Apple".
std::string Lookups::GetPageWordAnimoji(int p, const Text& word) const {
  return FirstOf(OrEmpty(FindPage(p)).words(), {ToLower(word), ToUpper(word), Capitalised(word)});
}

// An id on the page is not enough: the utterance it names must be in the lesson too.
bool Lookups::AnimojiExist(int p, const Text& word) const {
  const Text id = GetPageWordAnimoji(p, word);
  if (id.empty()) return false;
  if (Content().animojis().empty()) LogOnce("AnimojiExist: the lesson has no [animojis]");
  return Content().animojis().contains(id);
}

std::string Lookups::PageText(int p, std::string_view key) const {
  const BookPage* page = FindPage(p);
  return page ? Expect(TextUnder(key, *page), Format("Page {0} has no [{1}]", p, key)) : "";
}

std::shared_ptr<Skeleton> Lookups::GetBookSDA(int cover) const {
  // The entry is made before the figures are, so a book that has none or can't be built is
  // remembered as null and not tried again until the next `Init`. All callers share the one
  // skeleton.
  const auto [book, isNew] = books_.try_emplace(cover);
  const Lecture::Spine* record = isNew ? DataTransTool::TryGetSpine(Lesson(), cover) : nullptr;
  if (record) book->second = CreateSDA(record->rigging(), record->texture(), record->animation());
  return book->second;
}

}  // namespace nimbra
