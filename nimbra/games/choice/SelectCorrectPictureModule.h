#pragma once

#include "nimbra/games/kit/GameModule.h"

namespace nimbra {

// The teacher reads a line of the book, and the child taps its picture among three. At the end a
// board shows the lines with their pictures.
class SelectCorrectPictureModule final : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Reading; }
  void StartLesson() override;
  void ListAnswers(Answers& answers) const override;

  void SelectPic(int index);

  // By itself the game never asks the child to read. These take effect at any time in a round, and
  // so does `SetStep` with 4 or 5 (praise, and the right page), or with 9 to 12 (the wrong one).
  void SelectWrong(int index);  // without a report
  void ReadWrongPic();          // the child reads what it chose wrongly, and tries again
  void ReadRightPic();          // she praises the child, and the round ends with the right page
  void RecordReading();         // the child reads that page, too

 private:
  void OnInit() override;
  Routine ZibboSpeak() override;
  Routine Story() override;
  void UpdateStep() override;
  void NextWord(int page);
  Routine EndAnimator();

  Routine PlayRound();
  Routine Ask();
  Routine ExplainAgain();
  void ExplainIfAway();
  Routine Choose();
  void Encourage();
  Routine Reject(int option);
  Routine ZoomIn();

  void GoOnWith(Routine rest);
  Routine ReadWrongFrom(int step);
  Routine ReadRightFrom(int step);
  Routine Listen(int option, Color color);
  int AskedPage() const { return _endImageIndexList.back(); }
  bool IsRight(int option) const;  // a twin of that page is, too
  static std::string SentenceOf(int page);

  Ref<Text> Wordtext;
  Ref<SceneObject> WhiteBoard;
  Refs<SceneObject> OptionObj;
  Ref<SceneObject> endPos;
  Refs<SceneObject> EndGO;  // each with a picture and a text

  int OPTIONNUM = 3;
  std::vector<Vec3> homes_;  // of the options
  std::vector<int> _pageIndexList;
  std::vector<int> toAsk_;              // of these; the others are pictures to choose from
  std::vector<int> _endImageIndexList;  // the right page of each round so far
  std::vector<int> _optionPageIndex;    // empty outside the rounds
  int _rightPos = 0;                    // the child's choice, once that is right
  int _wrongIndex = 0;
  int _starNum = 0;
};

}  // namespace nimbra
