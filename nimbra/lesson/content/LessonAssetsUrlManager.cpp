#include "nimbra/lesson/content/LessonAssetsUrlManager.h"

#include <stdexcept>

#include "engine/io/Format.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/UrlParser.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/ContentRules.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

using Lecture::BookPage;
using Lecture::Word;
using Lookups = LessonAssetsUrlManager;

const Json kNothing;

// An empty record in place of none.
template <class Record>
const Record& OrEmpty(const Record* record) {
  return record ? *record : Record::default_instance();
}

// The field that lessons call so.
std::string TextUnder(std::string_view key, const google::protobuf::Message& record) {
  const auto& type = *record.GetDescriptor();
  for (int n = 0; n < type.field_count(); ++n) {
    const auto* field = type.field(n);
    if (field->name() == key || field->json_name() == key)
      return record.GetReflection()->GetString(record, field);
  }
  return {};
}

// What the first of the keys that the map has stands for.
std::string FirstOf(const MessageMap<std::string>& map, std::initializer_list<std::string> keys) {
  for (const std::string& key : keys)
    if (const std::string* text = Lookup(map, key)) return *text;
  return {};
}

std::string Capitalised(const std::string& word) {
  const std::u32string characters = DecodeUtf8(word);
  if (characters.empty()) return word;
  return ToUpper(EncodeUtf8(characters[0])) + EncodeUtf8(characters.substr(1));
}

}  // namespace

void Lookups::Init(Json root, std::shared_ptr<const Lecture::Lesson> lesson) {
  if (!Member(root, "config").is_object()) {
    throw std::invalid_argument("Lesson Json does not contain the key: [config]!");
  }
  lesson_ = lesson ? std::move(lesson) : LectureDataParser::ReadLesson(root);
  _data = std::move(root);
  logged_.clear();
  books_.clear();
}

const Lecture::Lesson& Lookups::Lesson() const { return OrEmpty(lesson_.get()); }

const Lecture::LectureConfig& Lookups::Content() const { return Lesson().config(); }

// --- Words ---

const Word* Lookups::FindWord(int i) const {
  const Word* word = LectureDataParser::TryGetWord(Lesson(), std::to_string(i));
  if (!word) GetWordJsonData(i);  // says what is missing
  return word;
}

const Json& Lookups::GetWordJsonData(int i) const {
  const Json& word = Member(Config(), "words", std::to_string(i));
  if (!word.is_null()) return word;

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
  const std::string& spell = OrEmpty(FindWord(i)).spell();
  if (spell.empty()) return GetLessonWordName(i);
  UserDataManager::S().SetSpell(GetLessonWordName(i));
  return spell;
}

const Json& Lookups::GetPhonemesJsonData(int i) const {
  return Expect(Element(Member(GetWordJsonData(i), "phonemes"), 0),
                Format("Word {0} has no [phonemes]", i), Severity::Warning);
}

std::string Lookups::GetAlphabetJsonUrl(int i, const Text& letter) const {
  return GetAnimojiFaceTrackingUrl(LetterAnimoji(i, letter));
}

std::string Lookups::GetAlphabetAudioUrl(int i, const Text& letter) const {
  return GetAnimojiAudioUrl(LetterAnimoji(i, letter));
}

std::string Lookups::WordText(int i, std::string_view key) const {
  const Word* word = FindWord(i);
  return word ? Expect(TextUnder(key, *word), Format("Word {0} has no [{1}]", i, key)) : "";
}

std::string Lookups::OptionalWordText(int i, std::string_view key) const {
  return TextUnder(key, OrEmpty(FindWord(i)));
}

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
      break;
    }
    if (word->study_state() == state) found.push_back(i);
  }
  return found;
}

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

// An empty background counts, too; the message can't tell it from none.
std::string Lookups::GetStoryPagePicUrl(int p) const {
  return TextOf(FirstMember(GetBookPagesJasonData(p), {"pic_bg", "pic"}));
}

std::string Lookups::GetStoryPageAnimojiUrl(int p) const {
  return FaceClip(GetBookPagesJasonData(p), Format("Page {0}", p), {"read_proto", "read_json"});
}

std::string Lookups::GetStoryPageSlowAnimojiUrl(int p) const {
  const Json& page = GetBookPagesJasonData(p);
  return TextOf(Expect(FirstMember(page, {"slow_proto", "slow_json", "read_proto", "read_json"}),
                       Format("No slow_json or read_json for animoji : {0}", p)));
}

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

std::string Lookups::GetPageWordAnimoji(int p, const Text& word) const {
  return FirstOf(OrEmpty(FindPage(p)).words(), {ToLower(word), ToUpper(word), Capitalised(word)});
}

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
  std::shared_ptr<Skeleton>& book = books_[cover];
  if (book) return book;
  const Lecture::Spine* record = DataTransTool::TryGetSpine(Lesson(), cover);
  return book = record ? CreateSDA(record->rigging(), record->texture(), record->animation())
                       : nullptr;
}

// --- What the teacher says ---

