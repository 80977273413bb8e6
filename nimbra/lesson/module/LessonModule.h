#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/motion/Ease.h"
#include "nimbra/learner/LESSON_TYPE.h"
#include "nimbra/lesson/module/SpeakingModule.h"

namespace engine {
struct FieldContext;
class Skeleton;
class SkeletonView;
class Text;
}  // namespace engine

namespace nimbra {

// One stage of a lesson, at the top of its screen "LessonModule/" + its name.
//
// Its life: `OnInit`, `StartLesson`, the start sentence (step 1), the icon leaves and the content
// comes, its own `Story` (step 2), the end sentence, `End`, `StopModule`. A module writes only its
// story:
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
// An exception in it ends the module with a line in the log, and the lesson goes on. What only some
// modules need lies in `parts/`.
class LessonModule : public SpeakingModule {
 public:
  enum class StudyWordState { Today, Studied, OtherAll, All };
  static constexpr char Available_Pages_Range[] = "available_pages_range";

  static LessonModule* Current();  // null between two modules
  void Describe(Fields& fields) override;

  // --- What its screen may set ---

  Ref<SceneObject> ContentGO;  // hidden until the start sentence is over
  // It comes from so far to the right; with no seconds it is there at once.
  float EntranceDistance = 15, EntranceSeconds = 1;
  Ease EntranceEase = Ease::InOutSine;
  Ref<SceneObject> TurnPageParent;
  Ref<Text> LessonText;       // shows `LinkName`
  std::string IconImageName;  // below "Texture/OpenImage/"
  std::string LinkName;       // the title that it shows
  std::vector<StudyWordState> CurrentStudyWordsState{StudyWordState::All};
  float PageSpeed = 130;
  std::array<int, 2> MinMaxCharCount{20, 76};  // see `CalculateTextFontSize`

  // --- What the lesson gives it, beside the content ---

  int lessonIndex = 0;
  const Lecture::LessonModule* ModuleData = nullptr;  // lies in `LessonData`

  void SetJsonData(Json data, std::shared_ptr<const Lecture::Lesson> lesson,
                   const Lecture::LessonModule& mDat);
  static void ManagerInit(LessonModule& module) { module.Init(); }
  void Init();

  // --- What the lesson reads ---

  int TotalStar = 0;         // the most that it can give, if it says so; the lesson does without
  bool CardShowing = false;  // the next module waits for the word cards
  // Of a review, which waits between two items: the face is lost; the next item is held back.
  bool pauseModule = false;
  bool hasPauseModule = false;

  virtual LESSON_TYPE CURRENT_LESSON_TYPE() const { return COMPATIBILITY_MODULE_LESSON_TYPE(); }
  // The lesson's type; a mixed lesson counts as reading if it has a book, else as vocabulary.
  LESSON_TYPE COMPATIBILITY_MODULE_LESSON_TYPE() const;
  int LessonIndex_All() const;  // from 1, without the opening and the closing module
  std::string GetModuleName() const;
  std::string GetModuleSaveFolder() const { return GetModuleName() + "/"; }
  bool GetModuleIsHaveLivePic() const;
  const Lecture::Word* RecordOf(int word) const;  // null if the lesson has no such word

  // --- What the lesson tells it ---

  void MakeCurrent();
  virtual void StartLesson();
  virtual void End() {}
  virtual void StopModule();  // destroys it
  virtual void PauseApp() {}
  virtual void ResumeApp() {}
  virtual void LostUserFace() {}
  virtual void FindUserFace() {}
  virtual void PlaySoundFinish() {}  // after `PlaySound`
  void Abandon();                    // the child has skipped it: it keeps still until it is gone
  void HideWordCardOnModulesEnding();

  // A word's sound, which outlasts the module. It is over 0.5 s after its end.
  static RoutineHandle PlaySound(int word);
  static RoutineHandle PlaySound(const Lecture::Word& word);

  // --- Steps: 0 before its start, 1 in the start sentence, 2 in its story ---

  int CurrentStep = 0;
  void NextStep();
  void SetStep(int step);

 protected:
  // --- Its life ---

  virtual void OnInit();
  virtual void SayStartSentence() { Sentence("start_sentence"); }
  virtual Routine Story();
  virtual void SayEndSentence() { Sentence("end_sentence"); }
  virtual void UpdateStep();  // begins what the step is for
  void PlayZibboModuleStart() override;
  void PlayZibboModuleStartEnd() override;
  void OnStartSentenceFinish() override;
  virtual Routine ZibboSpeak();                // the mascot's remark, the first five times
  static Routine ZibboSays(std::string clip);  // for that remark; below "Sound/"
  virtual void ContentFadeIn();
  virtual void TweenContentGO();  // ends in `NextStep`
  void OnEndSentenceFinish() override;
  // For further modules; those of ours need neither.
  virtual void SetForceStopTime() {}
  virtual void ResetForceStopTime() {}

  // --- Words and pages ---

  std::vector<int> AvailablePages;
  int PageCount = 0;  // of its book, as the labels show it

  void LoadAvailablePagesRange();  // ascending, each once
  void LoadAvailablePagesRangeUnSort();
  // The words in those study states, which it remembers. Without any they are the remembered ones:
  // at first those that its screen names, else all words.
  std::vector<int> GetCurrentStateWordsIndex(std::vector<StudyWordState> inputState = {});
  // The words that `AvailablePages` names, in its order; all of them when it is empty.
  std::vector<int> AvailableWords() const;
  // Likewise its pages. Without a range they are all but the covers; an empty one names none.
  std::vector<int> AvailableBookPages() const;
  bool HasPagesRange() const { return Has(CurrentJsonData, Available_Pages_Range); }
  static std::string NameOf(int word);
  static std::string NameOf(const Lecture::Word& word);
  // The word's moving picture, for a wide and for a square card; null if it has none.
  static std::shared_ptr<Skeleton> CreateWordSDA(int wordIndex);
  static std::shared_ptr<Skeleton> CreateWordSquareSDA(int wordIndex);
  void ReportWord(int word);  // tells the host that it is being shown
  void ReportWord(int position, const Lecture::Word& word);
  static std::string LineOf(int page);
  void ReportPageStart(int page) const;  // with the id of the book's page, if there is one
  int CalculateTextFontSize(const std::string& line, int maxFontSize, int minFontSize) const;
  void ShowWordCardOnModulesEnding(bool review);
  void HideContentGO();

  // --- For modules that open in a way of their own ---

  Ref<SceneObject> IconObject;
  Ref<SceneObject> OldRectTran;  // for a module that turns pages: the one turned last

  bool IsNewIcon() const;
  bool CanZibboSpeak();  // and counts this time

 private:
  static Routine PlayWordSound(std::string url);
  Routine TellStory();
  void MakeIcon();
  void ShowIcon();
  Routine OpenContent();
};

void ReadField(LessonModule::StudyWordState& value, std::string_view text, const FieldContext&);

}  // namespace nimbra
