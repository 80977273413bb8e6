#include "nimbra/lesson/content/Alike.h"

#include "engine/io/Format.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

// A sign that is all there is, such as "?", stays.
std::string AsHeard(std::string_view text) {
  const std::string words = DealStringSymbol(Replace(std::string(text), "-", " "));
  return ToLower(words.empty() ? Trim(text) : words);
}

bool IsSameFile(const std::string& url, const std::string& other) {
  return !url.empty() && url == other;
}

const std::string& NameOf(const Lecture::Word& word) {
  return word.name().empty() ? word.word() : word.name();
}

template <class Record>
bool AreTheseTwins(const Record* record, const Record* other) {
  return record && other && (record == other || AreTwins(*record, *other));
}

}  // namespace

bool ReadAlike(std::string_view text, std::string_view other) {
  const std::string heard = AsHeard(text);
  return !heard.empty() && heard == AsHeard(other);
}

bool AreTwins(const Lecture::Word& word, const Lecture::Word& other) {
  return ReadAlike(NameOf(word), NameOf(other)) ||
         IsSameFile(word.pic_cartoon_color(), other.pic_cartoon_color());
}

bool AreTwins(const Lecture::BookPage& page, const Lecture::BookPage& other) {
  return ReadAlike(page.line(), other.line()) || IsSameFile(page.pic(), other.pic());
}

bool WordsReadAlike(int word, int other) {
  return word == other || ReadAlike(LessonContent().GetLessonWordName(word),
                                    LessonContent().GetLessonWordName(other));
}

bool WordsAreTwins(int word, int other) {
  return word == other ||
         AreTheseTwins(LessonContent().FindWord(word), LessonContent().FindWord(other));
}

bool PagesAreTwins(int page, int other) {
  return page == other ||
         AreTheseTwins(LessonContent().FindPage(page), LessonContent().FindPage(other));
}

}  // namespace nimbra
