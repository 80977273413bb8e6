#pragma once

#include <vector>

#include "nimbra/modules/reading/echo/EchoModule.h"

namespace nimbra {

class BookSelectingUI;

// Echo reading of the books that the child chooses from a shelf. Pages outside the range the
// teacher reads alone, unless the child has asked for whole books.
class EchoReading_Review_L0 final : public EchoModule {
 public:
  EchoReading_Review_L0() : EchoModule({.reportsAfterStars = true, .skipsByRange = false}) {}
  void Describe(Fields& fields) override;

  bool IsReview = true;  // false: there is no choice, and the first book is read

 private:
  void OnInit() override;
  void ContentFadeIn() override;

  Routine Story() override;
  Routine BringBook();
  Routine ReadBook();
  Routine PutBookAway();
  Routine ReopenBook();
  void ShowCover();

  void MoveTo(int position);  // reports the page's start
  void Advance() override { MoveTo(position_ + 1); }
  bool ChildEchoes() const override;
  Turn TeacherAnimojiSpeak() override;
  void BeforePage() override;

  Ref<SceneObject> SelectUI;
  Ref<BookSelectingUI> _bookSelectingUI;
  Ref<Image> TeacherIcon, MicIcon;  // who reads this page

  std::vector<int> _pageList;  // of the chosen book, from its cover
  int position_ = 1;           // in that list
  float xPos = 0;              // the teacher icon's place beside the microphone
};

}  // namespace nimbra
