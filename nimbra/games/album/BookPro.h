#pragma once

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "engine/draw/Sprite.h"
#include "engine/ui/Pointer.h"
#include "nimbra/Engine.h"

namespace nimbra {

enum class FlipMode { RightToLeft, LeftToRight };

// One sheet of a book: what is seen while it lies on the right, and after it has been turned.
struct Paper {
  Ref<SceneObject> Front, Back;
};

// A book whose pages are turned by a tap, or dragged over by their lower corner: the page folds
// along a straight line, and the flap shows its back. A page that is let go always turns.
//
// Its object is the open spread; points are in that object's space, with the spine at x = 0. Sheet
// 0 is the cover. The book moves and scales its parent, so that what is seen stays in the middle.
class BookPro final : public Component, public PressHandler, public DragHandler {
 public:
  void Describe(Fields& fields) override;

  bool interactable = true;  // pages can be dragged; taps turn them anyway
  bool Locked = false;       // no page turns
  bool enableShadowEffect = true;
  bool hasTransparentPages = true;  // false: covered pages are hidden, and cost nothing
  int StartFlippingPaper = 0;
  int EndFlippingPaper = 1;  // so many sheets can be turned
  float BookScale = 1;       // when it is open
  float SmallScale = 1;      // of that, before it has been opened
  float CoverTurnTime = 0.5f;
  // For a guide hand: the cover; where to take a page back, and forward; where to take it to.
  RefArray<SceneObject, 4> LeadPoints;
  Ref<SceneObject> LeftHotPoint, RightHotPoint;  // shown while a page can be turned there

  Event<Vec3> CoverTapped;  // at that place of the world
  Event<> TurnBegan;
  Event<> OnFlip;  // a page has been turned
  Event<> Idle;    // five seconds after the last turn or `ResectLead`

  // Makes the closed book, for so many pages with the cover, and gives its sheets to be filled.
  const std::vector<Paper>& CreatItem(int count);
  Routine FlipCover(float delay = 0);  // waits for a tap on the cover, and opens it
  Routine CloseBook();                 // for good
  void Fit();                          // `BookScale` or `SmallScale` has changed
  void ResectLead();

  int CurrentPaper() const { return currentPaper; }  // how many sheets lie on the left
  void SetCurrentPaper(int paper);
  bool CoverWaits() const { return coverWaits_; }
  bool CanTurn(FlipMode mode) const;
  bool IsTurning() const { return turn_.has_value(); }
  Vec2 EndBottomLeft() const { return object->LocalRect().min; }
  Vec2 EndBottomRight() const { return EndBottomLeft() * Vec2(-1, 1); }
  float Height() const { return object->Size().y; }

  // --- One turn ---

  bool DragPageToPoint(FlipMode mode, Vec2 point);  // begins it; false if that is refused
  void UpdateBookToPoint(Vec2 point);               // the page's corner goes as near as it can
  void ReleasePage();                               // it falls over by itself
  void Flip();                                      // it is over

 private:
  struct Turning {
    FlipMode mode;
    Ref<SceneObject> lifted, flap, revealed;  // the last sheet reveals nothing
    Vec2 f{0};                                // what its corner follows
    std::optional<Vec2> finger;
    bool falling = false;
  };

  void OnUpdate() override;
  float DragSlack(Vec2 way) const override;
  void OnPointerClick(PointerEvent& event) override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;

  SceneObject* MakePage(int number, std::shared_ptr<Sprite> picture);
  void UpdatePages();
  void LayFlat(SceneObject* page, bool shown);
  void Shade(SceneObject* page, Vec2 point, Vec2 away) const;
  Vec2 Calc_C_Position(Vec2 point) const;
  Routine SwingCover(bool open, SceneObject* leftPage);

  std::shared_ptr<Sprite> ConverSprite, LeftMask, RightMask;  // the pictures of its pages
  Ref<SceneObject> Pages;
  Ref<SceneObject> ClippingPlane;  // shows what is on the spine's side of the fold
  Ref<SceneObject> LeftBG;         // the open cover, below the left pages
  Refs<SceneObject> Spots;         // decorations, which are put behind it in its parent

  std::vector<Paper> papers;
  int currentPaper = 0;
  std::optional<Turning> turn_;
  float opened_ = 0;  // from 0 to 1
  bool coverWaits_ = false;
  bool _gameEnd = false;
  RoutineHandle idle_;
};

}  // namespace nimbra
