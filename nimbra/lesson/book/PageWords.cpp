/*
 * Converts places between a page's shares and an object's own space, and looks up the words of a
 * page in the lesson's records. Pages without a record give an empty result or false, so callers
 * need not check the number first.
 */
#include "nimbra/lesson/book/PageWords.h"

#include "engine/io/Format.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/ContentRules.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/schema/MapOrder.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {

Vec3 PlaceOnPage(const SceneObject& page, Vec2 shares) {
  // Shares count down from the top, local space up from the pivot. With a size of 1880 by 1200 and
  // a centred pivot, (0.25, 0.25) becomes (-470, 300), which SharesOfPage turns back.
  return {(Vec2(shares.x, 1 - shares.y) - page.Pivot()) * page.Size(), 0};
}

Vec2 SharesOfPage(const SceneObject& page, Vec2 localPoint) {
  const Vec2 fromBottom = localPoint / page.Size() + page.Pivot();
  return {fromBottom.x, 1 - fromBottom.y};
}

std::vector<WordCard> ReadWordCards(int page) {
  std::vector<WordCard> cards;
  const Lecture::BookPage* record = LessonContent().FindPage(page);
  if (!record) return cards;
  for (const auto& [key, entry] : InOrder(record->picture_book_words())) {
    const std::optional<Vec2> position = ContentRules::ParsePoint(entry.position());
    if (!position) {
      PrintError("\"{0}\" on page {1} has no readable position", entry.word(), page);
      continue;
    }
    cards.push_back(
        {.Position = *position,
         .FaceTracking = LessonContent().GetAnimojiFaceTrackingUrl(entry.pronunciation()),
         .Audio = LessonContent().GetAnimojiAudioUrl(entry.pronunciation()),
         .Word = entry.word(),
         .Illustration = entry.illustration()});
  }
  return cards;
}

// Does not look at the position, so this may be a word that ReadWordCards leaves out.
const Lecture::PictureBookWords& FirstWordOn(int page) {
  const Lecture::BookPage* record = LessonContent().FindPage(page);
  if (!record || record->picture_book_words().empty())
    return Lecture::PictureBookWords::default_instance();
  return InOrder(record->picture_book_words()).front().value;
}

bool HasWord(int page, const std::string& word) {
  const Lecture::BookPage* record = LessonContent().FindPage(page);
  if (!record || word.empty()) return false;
  // The spaces at both ends make whole words match: "ear" is not found in "a bear", while "bear"
  // is, even at the end of the line.
  const auto amongSpaces = [](const std::string& text) {
    return " " + ToLower(DealStringSymbol(text)) + " ";
  };
  return Contains(amongSpaces(record->line()), amongSpaces(word)) ||
         std::ranges::any_of(InOrder(record->picture_book_words()), [&](const auto& entry) {
           return ReadAlike(entry.value.word(), word);
         });
}

}  // namespace nimbra
