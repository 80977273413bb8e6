/*
 * Builds a book from sheets of two pages and turns them with a fold that follows the finger. A tap
 * or drag begins a turn in `DragPageToPoint`; `UpdateBookToPoint` places the fold, `ReleasePage`
 * lets the page fall, and `Flip` ends the turn. `turn_` is set exactly while a sheet is being
 * turned, and together with `currentPaper` it decides where `UpdatePages` lays all the others. The
 * cover is no such turn: `FlipCover` and `CloseBook` swing it about the spine.
 */
#include "nimbra/games/album/BookPro.h"

#include "engine/core/Fields.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Image.h"
#include "engine/io/Format.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/games/album/FoldCut.h"
#include "nimbra/games/album/FoldShadow.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float kVolume = 0.2f;
constexpr float kFollowRate = 10;  // of the way to the finger, a second
constexpr float kFallSeconds = 0.3f;
constexpr float kIdleSeconds = 5;

// A point too far out is pulled straight back to the hinge: with the hinge at (0, 0) and a reach
// of 5, (6, 8) becomes (3, 4).
Vec2 WithinReach(Vec2 point, Vec2 hinge, float reach) {
  const float distance = glm::distance(point, hinge);
  return distance <= reach ? point : hinge + (point - hinge) * (reach / distance);
}

FlipMode SideOf(Vec2 point) { return point.x >= 0 ? FlipMode::RightToLeft : FlipMode::LeftToRight; }

}  // namespace

void BookPro::Describe(Fields& fields) {
  fields("Pages", Pages)("ClippingPlane", ClippingPlane)("LeftBG", LeftBG)("Spots", Spots);
  fields("ConverSprite", ConverSprite)("LeftMask", LeftMask)("RightMask", RightMask);
  fields("LeadPoints", LeadPoints)("LeftHotPoint", Optional(LeftHotPoint))("RightHotPoint",
                                                                           Optional(RightHotPoint));
  fields("interactable", interactable)("enableShadowEffect", enableShadowEffect);
  fields("hasTransparentPages", hasTransparentPages)("CoverTurnTime", CoverTurnTime);
}

// --- The sheets ---

const std::vector<Paper>& BookPro::CreatItem(int count) {
  if (!object->FindAbove<Canvas>())
    PrintError("Book Must be a child to canvas diectly or indirectly");
  // Before `Fit`, so that the spots move and scale with the parent from the start.
  for (SceneObject* spot : Spots) {
    spot->SetParent(object->Parent(), Keep::World);
    spot->MoveToFirst();
  }
  Fit();
  LeftBG->SetActive(false);

  // Rounded up: 5 pages need 3 sheets, and the last one's back, Page5, is made as well.
  EndFlippingPaper = (count + 1) / 2;
  for (int sheet = 0; sheet < EndFlippingPaper; ++sheet) {
    papers.push_back({MakePage(2 * sheet, sheet == 0 ? ConverSprite : RightMask),
                      MakePage(2 * sheet + 1, LeftMask)});
  }
  UpdatePages();
  return papers;
}

// Its pivot lies on the spine.
SceneObject* BookPro::MakePage(int number, std::shared_ptr<Sprite> picture) {
  SceneObject* page = SceneObject::Make(Format("Page{0}", number), Pages);
  // Even pages are fronts and hang by their left edge, odd ones are backs and hang by their right.
  // `LayFlat` tells the sides apart by this.
  page->SetPivot({number % 2, 0.5f});
  page->SetSize(object->Size() / Vec2(2, 1));
  page->Add<Image>()->sprite = std::move(picture);

  SceneObject* shadow = SceneObject::Make("Shadow", page);
  shadow->SetPivot(page->Pivot());
  shadow->FillParent();
  shadow->Add<FoldShadow>();
  return page;
}

void BookPro::SetCurrentPaper(int paper) {
  if (paper == currentPaper) return;
  // Drops a running turn without `OnFlip`. It has to be gone before `UpdatePages`, which reads it.
  turn_.reset();
  currentPaper = std::clamp(paper, StartFlippingPaper, EndFlippingPaper + 1);
  UpdatePages();
}

