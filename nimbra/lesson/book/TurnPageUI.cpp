/*
 * Runs a picture book on views that are used in rotation: GetIndex is the one shown, ThisIndex the
 * one filled last. SetContent fills the view after the shown one and lays it underneath; TurnPage
 * then makes it the shown one and moves the old sheet away, opening a cover or wiping a page.
 * FinishTurn brings a turn to its end state from wherever it was, and filling, turning and
 * resetting call it first. TurnOverBook closes the book with a cover and shrinks the parent, which
 * Grow later brings back.
 */
#include "nimbra/lesson/book/TurnPageUI.h"

#include <algorithm>

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Text.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/lesson/book/BindingDye.h"
#include "nimbra/lesson/book/Books.h"
#include "nimbra/lesson/book/PageView.h"
#include "nimbra/lesson/book/TurnedSheet.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/props/MovePart_UI.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

// A cover snaps the rest of its way.
constexpr float kOpenAngle = 160;
constexpr float kShutAngle = 15;
// With the first tenth skipped, a wipe takes 0.9 of TurnPageTime, or 0.45 s of the usual 0.5.
constexpr float kWipeHeadStart = 0.1f;
constexpr float kShutScale = 0.8f;
constexpr float kRaisedScale = 0.47f;
constexpr Vec3 kRaisedBy{0, 206, 0};

std::string Label(int page, int count) {
  const BUSSINESSTYPE line = ApplicationManager::S().BusinessType;
  if (line != BUSSINESSTYPE::KALORI && line != BUSSINESSTYPE::KALORI_read) return "";
  // The page is held within the count: page 12 of 10 reads "10/10", page 0 reads "1/10". Without a
  // count the number stands alone.
  return count < 1 ? std::to_string(page) : Format("{0}/{1}", std::clamp(page, 1, count), count);
}

// The last one, if the lesson has fewer.
int FindCover(int sequence) {
  const LessonAssetsUrlManager& lesson = LessonContent();
  // With covers on pages 0, 8 and 16, a sequence of 2 gives 8 and one of 5 gives 16; a lesson
  // without covers gives 0.
  int cover = 0;
  for (int page = 0, count = 0; page < lesson.GetBookPagesCount(); ++page) {
    if (!lesson.IsCoverPage(page)) continue;
    cover = page;
    if (++count == sequence) break;
  }
  return cover;
}

}  // namespace

TurnPageUI* TurnPageUI::Create(SceneObject* parent) {
  const auto view = Instantiate("UI/TurnPageUI", parent);
  view->MoveToFirst();
  const auto book = view->Get<TurnPageUI>();
  for (PageView* sheet : book->views_) TurnedSheet::Apply(sheet->object);
  TurnedSheet::Apply(book->LeftPage);
  book->ResetPages();
  return book;
}

void TurnPageUI::Describe(Fields& fields) {
  fields("views", views_)("Book", Optional(Book))("LeftPage", LeftPage);
  fields("CornerPage", CornerPage)("CornerHand", CornerHand);
  fields("TurnPage_Image", TurnPage_Image)("pro_Image", pro_Image);
  fields("Print", Print)("PrintedPicture", PrintedPicture);
  fields("TurnPageTime", TurnPageTime)("PageSpeed", PageSpeed)("endPos", endPos);
}

void TurnPageUI::OnLayout() {
  if (Book) Book->SetLocalScale(ScaleToFit(Book->Size(), object->Size()));
}

int TurnPageUI::Next(int index) const { return (index + 1) % ViewCount(); }

// --- Filling ---

void TurnPageUI::SetContent(std::shared_ptr<Texture> texture, const std::string& ContentWord,
                            int PageNum, int PageCount, bool IsCoverPage, E_Sub_CDMode mode,
                            int bookIndex) {
  PrintProgress(Severity::Error, "PageNum:{0},PageCount:{1}", PageNum, PageCount);
  // Puts away the sheet of a turn still going on, before a view is chosen and filled.
  FinishTurn();
  // Without a cover the book lies open, on an empty page.
  const bool inPlace = isFirst ? IsCoverPage : Next(ThisIndex) == GetIndex;
  if (std::exchange(isFirst, false)) LeftPage->SetActive(!IsCoverPage);
  // With three views and view 1 shown, a fill goes into view 2, and a second fill before the turn
  // goes there again. After AddThisIndex(-1), ThisIndex is 0, whose next is the shown view 1, so
  // that one is filled in place.
  ThisIndex = inPlace ? GetIndex : Next(GetIndex);

  PageView& view = *views_[ThisIndex];
  // The new page must lie under the shown one, which uncovers it in turning.
  if (!inPlace) view.object->MoveToFirst();
  view.Show(std::move(texture), IsCoverPage);
  view.PageText->SetText(IsCoverPage ? "" : Label(PageNum, PageCount));
  if (IsCoverPage) {
    view.Subtitle->SetText_Cover(ContentWord, bookIndex, E_Sub_CDMode::None);
  } else {
    view.Subtitle->SetText_Content(ContentWord, mode);
  }
}

