/*
 * Holds the running lesson as message and as tree, and answers lookups from whichever has the
 * value. Sounds and spoken lines go through the message, face clips and nodes through the tree; a
 * phoneme is first turned into an utterance's id, then looked up like any other. `Init` replaces
 * both forms together and must come first. Complaints pass through `LogOnce`, whose set of lines
 * changes even in const lookups.
 */
#include "nimbra/lesson/content/LessonRecords.h"

#include <stdexcept>

#include "engine/io/Format.h"
#include "nimbra/framework/UrlParser.h"
#include "nimbra/lesson/content/ContentRules.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

// Gives `GetTeacherSentence` something to refer to when no list is found.
const Json kNothing;

}  // namespace

void LessonRecords::Init(Json root, std::shared_ptr<const Lecture::Lesson> lesson) {
  // Checked before any member changes, so a rejected tree leaves the former lesson in place.
  if (!Member(root, "config").is_object()) {
    throw std::invalid_argument("Lesson Json does not contain the key: [config]!");
  }
  // Must come before the tree is moved away, since the message may be read from it. If reading
  // throws, nothing has been replaced yet.
  lesson_ = lesson ? std::move(lesson) : LectureDataParser::ReadLesson(root);
  _data = std::move(root);
  // A new lesson may lack the same things, and should have its own lines in the log.
  logged_.clear();
}

// Before the first `Init` this is an empty lesson, so the reference is valid at any time.
const Lecture::Lesson& LessonRecords::Lesson() const { return OrEmpty(lesson_.get()); }

const Lecture::LectureConfig& LessonRecords::Content() const { return Lesson().config(); }

// --- What the teacher says ---

std::string LessonRecords::GetAnimojiLine(const Text& id) const {
  // An unknown id and an utterance without a line end in the same complaint.
  return Expect(OrEmpty(LectureDataParser::TryGetAnimoji(Content(), id)).line(),
                "No line for animoji : " + id);
}

std::string LessonRecords::GetAnimojiFaceTrackingUrl(const Text& id) const {
  // The newer form wins if both are filled. If neither is, the result is empty and nothing is
  // logged.
  return TextOf(ContentRules::FirstFilled(Member(Config(), "animojis", id),
                                          {"facetracking_proto", "facetracking"}));
}

std::string LessonRecords::GetAnimojiAudioUrl(const Text& id) const {
  return OrEmpty(LectureDataParser::TryGetAnimoji(Content(), id)).audio();
}

std::string LessonRecords::GetGetPhonemesAnimojiIndex(const Text& phoneme) const {
  // Only a warning, unlike most gaps. An entry with an empty id counts as missing too.
  const Text* id = Lookup(Content().phonemes(), phoneme);
  return Expect(id ? *id : "", "[phonemes] data does not contain the key: " + phoneme,
                Severity::Warning);
}

std::string LessonRecords::GetPhonemesFaceTrackingUrl(const Text& phoneme) const {
  return GetAnimojiFaceTrackingUrl(GetGetPhonemesAnimojiIndex(phoneme));
}

std::string LessonRecords::GetPhonemesAudioUrl(const Text& phoneme) const {
  return GetAnimojiAudioUrl(GetGetPhonemesAnimojiIndex(phoneme));
}

const Json& LessonRecords::GetTeacherSentence(const Text& kind) const {
  // The first element that has something under this kind wins; lists of the same kind in later
  // ones are not joined to it.
  for (const Json& sentences : Member(Config(), "teacher_brain")) {
    const Json& ids = Member(sentences, kind);
    if (ContentRules::HoldsSomething(ids)) return ids;
  }
  return kNothing;
}

const Json& LessonRecords::GetFaceNotDetectedSentence() const {
  // The trailing underscore is part of the key.
  return GetTeacherSentence("face_not_detected_");
}

const Json& LessonRecords::GetFaceDetectedSentence() const {
  return GetTeacherSentence("face_not_detected_response");
}

// --- The lesson ---

const Json& LessonRecords::GetModuleJsonData(int index) const {
  return Expect(Element(Member(Config(), "lessons"), index),
                Format("[lessons] data has no module {0}", index));
}