// All but the sheet that is being turned; on each side the nearest ends up on top.
void BookPro::UpdatePages() {
  const int count = std::ssize(papers);
  // During a turn, either way, the moving sheet is number `currentPaper` - 1. With `currentPaper`
  // at 3, sheet 2 moves, the backs of 0 and 1 lie on the left, and the fronts from 3 on lie on the
  // right.
  const int left = currentPaper - (turn_ ? 2 : 1);
  for (int i = 0; i < count; ++i)
    LayFlat(papers[i].Back, hasTransparentPages ? i <= left : i == left);
  // `LayFlat` puts each page last among its siblings, so this side has to be walked from the far
  // end.
  for (int i = count - 1; i >= 0; --i)
    LayFlat(papers[i].Front, hasTransparentPages ? i >= currentPaper : i == currentPaper);
}

void BookPro::LayFlat(SceneObject* page, bool shown) {
  // This also takes a page back from the clipping plane after its turn, hence the reset of place
  // and rotation.
  page->SetParent(Pages);
  page->MoveToLast();
  page->SetLocalPosition(Vec3(0));
  page->SetLocalRotation(kNoRotation);
  page->SetActive(shown);
  Shade(page, Vec2(0), {page->Pivot().x == 0 ? 1 : -1, 0});
}

// Beside that line of the book.
void BookPro::Shade(SceneObject* page, Vec2 point, Vec2 away) const {
  FoldShadow& shadow = *page->FindBelow<FoldShadow>();
  const auto onPage = [&](Vec2 p) { return Vec2(page->ToLocal(object->ToWorld(Vec3(p, 0)))); };
  shadow.point = onPage(point);
  // A direction can't be converted like a point, so it is the difference of two converted points.
  shadow.away = (onPage(point + away * 100.0f) - shadow.point) / 100.0f;
  shadow.object->SetActive(enableShadowEffect && page->name != "Page0");
  // Above whatever has been put on the page since.
  shadow.object->MoveToLast();
}

// --- One turn ---

bool BookPro::CanTurn(FlipMode mode) const {
  if (turn_ || Locked || _gameEnd || currentPaper > std::ssize(papers)) return false;
  // The cover never turns back this way. With 3 sheets and a start of 0, pages go back from 2 and
  // 3, and forward from 1 and 2.
  if (mode == FlipMode::LeftToRight) return currentPaper > std::max(1, StartFlippingPaper);
  return currentPaper >= 1 && currentPaper < std::min<int>(EndFlippingPaper, papers.size());
}

bool BookPro::DragPageToPoint(FlipMode mode, Vec2 point) {
  if (!CanTurn(mode)) return false;
  AudioManager::S().PlayAudioClip("AlbumSound/BGM_xiangce_fanye", kVolume);
  if (mode == FlipMode::RightToLeft) {
    // A forward turn is counted at its beginning, a backward one only in `Flip`.
    const Paper& sheet = papers[currentPaper++];
    const bool last = currentPaper == std::ssize(papers);
    turn_ = {mode, sheet.Front, sheet.Back, last ? nullptr : papers[currentPaper].Front};
  } else {
    const Paper& sheet = papers[currentPaper - 1];
    // `CanTurn` has made sure that `currentPaper` is at least 2 here.
    turn_ = {mode, sheet.Back, sheet.Front, papers[currentPaper - 2].Back};
  }
  // Needs `turn_` to be set, and must come before the loop: it would put both pages back under
  // `Pages` and hide them.
  UpdatePages();
  for (SceneObject* page : Refs<SceneObject>{turn_->lifted, turn_->flap}) {
    page->SetParent(ClippingPlane);
    page->SetActive(true);
    for (Graphic* graphic : page->FindAllBelow<Graphic>())
      graphic->object->GetOrAdd<FoldCut>()->Fold = ClippingPlane;
  }
  UpdateBookToPoint(point);
  TurnBegan();
  return true;
}

