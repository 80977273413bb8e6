#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/io/Json.h"
#include "engine/motion/Ease.h"
#include "nimbra/Engine.h"
#include "nimbra/learner/LESSON_TYPE.h"
#include "nimbra/lesson/AwayRule.h"
#include "nimbra/lesson/ModuleBuilder.h"
#include "nimbra/lesson/ModuleRegistry.h"
#include "nimbra/lesson/Turn.h"
#include "nimbra/teacher/avatar/AnimojiPlayer.h"
#include "nimbra/teacher/speech/RecordManager.h"

namespace engine {
struct FieldContext;
class Skeleton;
class SkeletonView;
class Text;
}  // namespace engine

namespace nimbra {

enum class LessonSentenceType { START, NORAML, END };

// One stage of a lesson, at the top of its screen "LessonModule/" + its name.
//
// Its life: `OnInit`, `StartLesson`, the start sentence (step 1), the icon leaves and the content
// comes, its own `Story` (from step 2), the end sentence, `End`, `StopModule`. A module writes
// only its story:
//
//   Routine NameItModule::Story() {
//     for (const int word : GetCurrentStateWordsIndex()) {
//       Show(word);
//       co_await SetTeacherAnimoji("command_sentence");
//       const float score = co_await Evaluate(NameOf(word));
//       LessonManager::S().FlyStar(score >= Const::S().RIGHT_SCORE ? 3 : 1);
//       co_await React();
//     }
//   }
//
// An exception in it ends the module with a line in the log, and the lesson goes on. What only some
// modules need lies in `parts/`.
class LessonModule : public Component, public ISentencePlayer {
 public:
  using Ids = std::vector<std::string>;
  enum class StudyWordState { Today, Studied, OtherAll, All };
  static constexpr char Available_Pages_Range[] = "available_pages_range";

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

  // --- What the lesson gives it ---

  std::string ModuleName;
  int lessonIndex = 0;
  Json CurrentJsonData;
  std::shared_ptr<const Lecture::Lesson> LessonData;
  const Lecture::LessonModule* ModuleData = nullptr;  // lies in `LessonData`
  std::shared_ptr<Proto::BrainConfig> BrainConfig;

  void SetJsonData(Json data, std::shared_ptr<const Lecture::Lesson> lesson,
                   const Lecture::LessonModule& mDat);
  static void ManagerInit(LessonModule& module) { module.Init(); }
  void Init();

  // --- What the lesson reads ---

  int CurrentStep = 0;
  int GotStar = 0;
  int TotalStar = 0;
  bool CardShowing = false;  // the next module waits for the word cards
  bool IsInPause = false;    // it waits for the child to come back
  void SetIsInPause(bool b) { IsInPause = b; }
  bool GetIsInPause() const { return IsInPause; }
  // Of a review, which waits between two pages: the face is lost; the next page is held back for
  // it.
  bool pauseModule = false;
  bool hasPauseModule = false;
  // For the brain's next reaction.
  bool FeedbackMute = false;
  bool FeedbackPhoneme = false;

  virtual LESSON_TYPE CURRENT_LESSON_TYPE() const { return COMPATIBILITY_MODULE_LESSON_TYPE(); }
  // The lesson's type; a mixed lesson counts as reading if it has a book, else as vocabulary.
  LESSON_TYPE COMPATIBILITY_MODULE_LESSON_TYPE() const;
  bool HasMark(ModuleMark mark) const;
  bool IsGame() const { return HasMark(kGame); }
  int LessonIndex_All() const;  // from 1, without the opening and the closing module
  std::string GetModuleName() const;
  std::string GetModuleSaveFolder() const { return GetModuleName() + "/"; }
  bool GetModuleIsHaveLivePic() const;
  const Lecture::Word* RecordOf(int word) const;  // null if the lesson has no such word

  // --- What the lesson tells it ---

  virtual void StartLesson();
  virtual void End() {}
  virtual void StopModule();  // destroys it
  virtual void PauseApp() {}
  virtual void ResumeApp() {}
  virtual void LostUserFace() {}
  virtual void FindUserFace() {}
  virtual void OnUserBack();
  virtual void PlaySoundFinish() {}
  void Abandon();  // the child has skipped it: it keeps still until it is gone
  void HideWordCardOnModulesEnding();