std::string LessonRecords::GetMtvUrl(const Text& key) const {
  return Expect(OrEmpty(LectureDataParser::TryGetVideo(Lesson(), key)).url(),
                "No url for video : " + key);
}

std::string LessonRecords::GetBookAuthor(int book) const {
  return book > 0 ? CreditOf(book, "book_author") : DataTransTool::GetBookAuthor(Lesson());
}

std::string LessonRecords::GetBookIllustrator(int book) const {
  if (book > 0) return CreditOf(book, "book_illustrator");
  const Lecture::BookMeta& own = Lesson().book_meta();
  // The card illustrator steps in only when the book has no illustrator of its own.
  const bool isOfCards = own.book_illustrator().empty() && !own.card_illustrator().empty();
  return isOfCards ? own.card_illustrator() : DataTransTool::GetBookIllustrator(Lesson());
}

// A lesson may have more books than the message has fields for.
std::string LessonRecords::CreditOf(int book, std::string_view key) const {
  // These records stand beside "config" at the top of the tree, not inside it: book 2 is read from
  // "book_meta_2".
  return TextOf(Member(_data, Format("book_meta_{0}", book), key));
}

// "spine_animation" holds the files of one animation itself, or one member for each of several.
int LessonRecords::GetSpineCount() const {
  const Json& animations = Member(Config(), "spine_animation");
  // A filled "json" directly below means the single form. Otherwise the first member decides for
  // all: if it has "json", three members count as 3, if not, the result is 0.
  if (ContentRules::HoldsSomething(Member(animations, "json"))) return 1;
  return Has(Element(animations, 0), "json") ? Count(animations) : 0;
}

std::shared_ptr<Skeleton> LessonRecords::CreateLessonSDA(int index) const {
  // The order is atlas, texture, animation, as in `GetBookSDA`.
  return CreateSDA(SpineUrl(index, "atlas"), SpineUrl(index, "png"), SpineUrl(index, "json"));
}

std::string LessonRecords::GetSpineJsonName(int index) const {
  return UrlParser(SpineUrl(index, "json")).FileName();
}

std::string LessonRecords::GetSpineTxtName(int index) const {
  return UrlParser(SpineUrl(index, "atlas")).FileName();
}

std::string LessonRecords::GetSpinePngName(int index) const {
  return UrlParser(SpineUrl(index, "png")).FileName();
}

std::string LessonRecords::SpineUrl(int index, std::string_view key) const {
  const Json& animations = Member(Config(), "spine_animation");
  // In the single form the index plays no part.
  if (Has(animations, key)) return TextOf(Member(animations, key));
  // The form with several members keeps the atlas under "txt", so index 1 and "atlas" read "txt"
  // of the second member. The complaint names the key that was really looked up.
  const std::string_view memberKey = key == "atlas" ? "txt" : key;
  return TextOf(Expect(Member(Element(animations, index), memberKey),
                       Format("[spine_animation] {0} has no [{1}]", index, memberKey)));
}

// --- What is missing ---

const Json& LessonRecords::Expect(const Json& node, const Text& complaint,
                                  Severity severity) const {
  if (node.is_null()) LogOnce(complaint, severity);
  // Returns the reference it was given, so the node must outlive the call; a temporary would
  // dangle.
  return node;
}

std::string LessonRecords::Expect(Text text, const Text& complaint, Severity severity) const {
  if (text.empty()) LogOnce(complaint, severity);
  return text;
}

std::string LessonRecords::FaceClip(const Json& owner, const Text& ownerName, Keys keys) const {
  if (owner.is_null()) return {};  // whoever looked for it has said so
  // The complaint names the last key, the older form, as in "Word 3 has no [normal_json]". `keys`
  // must therefore not be empty.
  return TextOf(Expect(ContentRules::FirstFilled(owner, keys),
                       Format("{0} has no [{1}]", ownerName, *std::rbegin(keys))));
}

void LessonRecords::LogOnce(const Text& line, Severity severity) const {
  // `insert` reports whether the line is new. Severity is not part of the key, so the same text is
  // not logged again at another level.
  if (logged_.insert(line).second) Log(severity, line);
}

}  // namespace nimbra