// The page is hinged at both ends of the spine.
Vec2 BookPro::Calc_C_Position(Vec2 point) const {
  const Vec2 page = object->Size() / Vec2(2, 1);
  const Vec2 top{0, page.y / 2};
  // A page 300 wide and 400 high lets its corner go 300 from the lower end of the spine and 500,
  // its diagonal, from the upper end.
  return WithinReach(WithinReach(point, -top, page.x), top, glm::length(page));
}

// The fold runs midway between the corner's place and where it has been taken. The flap is the
// sheet's other side, mirrored at the spine and again at the fold: so it is only moved and turned.
void BookPro::UpdateBookToPoint(Vec2 point) {
  // The falling tween may still call this after `SetCurrentPaper` has dropped the turn.
  if (!turn_) return;
  turn_->f = point;
  const Vec2 corner = turn_->mode == FlipMode::RightToLeft ? EndBottomRight() : EndBottomLeft();
  const Vec2 c = Calc_C_Position(point);
  const Vec2 fold = (c + corner) / 2.0f;
  // The unit vector across the fold, towards the corner's place. When the corner has hardly moved
  // there is no direction to normalize, so it points straight outwards.
  const Vec2 out = glm::normalize(glm::distance(c, corner) > 1 ? corner - c : Vec2(corner.x, 0));
  const float angle = glm::degrees(std::atan2(out.y, out.x));

  const auto place = [this](SceneObject* what, Vec2 at, float degrees) {
    what->SetPosition(object->ToWorld(Vec3(at, 0)));
    what->SetRotation(object->Rotation() * FromEuler({0, 0, degrees}));
  };
  // The plane goes first, since it carries both pages along. The lifted page is then put back at
  // the spine, so that only the cut moves over it.
  place(ClippingPlane, fold, angle);
  place(turn_->lifted, Vec2(0), 0);
  // The spine's middle, mirrored at the fold. With the corner at (300, -200) taken to (100, -200),
  // the fold is at x = 200 and the flap hangs from x = 400, so it reaches back to 100.
  place(turn_->flap, 2 * glm::dot(fold, out) * out, 2 * angle);
  Shade(turn_->flap, fold, -out);
  if (turn_->revealed) Shade(turn_->revealed, fold, out);
}

void BookPro::ReleasePage() {
  // `CloseBook` may call this while the page is falling already; a second tween must not start.
  if (!turn_ || turn_->falling) return;
  turn_->falling = true;
  // From here on only the tween moves the page, not `OnUpdate`.
  turn_->finger.reset();
  const Vec2 from = turn_->f;
  // It stops just short of the opposite corner; `Flip` then lays the page flat.
  const Vec2 to =
      0.98f * (turn_->mode == FlipMode::RightToLeft ? EndBottomLeft() : EndBottomRight());
  Tween::Value(this, 0, 1, kFallSeconds,
               [=, this](float share) { UpdateBookToPoint(Lerp(from, to, share)); })
      .With(Ease::OutQuad)
      .Then(this, [this] {
        Flip();
        ResectLead();
      });
}

void BookPro::Flip() {
  if (!turn_) return;
  if (turn_->mode == FlipMode::LeftToRight) --currentPaper;
  turn_.reset();
  UpdatePages();
  // Last, so that listeners find the pages laid out and may begin another turn.
  OnFlip();
}

void BookPro::ResectLead() {
  idle_.Stop();
  if (!_gameEnd) idle_ = Delay(kIdleSeconds, [this] { Idle(); });
}

// --- The finger ---

void BookPro::OnUpdate() {
  if (turn_ && turn_->finger)
    UpdateBookToPoint(Lerp(turn_->f, *turn_->finger, Now().delta * kFollowRate));
  if (LeftHotPoint) LeftHotPoint->SetActive(CanTurn(FlipMode::LeftToRight));
  if (RightHotPoint) RightHotPoint->SetActive(CanTurn(FlipMode::RightToLeft));
}

// A tap on a photo that slips still chooses it. On a pad the same share is a longer way, and a
// short flick has to turn the page. Hardly any flick goes straight up or down.
float BookPro::DragSlack(Vec2 way) const {
  // A way of (10, 30) counts as steep, one of (10, 15) doesn't.
  if (std::abs(way.y) > 2 * std::abs(way.x)) return 1.0f / 10;
  return OnPad() ? 1.0f / 30 : 1.0f / 20;
}

