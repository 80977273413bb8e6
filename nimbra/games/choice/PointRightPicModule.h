#pragma once

#include <optional>
#include <vector>

#include "engine/motion/Ease.h"
#include "nimbra/course/Answers.h"
#include "nimbra/lesson/module/LessonModule.h"

namespace nimbra {

class OptionCard;
class RopeLift;
class WordPicture;
enum class Shown;

// The teacher says a word and the child taps its picture among up to four. A word is worth three
// stars, less one for each wrong tap.
class PointRightPicModule : public LessonModule, public AsksChild {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void StartLesson() override;
  void ListAnswers(Answers& answers) const override;

  void SelectPic(int index);     // a tap on that card
  void SelectRight(int answer);  // 0: as if the child had found it; 1: for no star
  void GiveAnswer() { SelectRight(1); }

 protected:
  static constexpr int kStarsPerWord = 3;
  static constexpr int kNoWord = -1;

  // What its variants change. A card shows an entry, which here is a word's index.
  virtual void ListEntries();  // fills both lists and `TotalStar`
  virtual std::vector<int> WordsToAsk() { return _wordIndexList; }
  virtual bool NextWord();  // false when all have been asked
  virtual std::vector<int> EntriesBeside(int asked) const;
  virtual bool AreAlike(int entry, int other) const;      // nobody could tell which one is asked
  virtual bool SoundTheSame(int entry, int other) const;  // beside others, one is left out
  virtual int WordOf(int entry) const { return entry; }
  virtual const Lecture::Word* EntryRecord(int entry) const;  // null for no word
  virtual Shown ShownAs() const;                              // by all cards of this round
  virtual void ShowPicture(WordPicture& picture, int entry) const;
  virtual Turn SayRightWord(bool first);
  // While she praises the child and names what was found.
  virtual void Celebrate(WordPicture& found, float seconds);
  virtual void ReportRightWord() { ReportWord(RightWord()); }
  virtual std::string ReportedName(int entry) const;

  void DealCards();
  Vec3 HomeOf(int slot) const;
  float CardScale() const;
  Routine PlayRound();
  Routine LetChoose(Routine prompt);
  void ShowEndingCards();
  int RightWord() const { return WordOf(_rightWordIndex); }

  std::vector<int> _wordIndexList;       // what the other cards are drawn from
  std::vector<int> _rightWordIndexList;  // still to be asked, from the back

 private:
  void OnInit() override;
  Routine Story() override;
  Routine RejectChoice();
  Routine RewardChoice();
  Routine RevealAnswer();
  void ShowAnswer(Ease ease);
  void HideCards();

  Routine WaitForChoice(Routine prompt);
  Routine ReadRightWord();
  Routine AskToTryAgain();
  Routine Encourage();
  bool TakesTaps() const { return _canClick && !choice_ && !IsInPause; }

  void Choose(int choice);  // the first one counts
  void OnRequestReturn(float score) override;
  void OnRequestReturn(const std::string& text) override;

  Refs<OptionCard> OptionObj;
  Ref<SceneObject> RightTransform;  // where the answer is shown
  Ref<RopeLift> Lift;               // if its screen has one
  Ref<SceneObject> AboveRow;        // hangs over the cards while they lie in one row
  Color DeepColor{0.6f, 0.6f, 0.6f, 1};
  bool HasEndingCardAnim = true;
  bool WaitsForAnswer = true;  // to have flown to its place, before she speaks

  int _rightWordIndex = 0;            // an entry
  std::vector<Vec2> _optionPosion;    // by slot, as the screen anchors them
  std::vector<int> _optionIndexList;  // the entry in each slot that is used
  int _rightPos = 0;
  int _starNum = 0;
  int found_ = 0;  // words
  bool _canClick = false;
  std::optional<int> choice_;  // a slot, or one of the two choices that are none
  RoutineHandle prompt_;       // what the teacher says while the child may choose
};

}  // namespace nimbra