std::string Lookups::GetAnimojiLine(const Text& id) const {
  return Expect(OrEmpty(LectureDataParser::TryGetAnimoji(Content(), id)).line(),
                "No line for animoji : " + id);
}

std::string Lookups::GetAnimojiFaceTrackingUrl(const Text& id) const {
  return TextOf(
      FirstMember(Member(Config(), "animojis", id), {"facetracking_proto", "facetracking"}));
}

std::string Lookups::GetAnimojiAudioUrl(const Text& id) const {
  return OrEmpty(LectureDataParser::TryGetAnimoji(Content(), id)).audio();
}

std::string Lookups::GetGetPhonemesAnimojiIndex(const Text& phoneme) const {
  return Expect(FirstOf(Content().phonemes(), {phoneme}),
                "[phonemes] data does not contain the key: " + phoneme, Severity::Warning);
}

std::string Lookups::GetPhonemesFaceTrackingUrl(const Text& phoneme) const {
  return GetAnimojiFaceTrackingUrl(GetGetPhonemesAnimojiIndex(phoneme));
}

std::string Lookups::GetPhonemesAudioUrl(const Text& phoneme) const {
  return GetAnimojiAudioUrl(GetGetPhonemesAnimojiIndex(phoneme));
}

const Json& Lookups::GetTeacherSentence(const Text& kind) const {
  for (const Json& sentences : Member(Config(), "teacher_brain")) {
    if (Has(sentences, kind)) return Member(sentences, kind);
  }
  return kNothing;
}

const Json& Lookups::GetFaceNotDetectedSentence() const {
  return GetTeacherSentence("face_not_detected_");
}

const Json& Lookups::GetFaceDetectedSentence() const {
  return GetTeacherSentence("face_not_detected_response");
}

// --- The lesson ---

const Json& Lookups::GetModuleJsonData(int index) const {
  return Expect(Element(Member(Config(), "lessons"), index),
                Format("[lessons] data has no module {0}", index));
}

std::string Lookups::GetMtvUrl(const Text& key) const {
  return Expect(OrEmpty(LectureDataParser::TryGetVideo(Lesson(), key)).url(),
                "No url for video : " + key);
}

std::string Lookups::GetBookAuthor(int book) const {
  return book > 0 ? CreditOf(book, "book_author") : DataTransTool::GetBookAuthor(Lesson());
}

std::string Lookups::GetBookIllustrator(int book) const {
  if (book > 0) return CreditOf(book, "book_illustrator");
  const Lecture::BookMeta& own = Lesson().book_meta();
  const bool isOfCards = own.book_illustrator().empty() && !own.card_illustrator().empty();
  return isOfCards ? own.card_illustrator() : DataTransTool::GetBookIllustrator(Lesson());
}

// A lesson may have more books than the message has fields for.
std::string Lookups::CreditOf(int book, std::string_view key) const {
  return TextOf(Member(_data, Format("book_meta_{0}", book), key));
}

// "spine_animation" holds the files of one animation itself, or one member for each of several.
int Lookups::GetSpineCount() const {
  const Json& animations = Member(Config(), "spine_animation");
  if (Has(animations, "json")) return 1;
  return Has(Element(animations, 0), "json") ? Count(animations) : 0;
}

std::shared_ptr<Skeleton> Lookups::CreateLessonSDA(int index) const {
  return CreateSDA(SpineUrl(index, "atlas"), SpineUrl(index, "png"), SpineUrl(index, "json"));
}

std::string Lookups::GetSpineJsonName(int index) const {
  return UrlParser(SpineUrl(index, "json")).FileName();
}

std::string Lookups::GetSpineTxtName(int index) const {
  return UrlParser(SpineUrl(index, "atlas")).FileName();
}

std::string Lookups::GetSpinePngName(int index) const {
  return UrlParser(SpineUrl(index, "png")).FileName();
}

std::string Lookups::SpineUrl(int index, std::string_view key) const {
  const Json& animations = Member(Config(), "spine_animation");
  if (Has(animations, key)) return TextOf(Member(animations, key));
  const std::string_view memberKey = key == "atlas" ? "txt" : key;
  return TextOf(Expect(Member(Element(animations, index), memberKey),
                       Format("[spine_animation] {0} has no [{1}]", index, memberKey)));
}

// --- What is missing ---

const Json& Lookups::Expect(const Json& node, const Text& complaint, Severity severity) const {
  if (node.is_null()) LogOnce(complaint, severity);
  return node;
}

std::string Lookups::Expect(Text text, const Text& complaint, Severity severity) const {
  if (text.empty()) LogOnce(complaint, severity);
  return text;
}

std::string Lookups::FaceClip(const Json& owner, const Text& ownerName, Keys keys) const {
  if (owner.is_null()) return {};  // whoever looked for it has said so
  return TextOf(
      Expect(FirstMember(owner, keys), Format("{0} has no [{1}]", ownerName, *std::rbegin(keys))));
}

void Lookups::LogOnce(const Text& line, Severity severity) const {
  if (logged_.insert(line).second) Log(severity, line);
}

}  // namespace nimbra
