#pragma once

#include "nimbra/challenge/windows/QuizRow.h"
#include "nimbra/course/Answers.h"
#include "nimbra/widgets/UUIAutoGenWindow.h"
#include "nimbra/widgets/UUITableManager.h"

namespace engine {
class GridLayout;
class RawImage;
class SkeletonView;
class Text;
}  // namespace engine

namespace nimbra {

// A question above a table of options. Its screen links the clues that it has, and the table's
// first child says what an option looks like.
class ChoiceWindow : public UUIAutoGenWindow, public AsksChild {
 public:
  struct Question {
    QuizItem asked;
    unsigned clues = 0;
    std::vector<QuizItem> options;
    int target = 0;  // among the options
  };

  void Describe(Fields& fields) override;

  // Without them, taps do nothing.
  Callback<int> OnSelected;
  PlayCallBack OnPlay;
  std::function<float(int option)> OnPlayOption;

  // The last question slides out, and this one grows in.
  virtual Routine ShowSelected(bool first, Question question);
  // Marks the target, and dims all but the selected option.
  virtual void ShowResult(std::optional<int> selected);
  virtual void PlaySoundAni(float seconds);  // while the target is heard
  virtual SceneObject* TappedFor(int option) const { return Row(option).button; }
  SceneObject* Option(int option) const { return Row(option).object; }
  void SetTimeOut();

  void ListAnswers(Answers& answers) const override;

 protected:
  struct Dealing {
    bool hiddenAtFirst = true;
    bool rowByRow = true;         // one a frame, since each may have a picture to load
    std::optional<float> settle;  // seconds between the last row and the growing in
    bool eagerButton = false;     // the play button moves also when there is nothing to play
    float mostScale = 1;          // of a table with few options
  };

  ChoiceWindow() = default;
  explicit ChoiceWindow(Dealing dealing) : dealing_(dealing) {}

  void InitModel() override;
  void OnOpen() override;
  virtual void ShowQuestion();
  virtual void OnRowTapped(int option) { OnSelected(option); }
  virtual void OnRowsDealt() {}
  void ShowClues(unsigned clues);
  void FitTable();  // however many options there are
  int RowCount() const { return rows_.Count(); }
  template <class Look = QuizRow>
  Look& Row(int option) const {
    return *Ref(rows_[option])->Root()->Get<Look>();
  }

  Question question_;
  Ref<GridLayout> table;
  Ref<SceneObject> pictureFrame, textBoard;
  Ref<Text> text;

 private:
  void OnPlayTapped();

  Dealing dealing_;
  UUITableManager<UUITableItem> rows_;
  Ref<SceneObject> TimeOut;
  Ref<RawImage> picture;
  Ref<SkeletonView> playBeside, playAlone;  // the play button beside another clue, and without one
  double next = 0;                          // until then its sound lasts
};

}  // namespace nimbra