// Call this after SetContent, since PageView::Show destroys the figures that the view held.
void TurnPageUI::Enliven(PageView& view, int page) {
  if (SkeletonView* actors = figures.Enliven(*view.BookPageImage, *view.Figures, page))
    actors->object->Add<TurnedSheet>()->Sheet = view.object;
}

void TurnPageUI::ResetPages() {
  // Comes first because finishing a cover's turn brings up LeftPage, which is hidden again below.
  FinishTurn();
  for (PageView* view : views_) view->PutAway();
  isFirst = true;
  ThisIndex = -1;
  GetIndex = 0;
  views_.at(GetIndex)->Show(nullptr, false);
  LeftPage->SetActive(false);
}

void TurnPageUI::Bind(int color) {
  for (BindingDye* part : object->FindAllBelow<BindingDye>()) part->Apply(color);
}

void TurnPageUI::GC() {
  for (PageView* view : views_) view->BookPageImage->texture = nullptr;
}

// --- Turning ---

Routine TurnPageUI::TurnPage() {
  FinishTurn();
  // Nothing to turn to: no view was filled since the last turn, or the shown one was filled in
  // place.
  if (ThisIndex != Next(GetIndex)) co_return;
  turning_ = &CurrentView();
  // From here CurrentView is the new page, while turning_ holds the old sheet that still moves
  // above it.
  GetIndex = ThisIndex;

  // Its destructor runs when the routine ends and also when it is destroyed halfway, so the old
  // sheet is put away in both cases. If another turn has begun meanwhile, turning_ is a different
  // sheet and is left alone.
  const struct AtAnyEnd {
    ~AtAnyEnd() {
      if (book && book->turning_ == sheet) book->FinishTurn();
    }
    Ref<TurnPageUI> book;
    Ref<PageView> sheet;
  } finish{this, turning_};
  co_await (turning_->IsCover() ? OpenCover(*turning_) : Wipe(*turning_));
}

Routine TurnPageUI::OpenCover(PageView& cover) {
  // At 240 degrees a second the cover needs about 0.67 s to 160. The limit of 180 keeps a long
  // frame from swinging it too far, and the loop ends early once FinishTurn has cleared turning_.
  for (float angle = 0; angle <= kOpenAngle && turning_ == &cover; co_await NextFrame())
    cover.SetAngle(angle = std::min(angle + PageSpeed * Now().delta, 180.0f));
}

Routine TurnPageUI::Wipe(PageView& page) {
  TurnPage_Image->object->SetActive(true);
  // The sweeping sheet shows the old page's picture on its back; FinishTurn lets it go again.
  PrintedPicture->texture = page.BookPageImage->texture;
  for (float share = kWipeHeadStart; share < 1 && turning_ == &page; co_await NextFrame()) {
    share = std::min(share + Now().delta / TurnPageTime, 1.0f);
    page.SetWiped(share);
    pro_Image->fillAmount = share;
    TurnPage_Image->SetProgress(share);
    Print->SetProgress(share);
  }
}

void TurnPageUI::FinishTurn() {
  if (!turning_) return;
  // Clears turning_ before anything else, so a second call does nothing and the running loop
  // stops.
  std::exchange(turning_, nullptr)->PutAway();
  Dissolve(TurnPage_Image->object);  // it covers the left page
  TurnPage_Image->object->SetActive(false);
  PrintedPicture->texture = nullptr;
  if (LeftPage->IsActive()) return;
  // The cover has fallen open, and rises to where it stands.
  LeftPage->SetActive(true);
  Tween::Rotate(LeftPage, {0, kOpenAngle, 0}, 0.4f).From().With(Ease::OutBack);
}

