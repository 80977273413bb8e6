#pragma once

#include <initializer_list>
#include <memory>
#include <set>
#include <string>
#include <string_view>

#include "engine/io/Json.h"
#include "nimbra/Engine.h"
#include "nimbra/lesson/content/CachedSkeleton.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

// A lesson in both its forms. Words, pages and utterances are those of its message. Only what no
// message holds comes from its JSON tree: face clips in their newer form, the lesson's own
// skeletons, and whatever is handed out as a node.
//
// No lookup throws: what is missing is an empty text or null, with one line in the log if a lesson
// ought to have it. Records and nodes last until the next `Init`.
class LessonRecords {
 public:
  using Text = std::string;

  virtual ~LessonRecords() = default;

  // Throws when the tree has no "config". Without the message it reads that from the tree.
  virtual void Init(Json root, std::shared_ptr<const Lecture::Lesson> lesson);
  const Lecture::Lesson& Lesson() const;
  const Json& Data() const { return _data; }
  const Json& Config() const { return Member(_data, "config"); }

  // --- What the teacher says ---

  Text GetAnimojiLine(const Text& id) const;
  Text GetAnimojiFaceTrackingUrl(const Text& id) const;
  Text GetAnimojiAudioUrl(const Text& id) const;
  Text GetGetPhonemesAnimojiIndex(const Text& phoneme) const;  // an utterance's id
  Text GetPhonemesFaceTrackingUrl(const Text& phoneme) const;
  Text GetPhonemesAudioUrl(const Text& phoneme) const;
  const Json& GetTeacherSentence(const Text& kind) const;  // a list of ids
  const Json& GetFaceNotDetectedSentence() const;
  const Json& GetFaceDetectedSentence() const;

  // --- The lesson ---

  const Json& GetModuleJsonData(int index) const;
  Text GetMtvUrl(const Text& key) const;
  // Of the lesson's own book, or from 1 on of one of several.
  Text GetBookAuthor(int book = 0) const;
  Text GetBookIllustrator(int book = 0) const;

  // The lesson's own skeleton animations, and the names of their files in the cache.
  int GetSpineCount() const;
  std::shared_ptr<Skeleton> CreateLessonSDA(int index) const;
  Text GetSpineJsonName(int index) const;
  Text GetSpineTxtName(int index) const;
  Text GetSpinePngName(int index) const;

 protected:
  using Keys = std::initializer_list<std::string_view>;

  // An empty record in place of none.
  template <class Record>
  static const Record& OrEmpty(const Record* record) {
    return record ? *record : Record::default_instance();
  }
  const Lecture::LectureConfig& Content() const;
  // The first filled one. Newer lessons name a second form of a clip, which no message holds.
  Text FaceClip(const Json& owner, const Text& ownerName, Keys keys) const;

  // These hand on what they are given, and log the complaint if it is null or empty.
  const Json& Expect(const Json& node, const Text& complaint,
                     Severity severity = Severity::Error) const;
  Text Expect(Text text, const Text& complaint, Severity severity = Severity::Error) const;
  void LogOnce(const Text& line, Severity severity = Severity::Error) const;

 private:
  Text CreditOf(int book, std::string_view key) const;
  Text SpineUrl(int index, std::string_view key) const;

  Json _data;
  std::shared_ptr<const Lecture::Lesson> lesson_;
  mutable std::set<Text> logged_;
};

}  // namespace nimbra