void BookPro::OnPointerClick(PointerEvent& event) {
  const std::optional<Vec2> point = event.LocalPoint(*object);
  if (!point) return;
  // The tap that opens the cover is used up here: clearing the flag lets `FlipCover` go on.
  if (std::exchange(coverWaits_, false)) return CoverTapped(object->ToWorld(Vec3(*point, 0)));
  if (!event.dragging && DragPageToPoint(SideOf(*point), *point)) ReleasePage();
}

void BookPro::OnBeginDrag(PointerEvent& event) {
  // The side is that of the press: by the time the drag is recognized, a quick finger may have
  // crossed the spine.
  const PointerEvent press{.position = event.pressPosition};
  const std::optional<Vec2> point = press.LocalPoint(*object);
  if (interactable && point && DragPageToPoint(SideOf(*point), *point)) turn_->finger = point;
}

void BookPro::OnDrag(PointerEvent& event) {
  // Where the pointer has no point on the book, the corner stays where it is.
  if (turn_ && turn_->finger) turn_->finger = event.LocalPoint(*object).value_or(turn_->f);
}

void BookPro::OnEndDrag(PointerEvent&) {
  // Only a turn begun by dragging has a finger, so a page already falling is left alone.
  if (turn_ && turn_->finger) ReleasePage();
}

// --- The cover ---

Routine BookPro::FlipCover(float delay) {
  co_await Seconds(delay + 0.1f);
  // Taps before this do nothing, as no page can turn while `currentPaper` is 0.
  coverWaits_ = true;
  co_await Until([this] { return !coverWaits_; });
  // Without transparent pages it is still hidden, but it comes into view as soon as the cover
  // lifts.
  if (papers.size() > 1) papers[1].Front->SetActive(true);
  co_await SwingCover(true, papers.at(0).Back);
  SetCurrentPaper(1);
}

Routine BookPro::CloseBook() {
  // Set first: from now on no new turn begins and `ResectLead` starts no timer.
  _gameEnd = true;
  idle_.Stop();
  ReleasePage();
  co_await Until([this] { return !turn_; });
  // The book has never been opened, so there is no cover to swing back.
  if (currentPaper < 1) co_return;
  // Only the topmost left page swings along; the others would stay lying there.
  for (const Paper& paper : papers) paper.Back->SetActive(false);
  co_await SwingCover(false, papers.at(currentPaper - 1).Back);
}

// Up to the upright the cover is seen, from there on its inside with that page.
Routine BookPro::SwingCover(bool open, SceneObject* leftPage) {
  AudioManager::S().PlayAudioClip("AlbumSound/BGM_xiangce_shudakai", kVolume);
  SceneObject* cover = papers[0].Front;
  cover->MoveToLast();
  co_await Over(CoverTurnTime, [&](float share) {
    const float opened = open ? share : 1 - share;
    for (SceneObject* part : Refs<SceneObject>{cover, leftPage, LeftBG}) {
      // The angle rises to 90 degrees and falls again: 45 at a quarter, 90 at half, 45 at three
      // quarters. So no picture is ever seen mirrored.
      part->SetLocalEuler({0, 180 * std::min(opened, 1 - opened), 0});
      // The cover is shown up to the half, the left page and `LeftBG` after it.
      part->SetActive((opened > 0.5f) != (part == cover));
    }
    opened_ = opened;
    Fit();
  });
}

// It is closed again in its full size.
void BookPro::Fit() {
  const float closedScale = BookScale * (_gameEnd ? 1 : SmallScale);
  // A closed book fills only the right half of the spread, so it moves left by a quarter of the
  // width. At width 800 and a closed scale of 0.5 that is 100, which brings the cover's middle to
  // 0.
  object->Parent()->SetLocalPosition({-object->Size().x / 4 * closedScale * (1 - opened_), 0, 0});
  object->Parent()->SetLocalScale(Lerp(closedScale, BookScale, opened_));
}

}  // namespace nimbra
