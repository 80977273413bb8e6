/*
 * Moves the cover and the title of one book in and out of view. `InitItem` notes where both rest
 * and `Shrink` adapts the title's place, so both come before the first flight, which aims at these
 * places. The flights are only started here; whoever calls them waits for `kFlightSeconds`.
 * `TweenTitle` runs no tween of its own and has to be called with a growing share.
 */
#include "nimbra/modules/reading/echo/BookSelectingItem.h"

#include <cmath>
#include <numbers>

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"

namespace nimbra {
namespace {

constexpr float kDimmed = 0.35f;
constexpr float kAppearSeconds = 0.15f, kVanishSeconds = 0.05f;
constexpr Vec3 kCoverAway{0, -1500, 0};

}  // namespace

void BookSelectingItem::Describe(Fields& fields) {
  fields("BookCover", BookCover)("BookTitle", BookTitle)("ReadMark", ReadMark)("Dyes", Dyes);
  fields("BookCoverGO", BookCoverGO)("BookTitleGO", BookTitleGO);
  fields("FirstPos", FirstPos)("SecondPos", SecondPos);
}

void BookSelectingItem::InitItem(int index, Callback<int> onBookClick) {
  // Each button below the item reports the same index, so it does not matter which of them is
  // tapped.
  for (Button* button : object->FindAllBelow<Button>())
    button->onClick.Add(this, [index, onBookClick] { onBookClick(index); });
  // One colour more than there are dyes, as 0 keeps the cover's own. With two dyes, books 0 to 3
  // get none, the first, the second and none. Without dyes the divisor is 1, and no dye is chosen.
  if (const size_t dye = index % (Dyes.size() + 1); dye > 0) Dyes[dye - 1]->SetActive(true);
  _titlePos = (index % 2 == 0 ? FirstPos : SecondPos)->LocalPosition();
  _coverPos = BookCoverGO->LocalPosition();
}

// The title stays on its cover, which shrinks towards its foot.
void BookSelectingItem::Shrink(float share) {
  BookCoverGO->SetLocalScale(share);
  // Size and place are changed from their present values, so a second call would shrink the title
  // again. With the cover at height 0 and the title at 200, a share of 0.5 puts the title at 100.
  BookTitleGO->SetSize(BookTitleGO->Size() * share);
  _titlePos = Lerp(_coverPos, _titlePos, share);
}

void BookSelectingItem::SetCoverAndTitle(int coverPage) {
  BookCover->texture =
      DownloadManager::S().GetDownloadedImage(LessonContent().GetStoryPagePicUrl(coverPage));
  BookTitle->SetText(LessonContent().GetStoryPageLineUrl(coverPage));
}

void BookSelectingItem::DropCover() { BookCover->texture = nullptr; }

void BookSelectingItem::BookCoverTweenIn(bool read) {
  ReadMark->SetActive(read);
  BookTitleGO->SetLocalPosition(_titlePos - Vec3(0, 200, 0));
  BookCoverGO->SetLocalPosition(_coverPos + kCoverAway);
  Tween::MoveLocal(BookTitleGO, _titlePos, kFlightSeconds).With(Ease::InOutSine);
  // It comes a shorter way, so it shows only once its cover is behind it.
  const auto look = BookTitleGO->Get<CanvasGroup>();
  look->alpha = 0;
  // Starts after 0.54 of the flight's 0.6 seconds and is done at 0.69. The title of a book already
  // read stops at the dimmed value.
  Tween::Fade(look, read ? kDimmed : 1, kAppearSeconds).After(0.9f * kFlightSeconds);
  Tween::MoveLocal(BookCoverGO, _coverPos, kFlightSeconds).With(Ease::InOutSine);
}

void BookSelectingItem::Hop() {
  constexpr Vec3 kLeap{0, 40, 0};
  constexpr float kSeconds = 0.22f;
  // The leap is measured from where the item stands now, so a hop begun in the air would aim too
  // high. `HopInTurn` leaves at least four seconds between two hops of one book.
  Tween::MoveLocal(object, object->LocalPosition() + kLeap, kSeconds)
      .With(Ease::OutQuad)
      .PingPong(2);
}

void BookSelectingItem::TweenTitle(float share, bool chosen) {
  if (chosen)
    return BookTitleGO->SetLocalScale(1 + 0.3f * std::sin(std::numbers::pi_v<float> * share));
  BookTitleGO->Get<CanvasGroup>()->alpha = Lerp(1.0f, kDimmed, share);
}

void BookSelectingItem::BookTweenIn() {
  Tween::MoveLocal(BookTitleGO, _titlePos + Vec3(0, 1200, 0), kFlightSeconds).With(Ease::Linear);
  // Gone almost at once, as the title flies up while its cover drops away.
  Tween::Fade(BookTitleGO->Get<CanvasGroup>(), 0, kVanishSeconds);
  Tween::MoveLocal(BookCoverGO, _coverPos + kCoverAway, kFlightSeconds).With(Ease::Linear);
}

}  // namespace nimbra
