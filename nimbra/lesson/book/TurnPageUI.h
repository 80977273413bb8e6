#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Decoration.h"
#include "nimbra/lesson/book/BookFigures.h"
#include "nimbra/lesson/book/UISubtitleWithHand.h"

namespace engine {
class RawImage;
class Texture;
}  // namespace engine

namespace nimbra {

class MovePart_UI;
class PageView;

// A picture book whose pages turn. Three views take turns in showing them:
//
//   book->SetContent(cover, title, 0, count, true);  // the first cover needs no turn
//   book->SetContent(picture, line, 1, count, false);
//   co_await book->TurnPage();
//   co_await book->TurnOverBook(count);
class TurnPageUI final : public Component {
 public:
  static TurnPageUI* Create(SceneObject* parent);  // below all that lies in it
  void Describe(Fields& fields) override;

  float TurnPageTime = 0.5f;
  float PageSpeed = 240;  // of a cover, in degrees a second
  Vec3 endPos{0};         // where its parent goes while the book closes
  BookFigures figures;

  // Fills the view that the next turn lands on.
  void SetContent(std::shared_ptr<Texture> texture, const std::string& ContentWord, int PageNum,
                  int PageCount, bool IsCoverPage, E_Sub_CDMode mode = E_Sub_CDMode::None,
                  int bookIndex = 0);
  void Enliven(PageView& view, int page);  // which shows that page's picture; not all pages live
  // To the view that was filled last, unless that is shown. Broken off, it jumps to its end.
  Routine TurnPage();
  // Shuts the book, and shrinks its parent. The cover is that page, else the `sequence`th from 1.
  Routine TurnOverBook(int PageCount, int sequence = 1, int coverIndex = -1);
  // Brings its parent back to the place and size that it had before; the book stays shut.
  Routine Grow(float seconds);
  void Raise(bool up);   // the shut book, to leave room for a question below it
  void ResetPages();     // shut, and ready for a cover
  void Bind(int color);  // one of those that `BindingDye` knows, from 0
  void GC();             // lets the pictures go
  void AddThisIndex(int i) { ThisIndex += i; }  // -1: the next fill goes into the view shown

  void PageTextVisible(bool visible);
  void SetHandShowOrHide(bool show);
  // The page's corner lifts a little, and wholly, with a hand on it, once a tap turns the page.
  enum class Corner { Flat, Lifts, Ready };
  void SetCorner(Corner corner);

  PageView& CurrentView() const { return *views_[GetIndex]; }
  PageView& FilledView() const { return *views_[FilledIndex()]; }
  int FilledIndex() const { return std::max(ThisIndex, 0); }
  int ViewCount() const { return std::ssize(views_); }
  UISubtitleWithHand* CurrentUIText() const;
  SceneObject* CurrentBookImage() const;
  SceneObject* NextBookImage() const;  // of the view that was filled for the next turn
  int CurrentIndex() const { return Next(GetIndex); }

 private:
  void OnLayout() override;
  int Next(int index) const;
  Routine OpenCover(PageView& cover);
  Routine Wipe(PageView& page);
  void FinishTurn();
  void PlaceParent(float open);  // from 0, as the shut book lies, to 1

  Refs<PageView> views_;
  Ref<SceneObject> Book;             // all of it, scaled to fit
  Decoration<SceneObject> LeftPage;  // lies there while the book is open
  Ref<SceneObject> CornerPage, CornerHand;
  Ref<MovePart_UI> TurnPage_Image;  // the sheet that sweeps across
  Ref<Image> pro_Image;
  Ref<MovePart_UI> Print;  // on its back: what shines through, in a mirror
  Decoration<RawImage> PrintedPicture;

  bool isFirst = true;
  int ThisIndex = -1;  // filled last
  int GetIndex = 0;    // shown
  Ref<PageView> turning_;
  Vec3 openPos_{0};  // of its parent
};

}  // namespace nimbra
