#include "nimbra/games/kit/PageAsking.h"

#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/DrawDistinct.h"

namespace nimbra {

std::vector<int> ReadAloud(std::vector<int> pages) {
  const LessonAssetsUrlManager& lesson = LessonContent();
  std::erase_if(pages, [&](int page) {
    const std::string line = lesson.GetStoryPageLineUrl(page);
    return (!line.empty() && DealStringSymbol(line).empty()) ||
           (lesson.GetStoryPageAnimojiUrl(page).empty() &&
            lesson.GetStoryPageSoundUrl(page).empty());
  });
  return pages;
}

std::vector<int> DrawPages(const std::vector<int>& pages, size_t count) {
  return UnlikeFirst(Shuffle(pages), PagesAreTwins, count);
}

std::string LineTapped(int page, int asked) {
  return LessonContent().GetStoryPageLineUrl(PagesAreTwins(page, asked) ? asked : page);
}

}  // namespace nimbra
