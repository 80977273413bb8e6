#include "nimbra/lesson/book/PageWords.h"

#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/ContentRules.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/schema/MapOrder.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {

Vec3 PlaceOnPage(const SceneObject& page, Vec2 shares) {
  return {(Vec2(shares.x, 1 - shares.y) - page.Pivot()) * page.Size(), 0};
}

Vec2 SharesOfPage(const SceneObject& page, Vec2 localPoint) {
  const Vec2 fromBottom = localPoint / page.Size() + page.Pivot();
  return {fromBottom.x, 1 - fromBottom.y};
}

std::string TitleOfBook(int cover) {
  const LessonAssetsUrlManager& lesson = LessonContent();
  int books = 0;
  for (int page = 0; page < lesson.GetBookPagesCount(); ++page) books += lesson.IsCoverPage(page);
  const std::string own = books > 1 ? lesson.GetStoryPageLineUrl(cover) : "";
  return own.empty() ? lesson.Lesson().course_name() : own;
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

const Lecture::PictureBookWords& FirstWordOn(int page) {
  const Lecture::BookPage* record = LessonContent().FindPage(page);
  if (!record || record->picture_book_words().empty())
    return Lecture::PictureBookWords::default_instance();
  return InOrder(record->picture_book_words()).front().value;
}

}  // namespace nimbra