Routine TurnPageUI::TurnOverBook(int PageCount, int sequence, int coverIndex) {
  const int page = coverIndex >= 0 ? coverIndex : FindCover(sequence);
  const std::string url = LessonContent().GetStoryPagePicFinalUrl(page);
  // Must be read before SetContent, which clears isFirst and may change the shown view.
  const bool wasShut = isFirst || CurrentView().IsCover();
  SetContent(DownloadManager::S().GetDownloadedImage(url), TitleOfBook(page), 0, PageCount, true,
             E_Sub_CDMode::None, IndexOfBook(page));
  PageView& cover = *views_[ThisIndex];
  // SetContent laid the cover under the shown page, but a closing cover has to come down on top.
  cover.object->MoveToLast();
  const float standing = LeftPage->LocalEuler().y / 180;  // the open cover, of a half turn
  LeftPage->SetActive(false);

  openPos_ = object->Parent()->LocalPosition();
  const auto place = [&](float angle) {
    // The cover starts at the angle where LeftPage stood, so the change between them isn't seen:
    // with LeftPage at 170, an angle of 180 gives 170, and 90 gives 85. A book that was shut has
    // nothing to close and only shrinks.
    cover.SetAngle(wasShut ? 0 : angle * standing);
    PlaceParent(angle / 180);
  };
  // From 180 to 15 degrees takes about 0.69 s at the usual speed; the rest is the jump to 0 below.
  for (float angle = 180; angle > kShutAngle; angle -= PageSpeed * Now().delta) {
    place(angle);
    co_await NextFrame();
  }
  place(0);
  // When the cover was filled in place it is itself the shown view, and putting that away would
  // hide it.
  if (ThisIndex != GetIndex) CurrentView().PutAway();
  GetIndex = ThisIndex;
  Enliven(cover, page);
}

Routine TurnPageUI::Grow(float seconds) {
  SceneObject* book = object->Parent();
  // Raise may still be moving the parent, and would pull against this.
  Tween::KillAll(book);
  return Over(seconds,
              [this, book, from = book->LocalPosition(), scale = book->LocalScale()](float share) {
                const float open = glm::smoothstep(0.0f, 1.0f, share);
                book->SetLocalScale(Lerp(scale, Vec3(1), open));
                // Goes back to openPos_, which TurnOverBook stored, so the book must have been
                // closed by it before.
                book->SetLocalPosition(Lerp(from, openPos_, open));
              });
}

// Lowered, the book has the place and size that PlaceParent(0) gives it.
void TurnPageUI::Raise(bool up) {
  SceneObject* book = object->Parent();
  Tween::Scale(book, up ? kRaisedScale : kShutScale, 0.4f).With(Ease::InOutSine);
  Tween::MoveLocal(book, up ? endPos + kRaisedBy : endPos, 0.4f).With(Ease::InOutSine);
}

void TurnPageUI::PlaceParent(float open) {
  // Halfway open, at 0.5, the scale is 0.9 and the place lies midway between endPos and openPos_.
  object->Parent()->SetLocalScale(Lerp(kShutScale, 1.0f, open));
  object->Parent()->SetLocalPosition(Lerp(endPos, openPos_, open));
}

// --- Its parts ---

void TurnPageUI::PageTextVisible(bool visible) {
  for (PageView* view : views_) view->PageText->SetEnabled(visible);
}

void TurnPageUI::SetHandShowOrHide(bool show) {
  for (PageView* view : views_) view->Subtitle->SetShowDots(show);
}

void TurnPageUI::SetCorner(Corner corner) {
  constexpr float kLifted = 0.6f, kSeconds = 0.3f;
  // A hidden corner grows from nothing; one already lifted goes on from its present size.
  if (!CornerPage->IsActive()) CornerPage->SetLocalScale(0);
  CornerPage->SetActive(corner != Corner::Flat);
  CornerHand->SetActive(corner == Corner::Ready);
  Tween::Scale(CornerPage, corner == Corner::Ready ? 1 : kLifted, kSeconds).With(Ease::OutBack);
}

UISubtitleWithHand* TurnPageUI::CurrentUIText() const { return CurrentView().Subtitle; }

SceneObject* TurnPageUI::CurrentBookImage() const { return CurrentView().BookPageImage->object; }

SceneObject* TurnPageUI::NextBookImage() const {
  return views_[Next(GetIndex)]->BookPageImage->object;
}

}  // namespace nimbra