  void SetStep(int step);
  // A thread beside the story. Unlike with `StartRoutine`, the lesson goes on if it throws.
  RoutineHandle Tell(Routine story) { return StartRoutine(Attempt(std::move(story))); }

  // --- Teacher turns; with nothing to say, one takes 0.1 s ---

  Turn SetTeacherAnimojiByID(const std::string& id, bool loop = false);
  // One of the ways to say it: those under that key of the module's JSON, or those of the list.
  Turn SetTeacherAnimoji(const std::string& urlName, bool loop = false);
  Turn SetTeacherAnimoji(const std::string& key, const Ids& animojis, bool loop = false);
  Turn SetTeacherAnimoji(const std::string& jsonUrl, const std::string& voiceUrl,
                         bool loop = false);
  Turn SetTeacherAnimoji(const std::string&, const char*) = delete;  // it would be taken for `loop`
  Turn SayWord(int word);
  Turn SayWordSlowly(int word);
  Turn SayPage(int page);
  Turn SayPageSlowly(int page);
  Turn SayUtterance(const std::string& id);  // face and voice alone, without a move of her body
  // For records from elsewhere, such as the words to review.
  Turn PlayWordNormal(const Lecture::Word& word);
  Turn PlayWordSlow(const Lecture::Word& word);
  Turn PlayPageNormal(const Lecture::BookPage& page);
  Turn React();                  // the brain's reaction to the last score or move
  Turn ReactTo(bool rightMove);  // tells the brain of a move, and gives her reaction
  bool IsTeacherSpeaking() const;
  Wait TeacherQuiet() const;  // unlike a turn, it also waits for the clips that replace this one
  void SetTeacherSpeed(float speed);
  void DisplayTeacherHat(bool /*display*/) {}
  std::string GetAnimojiLine(const std::string& name) const;  // of that key's last utterance

  // --- Sentences: several turns in a row ---

  // "start_sentence" leads to the content, "end_sentence" to the next module, any other key to
  // `OtherSentenFinish`. Of `sentences` one is spoken in place of the key's list. A sentence never
  // ends inside this call, not even a missing one.
  RoutineHandle Sentence(const std::string& sentence, const Ids& sentences = {},
                         std::optional<LessonSentenceType> sentenceType = {});
  void Play(const std::string& name, const Ids& list) final;
  Routine CoroutineSentence(std::string sentence);
  RoutineHandle SentenceByJsonData(const Json& jsondata);
  bool ExistSentence(const std::string& sentence) const;
  const Json& GetSentenceData(const std::string& sentence) const;

  virtual void FaceHasLostSentence();
  virtual Routine FaceHasFindSentence();

  // --- The child's voice; `TakeRecorder` does all of this for answers that are kept ---

  Completion ChooseRecordMode();  // a child who has never chosen is asked: by itself, or by button
  Completion ShowRecord();        // over when the child taps the microphone; at once if it need not
  // A story awaits the answer, and the child's return if it has gone away meanwhile.
  Reply<float> Evaluate(const std::string& text, RecordOptions options = {},
                        const std::optional<std::string>& phonemes = {});
  Reply<std::string> Recognise(const std::vector<std::string>& bias, RecordOptions options = {},
                               const std::string& target = {});
  // For an answer that is kept as `file` in `folder`, with the front camera's capture of it.
  RecordOptions Filmed(const std::string& folder, const std::string& file) const;

 protected:
  // --- Its life ---

  virtual void OnInit();
  virtual void SayStartSentence() { Sentence("start_sentence"); }
  virtual Routine Story();
  virtual void SayEndSentence() { Sentence("end_sentence"); }
  void CutStartSentenceShort();  // for a child who has answered before it is over
  virtual void PlayZibboModuleStart();
  virtual void PlayZibboModuleStartEnd();
  virtual void OnStartSentenceFinish();
  virtual Routine ZibboSpeak();                // the mascot's remark, the first five times
  static Routine ZibboSays(std::string clip);  // for that remark; below "Sound/"
  virtual void ContentFadeIn();
  virtual void TweenContentGO();  // ends in `NextStep`
  virtual void OtherSentenFinish() {}
  virtual void OnEndSentenceFinish();
  virtual void SetForceStopTime() {}
  virtual void ResetForceStopTime() {}

