#include "nimbra/lesson/book/PageWords.h"

#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/ContentRules.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"

namespace nimbra {

Vec3 PlaceOnPage(const SceneObject& page, Vec2 shares) {
  return {(Vec2(shares.x, 1 - shares.y) - page.Pivot()) * page.Size(), 0};
}

Vec2 SharesOfPage(const SceneObject& page, Vec2 localPoint) {
  const Vec2 fromBottom = localPoint / page.Size() + page.Pivot();
  return {fromBottom.x, 1 - fromBottom.y};
}

std::vector<WordCard> ReadWordCards(int page) {
  const LessonAssetsUrlManager& lesson = LessonAssetsUrlManager::S();
  std::vector<WordCard> cards;
  for (const Json& entry : lesson.GetBookWords(page)) {
    const auto text = [&](const char* key) { return TextOf(Member(entry, key)); };
    const std::optional<Vec2> position = ContentRules::ParsePoint(text("position"));
    if (!position) {
      PrintError("\"{0}\" on page {1} has no readable position", text("word"), page);
      continue;
    }
    cards.push_back({.Position = *position,
                     .FaceTracking = lesson.GetAnimojiFaceTrackingUrl(text("pronunciation")),
                     .Audio = lesson.GetAnimojiAudioUrl(text("pronunciation")),
                     .Word = text("word"),
                     .Illustration = text("illustration")});
  }
  return cards;
}

}  // namespace nimbra
