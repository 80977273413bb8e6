#pragma once

#include <optional>

#include "nimbra/lesson/book/TurnPageUI.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/parts/PagePictures.h"
#include "nimbra/lesson/parts/TakeRecorder.h"

namespace nimbra {

// The base of modules that go through the lesson's book. Its screen holds the part
// `LessonModule.Book.Desk` as `ContentGO`, and names that part's "Book" as `TurnPageParent`.
class BookModule : public LessonModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Reading; }
  void End() override;

  Ref<TurnPageUI> PageUI;

 protected:
  void OnInit() override;  // makes the empty book, and counts the pages

  // --- Where the reading stands ---

  int _currentPage = -1;
  int _totalPagesCount = 0;  // with the covers

  void SetCurrentPage(int page);  // reports its start, also for the one after the last
  bool IsPastLastPage() const { return _currentPage >= _totalPagesCount; }
  bool IsInRange(int page) const;  // every page is, without a range
  int FirstPage() const;           // of the range; 0 if it names none
  void SkipToRange(int step = 1);  // page by page, as far as the book's end
  // `Require` for a page in the range that is fit to be played; as a rule, one that is no cover.
  void RequirePage(const std::string& kind, const std::function<bool(int page)>& isFit);
  void RequirePage() { RequirePage("page besides the cover", std::not_fn(IsCover)); }
  // With a range the labels count its pages, or are hidden in a business line that has none.
  void LabelByBusinessLine();

  // For the previous-page button: breaks off the round in which the book is read, and has `from`
  // take its place. False while the module waits for the child to come back.
  bool GoBack(Routine from);

  // --- The book ---

  static bool IsCover(int page);
  std::optional<int> FirstCover() const;  // of the book in which the reading begins
  void FillCover(int page);               // with its title and its credits
  void FillFirstCover();                  // if there is one
  Routine ShutBook();                     // on that cover
  // Fills the next view with the current page. Its figures are alive, if its book has such.
  void FillPage(int label, E_Sub_CDMode mode = E_Sub_CDMode::None);
  // Has the line follow her reading, but for the silence at its end.
  void StartKaraoke(const Turn& reading, bool readTurnColor);
  void MarkWords(const Turn& reading);  // only that: the line has no position meanwhile

  // The lesson's animated pictures for the current page, on the view that was filled last.
  void LoadPagePictures();
  void StartPagePictures() { pagePictures_.StartSpineAnimation(PageUI->FilledIndex()); }
  Wait PagePicturesTime() const { return Seconds(pagePictures_.animationTime); }

  // --- The child's reading ---

  static constexpr float kLookSeconds = 3;  // at a page that has nothing to read

  // Colours the line as it goes.
  Take TakeOf(int page, std::string folder, const std::string& file);
  TakeVideo VideoOf(int page) const;

 private:
  PagePictures pagePictures_;
};

}  // namespace nimbra
