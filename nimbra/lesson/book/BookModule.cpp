/*
 * Does the common work of modules that read through a book: it tracks the page, fills the views of
 * TurnPageUI and describes the child's takes. OnInit must come first, as it counts the pages and
 * makes PageUI, on which most of the rest relies. To show a page, a module sets it with
 * SetCurrentPage and calls FillPage; LoadPagePictures comes after that, because it works on the
 * view filled last.
 */
#include "nimbra/lesson/book/BookModule.h"

#include <algorithm>

#include "engine/core/Fields.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/lesson/book/Books.h"
#include "nimbra/lesson/book/LivelyPage.h"
#include "nimbra/lesson/book/PageView.h"
#include "nimbra/lesson/book/WordMarker.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

std::shared_ptr<Texture> PictureOf(int page) {
  return DownloadManager::S().GetDownloadedImage(LessonContent().GetStoryPagePicUrl(page));
}

}  // namespace

void BookModule::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("TurnPageParent", TurnPageParent);  // other modules may leave it out
}

void BookModule::OnInit() {
  LessonModule::OnInit();
  _totalPagesCount = LessonContent().GetBookPagesCount();
  // Leaves out one page for a cover: 12 pages are labelled as 11. LabelByBusinessLine may replace
  // this.
  PageCount = _totalPagesCount - 1;
  PageUI = TurnPageUI::Create(&*TurnPageParent);
  pagePictures_.InitSkeletonGraphic(LessonContent().GetSpineCount(), PageUI->ViewCount());
}

void BookModule::End() {
  if (PageUI) PageUI->GC();
}

// --- Where the reading stands ---

void BookModule::SetCurrentPage(int page) {
  // With pages 0 to 7, 8 is still reported but 9 is not; setting the same page again reports
  // nothing.
  if (page != _currentPage && page <= _totalPagesCount) ReportPageStart(page);
  _currentPage = page;
}

bool BookModule::IsInRange(int page) const {
  return AvailablePages.empty() || std::ranges::count(AvailablePages, page) > 0;
}

int BookModule::FirstPage() const {
  for (int page = 0; page < _totalPagesCount; ++page)
    if (IsInRange(page)) return page;
  return 0;
}

void BookModule::SkipToRange(int step) {
  // With a range of 3 and 4, a start at 0 passes through 1 and 2, and SetCurrentPage reports each.
  // Going backwards, the walk stops at page 0 even if that is outside the range.
  while (!IsInRange(_currentPage) && !IsPastLastPage() && _currentPage + step >= 0)
    SetCurrentPage(_currentPage + step);
}

void BookModule::RequirePage(const std::string& kind, const std::function<bool(int page)>& isFit) {
  int fit = 0;
  for (int page = 0; page < _totalPagesCount; ++page) fit += IsInRange(page) && isFit(page);
  Require(1, kind, fit);
}

void BookModule::LabelByBusinessLine() {
  if (AvailablePages.empty()) return;
  const BUSSINESSTYPE line = ApplicationManager::S().BusinessType;
  const bool counts = line == BUSSINESSTYPE::KALORI || line == BUSSINESSTYPE::KALORI_read;
  PageUI->PageTextVisible(counts);
  if (counts) PageCount = std::ssize(AvailablePages);
}

bool BookModule::GoBack(Routine from) {
  // During a pause the round stays as it is, and `from` is dropped.
  if (IsInPause) return false;
  PrintProgress(Severity::Error, "--StartPrevPage");
  PageUI->CurrentUIText()->StopKaraoke();
  ReplaceRound(std::move(from));
  return true;
}

// --- The book ---

bool BookModule::IsCover(int page) { return LessonContent().IsCoverPage(page); }

std::optional<int> BookModule::FirstCover() const {
  const int cover = PlaceOf(FirstPage()).cover;
  // PlaceOf may end at page 0 without having met a cover, so its answer is tested again. With
  // covers at 0 and 5 and a range from 7 on, this gives 5. An empty book is ruled out before any
  // page is looked up.
  return _totalPagesCount > 0 && IsCover(cover) ? std::optional(cover) : std::nullopt;
}

void BookModule::FillCover(int page) {
  PageUI->SetContent(PictureOf(page), TitleOfBook(page), page, PageCount, true, E_Sub_CDMode::None,
                     IndexOfBook(page));
  PageUI->Enliven(PageUI->FilledView(), page);
}

void BookModule::FillFirstCover() {
  if (const std::optional<int> cover = FirstCover()) FillCover(*cover);
}

Routine BookModule::ShutBook() {
  return PageUI->TurnOverBook(PageCount, 1, FirstCover().value_or(0));
}

void BookModule::FillPage(int label, E_Sub_CDMode mode) {
  // `label` is only the number on show; picture and line come from _currentPage, which must be set
  // before.
  PageUI->SetContent(PictureOf(_currentPage), LineOf(_currentPage), label, PageCount, false, mode);
  PageUI->Enliven(PageUI->FilledView(), _currentPage);
}

void BookModule::StartKaraoke(const Turn& reading, bool readTurnColor) {
  PageUI->CurrentUIText()->StartKaraoke(reading.seconds - kSilenceAfterLine, readTurnColor);
}

void BookModule::MarkWords(const Turn& reading) {
  PageUI->CurrentUIText()->MarkWords(reading.seconds - kSilenceAfterLine);
}

void BookModule::LoadPagePictures() {
  // Reset ahead of the early return, or PagePicturesTime would make page 0 wait for the pictures
  // of an earlier page.
  pagePictures_.animationTime = 0;
  if (_currentPage < 1) return;
  for (int i = 0; i < LessonContent().GetSpineCount(); ++i)
    pagePictures_.LoadSkeletonAsset(i, _currentPage, PageUI->FilledView().Figures,
                                    PageUI->FilledIndex());
}

// --- The child's reading ---

Take BookModule::TakeOf(int page, std::string folder, const std::string& file) {
  // The view is looked up when a partial result comes, not when the take is made, so the colour
  // goes to the page that is current then.
  const auto follow = [this](const std::string& details) {
    PageUI->CurrentUIText()->ContinueSetColor(details);
    if (LivelyPage* life = PageUI->CurrentView().Life()) life->Hear(details);
  };
  const auto cheer = [this](float score) {
    LivelyPage* life = PageUI->CurrentView().Life();
    if (life && score >= Const::S().RIGHT_SCORE) life->Cheer();
  };
  return {.text = LineOf(page),
          .folder = std::move(folder),
          .file = file + std::to_string(page),
          .keywords = TextOf(LessonContent().GetPageKeywords(page)),
          .onPartial = {this, follow},
          .onScore = {this, cheer}};
}

TakeVideo BookModule::VideoOf(int page) const {
  const Lecture::BookPage* record = LessonContent().FindPage(page);
  // A page without a record still gets its picture and line, but an empty id.
  return {.id = record ? record->id() : "",
          .imageUrl = LessonContent().GetStoryPagePicUrl(page),
          .text = LineOf(page)};
}

}  // namespace nimbra
