#pragma once

#include <set>

#include "engine/core/Decoration.h"
#include "nimbra/lesson/parts/StarRule.h"
#include "nimbra/modules/reading/SpineBookModule.h"

namespace nimbra {

// How the kinds of echo reading differ on a page.
struct EchoRules {
  int turns = 1;                    // each earns its own stars
  int tries = 2;                    // in a turn
  bool commandAfterSilence = true;  // else she reads again at once
  bool reportsAfterStars = false;   // and with the count of failures that they leave
  bool skipsByRange = true;
  bool countsShownPages = false;  // for the label; else it shows the page's number in its book
  bool pagePictures = false;
};

// The teacher reads a page, the child reads it back and earns up to three stars. After a weak try
// she reads it again. The best take of each page becomes a video.
class EchoModule : public SpineBookModule {
 public:
  void Describe(Fields& fields) override;

  // For a control of its screen, after a weak try: the child says whether to read the page again.
  void AskReadingAgain();

 protected:
  explicit EchoModule(const EchoRules& rules) : rules_(rules), stars_{.tries = rules.tries} {}

  void OnInit() override;
  void OnStartSentenceFinish() override;
  void ContentFadeIn() override;

  // From the current page on, until `EndsBook` or past the last page. It runs as a `Round`.
  Routine ReadOn();
  RoutineOf<bool> AskToReadAllPages();  // below the shut book
  // A child who has been away hears the rule, and the page is read anew.
  void ReadAnewIfAway(bool goesOn = false);
  Routine ReadPage(int direction);  // turns to it if need be, and has the child try it once
  void BeginBook(int cover);        // shut
  void HideTitles() { Titles->SetActive(false); }

  // What its kinds change.
  virtual bool EndsBook() const { return false; }
  virtual void Advance() { SetCurrentPage(_currentPage + 1); }
  virtual bool ChildEchoes() const { return HasLine(_currentPage); }
  virtual Turn TeacherAnimojiSpeak();
  virtual void BeforePage() {}
  virtual void AfterFill() {}

  int Failures() const { return stars_.failures; }

  static constexpr int kNoPage = -1;

  int _repeatTurn = 0;
  int CurrentPageNum = 0;      // among the pages shown
  int TurnIndexSet = kNoPage;  // the page that the book shows

 private:
  Routine ShowPage(int direction);
  void LeavePage();
  Routine AskAndReadOn();
  Routine Echo(Turn reading);
  StarRule::Verdict Judge(float score);
  void FlyStar(int stars);
  void SendBestPage();

  Decoration<SceneObject> Titles;  // shown with the icon
  Ref<SceneObject> Friend;         // who asks whether to read all pages
  Ref<Text> Author;                // the course's name
  Ref<Text> Illustrator;           // the module's

  const EchoRules rules_;
  StarRule stars_;
  TakeRecorder takes_{*this};
  Completion pageAnimation_;
  bool _firstDelay = false;
  bool asks_ = false;   // whether to read the page again
  std::set<int> read_;  // pages that are done; the child may come back to them
};

}  // namespace nimbra
