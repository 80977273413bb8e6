#pragma once

#include "nimbra/games/kit/GameModule.h"

namespace nimbra {

// The teacher reads a line of the book, and the child taps its picture among three. At the end a
// board shows the lines with their pictures.
class SelectCorrectPictureModule final : public GameModule {
 public:
  // A round can be sent to any of its steps with `SetStep`. By itself it never asks the child to
  // read, and so passes over 4, 5, 7 and 9 to 12.
  enum ModuleStep {
    None,
    StartSentence,
    ShowQuiz,
    ReadQuestion,
    RightFeedback,
    RightCommand,
    ReadRightPic,
    RightScore,
    WrongFeedback,
    WrongCommand,
    ReadWrongPic,
    WrongScore,
    TryAgainCommand,
    EndSentence,
    ShortCourage
  };

  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Reading; }
  void StartLesson() override;
  void ListAnswers(Answers& answers) const override;

  void SelectPic(int index);
  void SelectWrong(int index);  // at any time in a round, and without a report
  void RecordReading();         // while she reads the right page: the child reads it too

 private:
  void OnInit() override;
  void UpdateStep() override;
  Routine ZibboSpeak() override;
  Routine Story() override;
  void NextWord(int page);
  Routine EndAnimator();

  Routine PlayFrom(int step);
  void Replace(Routine rest);
  Routine Choose();
  Routine ZoomIn();
  Routine Listen(int page, Color color, int scoreStep);
  Routine ExplainAgain();
  void Encourage();
  std::string SentenceOf(int option) const;

  Ref<Text> Wordtext;
  Ref<SceneObject> WhiteBoard;
  Refs<SceneObject> OptionObj;
  Ref<SceneObject> endPos;
  Refs<SceneObject> EndGO;  // each with a picture and a text

  int OPTIONNUM = 3;
  std::vector<Vec3> homes_;  // of the options
  std::vector<int> _pageIndexList;
  std::vector<int> _endImageIndexList;  // the right page of each round so far
  std::vector<int> _optionPageIndex;    // empty outside the rounds
  int _rightPos = 0;
  int _wrongIndex = 0;
  int _starNum = 0;
};

}  // namespace nimbra