  // --- Steps ---

  virtual void UpdateStep();       // as it stands: 1 is the start sentence, 2 begins the story
  virtual void AnimojiFinish() {}  // a turn has ended in the step in which it began
  void NextStep();
  void EnterStep(int step);  // for a story: says where it is, and runs nothing

  virtual void OnRequestReturn(float /*score*/) {}  // for those who don't await the answer
  virtual void OnRequestReturn(const std::string& /*text*/) {}

  // --- Away and back ---

  // In `OnInit`, for a module that waits for a child who has gone away; see `AwayRule`.
  void WaitWhileAway(std::vector<AwayRule> rules = {}) { awayRules_ = std::move(rules); }
  // Runs a stretch of the story that a rule may replace: `co_await Round(Ask());`
  Wait Round(Routine round);
  void BreakOffRound();  // with its turn and its recording; whoever awaits it goes on
  // A stop of the module's own choice, as while it waits for a tap. True if it has stopped.
  bool StopIfAway(std::function<void()> goOn = {});

  // --- Words and pages ---

  std::vector<int> AvailablePages;
  int PageCount = 0;  // of its book, as the labels show it

  void LoadAvailablePagesRange();  // ascending, each once
  void LoadAvailablePagesRangeUnSort();
  // The words in those study states, which become the module's own.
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
  static void ReportWord(int word);  // tells the host that it is being shown
  static void ReportWord(int position, const Lecture::Word& word);
  static std::string LineOf(int page);
  void ReportPageStart(int page) const;  // with the id of the book's page, if there is one
  int CalculateTextFontSize(const std::string& line, int maxFontSize, int minFontSize) const;
  void ShowWordCardOnModulesEnding(bool review);
  void HideContentGO();

  // --- For modules that open or speak in a way of their own ---

  Ref<SceneObject> IconObject;
  Ref<SceneObject> OldRectTran;    // for a module that turns pages: the one turned last
  bool SkipAnimojiFinish = false;  // the next turn's end does not reach `AnimojiFinish`

  static Ids IdsOf(const Json& list);  // of a list of utterances, or of a single one
  bool IsNewIcon() const;
  bool CanZibboSpeak();               // and counts this time
  bool CallUserName();                // false when the child's name was never recorded
  Routine Speak(Ids ids, float gap);  // each utterance, and `gap` seconds after each
  void SentenceFinish(LessonSentenceType sentenceType);

 private:
  friend class LessonManager;

  void Attempt(const std::function<void()>& work);
  Routine Attempt(Routine work);
  Routine TellStory();
  void MakeIcon();
  void ShowIcon();
  Routine OpenContent();

  Routine SayAll(Ids ids, LessonSentenceType type);
  Routine SayFaceSentence(Ids ids);
  Turn NextOfBag(const std::string& key, const Ids& ids, bool loop);
  Turn PlayClip(const std::string& jsonUrl, const std::string& voiceUrl, bool loop);
  Turn KeepSilent(float seconds);
  Turn Follow(Completion clip, float seconds, bool force = false);
  static Routine TryAnimojiFinish(Ref<LessonModule> module, Turn turn, Completion clip, bool force);
  void FinishTurn(const Turn& turn, int step, bool force);

  const AwayRule* RuleOf(int step) const;
  Routine UserBackAction();

  std::map<std::string, AnimojiPlayer> Animojis;  // by sentence key
  std::optional<Turn> latestTurn_;
  Completion silence_;
  bool inFrameSentence_ = false;  // the start or the end sentence is being spoken
  bool abandoned_ = false;

  std::optional<std::vector<AwayRule>> awayRules_;
  std::function<void()> heldBack_;
  Completion heldTurn_;
  RoutineHandle startSentence_, sentence_, round_, welcome_;
};

void ReadField(LessonModule::StudyWordState& value, std::string_view text, const FieldContext&);

}  // namespace nimbra
