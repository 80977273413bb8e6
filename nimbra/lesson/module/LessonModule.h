#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "nimbra/learner/LESSON_TYPE.h"
#include "nimbra/lesson/module/ModuleLife.h"

namespace engine {
struct FieldContext;
class Skeleton;
}  // namespace engine

namespace nimbra {

// One stage of a lesson, at the top of its screen "LessonModule/" + its name. A module writes its
// story; the teacher's start sentence comes before it, her end sentence after it:
//
//   Routine NameItModule::Story() {
//     for (const int word : GetCurrentStateWordsIndex()) {
//       Show(word);
//       co_await SetTeacherAnimoji("command_sentence");
//       const float score = co_await Evaluate(NameOf(word));
//       LessonStars::S().FlyStar(score >= Const::S().RIGHT_SCORE ? 3 : 1);
//       co_await React();
//     }
//   }
//
// An exception in it ends the module with a line in the log, and the lesson goes on. For more than
// this header offers, see how a module speaks and listens (`SpeakingModule`), waits for a child who
// has gone away (`PatientModule`), and comes and goes (`ModuleLife`). What only some modules need
// lies in `parts/`.
class LessonModule : public ModuleLife {
 public:
  enum class StudyWordState { Today, Studied, OtherAll, All };
  static constexpr char Available_Pages_Range[] = "available_pages_range";

  static LessonModule* Current();  // the one that runs; null between two
  void MakeCurrent();
  void Describe(Fields& fields) override;

  virtual LESSON_TYPE CURRENT_LESSON_TYPE() const { return COMPATIBILITY_MODULE_LESSON_TYPE(); }
  // The lesson's type; a mixed lesson counts as reading if it has a book, else as vocabulary.
  LESSON_TYPE COMPATIBILITY_MODULE_LESSON_TYPE() const;
  int LessonIndex_All() const;  // from 1, without the opening and the closing module
  bool GetModuleIsHaveLivePic() const;

  // --- What the teacher says; a story awaits it ---

  Turn SayWord(int word);
  Turn SayWordSlowly(int word);
  Turn SayPage(int page);
  Turn SayPageSlowly(int page);
  // For records from elsewhere, such as the words to review.
  Turn PlayWordNormal(const Lecture::Word& word);
  Turn PlayWordSlow(const Lecture::Word& word);
  Turn PlayPageNormal(const Lecture::BookPage& page);
  // A word's sound, which outlasts the module. It is over 0.5 s after its end.
  static RoutineHandle PlaySound(int word);
  static RoutineHandle PlaySound(const Lecture::Word& word);

  const Lecture::Word* RecordOf(int word) const;  // null if the lesson has no such word

 protected:
  // --- What it may write ---

  void OnInit() override;  // before it is seen: hides its content, and deals the first pictures
  void SayStartSentence() override { Sentence("start_sentence"); }
  Routine ZibboSpeak() override;               // the mascot's remark, the first five times
  static Routine ZibboSays(std::string clip);  // for that remark; below "Sound/"
  Routine Story() override;
  void SayEndSentence() override { Sentence("end_sentence"); }

  // --- Words and pages ---

  // For `OnInit`: `Require(4, "word", words_.size())`. With too little to play, which the log tells
  // in these words, the module still goes on to its end, but does not count as played.
  bool Require(int least, std::string thing, int found);

  // The words in those study states, which it remembers. Without any they are the remembered ones:
  // at first those that its screen names, else all words.
  std::vector<int> GetCurrentStateWordsIndex(std::vector<StudyWordState> inputState = {});
  static std::string NameOf(int word);
  static std::string NameOf(const Lecture::Word& word);
  static std::string LineOf(int page);
  static bool HasLine(int page);  // with a word to read: it may be a picture alone, or say "..."
  // The word's moving picture, for a wide and for a square card; null if it has none.
  static std::shared_ptr<Skeleton> CreateWordSDA(int wordIndex);
  static std::shared_ptr<Skeleton> CreateWordSquareSDA(int wordIndex);
  void ReportWord(int word);  // tells the host that it is being shown
  void ReportWord(int position, const Lecture::Word& word);
  void ReportPageStart(int page) const;  // with the id of the book's page, if there is one
  int CalculateTextFontSize(const std::string& line, int maxFontSize, int minFontSize) const;

  std::vector<int> AvailablePages;  // the words or pages that the lesson has chosen for it
  void LoadAvailablePagesRange();   // ascending, each once
  void LoadAvailablePagesRangeUnSort();
  // The words that `AvailablePages` names, in its order; all of them when it is empty.
  std::vector<int> AvailableWords() const;
  // Likewise its pages. Without a range they are all but the covers.
  std::vector<int> AvailableBookPages() const;
  bool HasPagesRange() const;

  int PageCount = 0;  // of its book, as the labels show it
  std::vector<StudyWordState> CurrentStudyWordsState{StudyWordState::All};
  std::array<int, 2> MinMaxCharCount{20, 76};  // see `CalculateTextFontSize`

 private:
  static Routine PlayWordSound(std::string url);
};

void ReadField(LessonModule::StudyWordState& value, std::string_view text, const FieldContext&);

}  // namespace nimbra
